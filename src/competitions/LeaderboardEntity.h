#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "data/backend/ApiModels.h"
#include "engine/core/Fields.h"

namespace quillon {

/// The player's account for leaderboards.
/// Unfinished: the lists, the changing of name and picture, and the weekly competition.
struct LeaderboardEntity {
  static constexpr std::int32_t XP_PER_LEVEL = 10;

  std::string player_id;
  std::string token;      ///< of the old backend
  std::string new_token;  ///< of the new one
  std::string password;
  std::string display_name;
  std::string country_code;
  std::string country;
  std::int32_t rank = 0;  ///< from 1; 0: none yet
  std::int32_t rank_country = 0;
  bool is_blocked = false;
  bool is_display_name_changed = false;
  bool is_tester = false;
  std::int32_t picture = 0;
  std::int32_t last_pass = 0;
  std::int32_t WeeklyScore = 0;       ///< likes of this week, as the device has counted them
  std::string WeeklyScoreId;          ///< the group that they count in
  std::int32_t LastUpdatedScore = 0;  ///< those that the backend has taken
  /// Unfinished: the weekly rank, and whether the weekly competition has opened.
  std::int32_t rank_weekly = 0;
  bool IsWeeklyActive() const { return false; }
  /// Unfinished: whether the pass of the running season is bought.
  bool IsGoldPass() const { return false; }

  using Members = Fields<Field<&LeaderboardEntity::player_id>, Field<&LeaderboardEntity::token>,
                         Field<&LeaderboardEntity::new_token>, Field<&LeaderboardEntity::password>,
                         Field<&LeaderboardEntity::display_name>, Field<&LeaderboardEntity::country_code>,
                         Field<&LeaderboardEntity::country>, Field<&LeaderboardEntity::rank>,
                         Field<&LeaderboardEntity::rank_country>, Field<&LeaderboardEntity::is_blocked>,
                         Field<&LeaderboardEntity::is_tester>, Field<&LeaderboardEntity::picture>,
                         Field<&LeaderboardEntity::last_pass>, Field<&LeaderboardEntity::WeeklyScore>,
                         Field<&LeaderboardEntity::WeeklyScoreId>, Field<&LeaderboardEntity::LastUpdatedScore>>;

  LeaderboardEntity() = default;
  /// A new account, of which the backend doesn't know yet.
  LeaderboardEntity(std::string deviceId, std::string accountPassword);

  // Of the backend that is in use.
  const std::string& GetActiveToken() const;
  void SetActiveToken(std::string activeToken);
  bool HasAuth() const;
  /// Shows the backend that the game has counted this score. No two are alike.
  static std::string GetKWZ(std::int32_t level, std::int32_t totalXp);

  /// Takes over what the backend says of the account. It isn't saved here.
  void UpdateUser(const ApiModels::LoginResponse& response, bool updateRanks);
  /// By the status with which the backend has answered the weekly score.
  void SetLastUpdatedScore(std::int32_t status);
};

}  // namespace quillon
