#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/backend/ApiModels.h"
#include "engine/core/Fields.h"
#include "framework/utils/SerializableDictionary.h"

namespace quillon {

using LeaderboardRows = std::vector<ApiModels::LeaderboardItem>;

/// The player's account for the leaderboards: who he is to the backend and to others, the lists as they were last
/// fetched, and how his week stands. Ranks count from 1; 0 is none.
struct LeaderboardEntity {
  enum class WeeklyCompetitionState : std::int32_t {
    NoSuccess,   ///< nothing usable is known
    Active,      ///< the player is in the running group
    Join,        ///< he is in none
    GiveReward,  ///< his week is over, and he hasn't seen how it ended
    NotEligible  ///< his level is too low, or he has no name yet
  };

  // The account.
  /// Nobody reads it.
  std::string old_display_name;
  bool is_display_name_changed = false;  ///< he has chosen a name, and so joined
  std::string player_id;
  std::string token;      ///< of the old backend
  std::string new_token;  ///< of the new one
  std::string password;
  std::string display_name;
  std::string country_code;
  std::string country;
  std::int32_t rank = 0;
  std::int32_t rank_country = 0;
  bool is_blocked = false;
  bool is_tester = false;  ///< nobody reads it
  std::int32_t picture = 0;
  std::int32_t last_pass = 0;  ///< the minute in which the season of his gold pass began
  std::optional<LeaderboardRows> leaderboard_items;
  std::optional<LeaderboardRows> country_leaderboard_items;

  // The week.
  std::string LastRewardedGroupId;  ///< the group whose result he has seen
  std::string LastChestGroupId;     ///< the group in which he has won a chest
  SerializableDictionary<std::string, std::int32_t>
      BotNames;                       ///< those who fill up this week's group, and their pictures
  std::int32_t WeeklyScore = 0;       ///< likes of this week, as the device has counted them
  std::string WeeklyScoreId;          ///< the group that they count in
  std::int32_t LastUpdatedScore = 0;  ///< those that the backend has taken
  std::string WeeklyId;
  std::int32_t LastShownRank = 0;  ///< on the icon at home
  std::string SavedWeeklyId;       ///< the group of the next list
  LeaderboardRows weekly_saved_leaderboard_items;

  using Self = LeaderboardEntity;
  using Members =
      Fields<Field<&Self::old_display_name>, Field<&Self::is_display_name_changed>, Field<&Self::player_id>,
             Field<&Self::token>, Field<&Self::new_token>, Field<&Self::password>, Field<&Self::display_name>,
             Field<&Self::country_code>, Field<&Self::country>, Field<&Self::rank>, Field<&Self::rank_country>,
             Field<&Self::is_blocked>, Field<&Self::is_tester>, Field<&Self::picture>, Field<&Self::last_pass>,
             Field<&Self::leaderboard_items>, Field<&Self::country_leaderboard_items>,
             Field<&Self::LastRewardedGroupId>, Field<&Self::BotNames>, Field<&Self::WeeklyScore>,
             Field<&Self::WeeklyScoreId>, Field<&Self::LastUpdatedScore>, Field<&Self::WeeklyId>,
             Field<&Self::LastShownRank>, Field<&Self::SavedWeeklyId>, Field<&Self::weekly_saved_leaderboard_items>,
             Field<&Self::LastChestGroupId>>;

  // Not saved: the backend tells it anew in each run.
  LeaderboardRows weekly_leaderboard_items;
  WeeklyCompetitionState CurrentWeeklyCompetitionState = WeeklyCompetitionState::NoSuccess;
  // When the week began, which nobody reads, and when it ends, in milliseconds since 1970; 0: unknown.
  std::int64_t start_date = 0;
  std::int64_t end_date = 0;

  std::int32_t rank_weekly = 0;
  std::int32_t score_weekly = 0;  ///< as the backend's list has it

  LeaderboardEntity() = default;
  /// A new account, of which the backend doesn't know yet.
  LeaderboardEntity(std::string deviceId, std::string accountPassword);

  // Who he is to the backend that is in use.
  const std::string& GetActiveToken() const;
  void SetActiveToken(std::string activeToken);
  bool IsTokenNullOrEmpty() const;
  bool IsUserCreated() const { return !GetActiveToken().empty(); }
  bool HasAuth() const { return !is_blocked && !IsTokenNullOrEmpty(); }
  static std::int32_t XP_PER_LEVEL();
  /// Shows the backend that he knows his password.
  std::string GetX() const;
  /// Shows the backend that the game has counted this score. No two are alike.
  static std::string GetKWZ(std::int32_t level, std::int32_t totalXp);
  /// All that the backend is told of how far he has come.
  ApiModels::ScoreRequest DescribeScore(std::int32_t level, std::int32_t likes) const;

  // His rows.
  /// Knows his id in the forms of both backends.
  bool IsMyRecord(const std::string& id) const;
  ApiModels::LeaderboardItem* FindUserRecordOn(LeaderboardRows& rows) const;
  ApiModels::LeaderboardItem* GetUserRecord();
  ApiModels::LeaderboardItem* GetUserRecordCountry();

  // His profile. None of these saves.
  void UpdateUser(const ApiModels::LoginResponse& response, bool updateRanks);
  void SetLeaderboardProfile(const ApiModels::ProfileResponse& profile) {
    SetRanking(profile.rank, profile.rank_country);
  }
  void SetRanking(std::int32_t worldRank, std::int32_t countryRank);
  void NameChanged(const std::string& name);
  void AvatarPictureChanged(std::int32_t index);
  void UpdateSeasonPass(std::int32_t mark);
  bool IsEligible() const;
  bool IsGoldPass() const;

  // A fetched list, with his own row put at his rank. False, and the old list stays, if the two don't fit together.
  bool SetLeaderboard(LeaderboardRows rows, std::int32_t level, std::int32_t score);
  bool SetLeaderboardCountry(LeaderboardRows rows, std::int32_t level, std::int32_t score);

  // The week's score.
  /// Whether there are weekly competitions yet.
  bool IsWeeklyActive() const;
  bool IsWeek(WeeklyCompetitionState state) const { return CurrentWeeklyCompetitionState == state; }
  void UpdateWeeklyScore(std::int32_t amount);
  /// By the status with which the backend has answered the weekly score.
  void SetLastUpdatedScore(std::int32_t status);
  /// While the week runs, the device's own count; afterwards, what the backend has taken.
  std::int32_t DisplayScore();
  /// Begins to count anew if the group has changed.
  void SetCurrentWeekScore();
  void SetLastShownRank(std::int32_t shownRank);
  void SaveLastSeenWeeklyItems();  ///< nothing in this game calls it
  void SetLastSavedRewardId();
  void RemoveWeeklyResults();
  void ClearBotNames() { BotNames = {}; }

  // The week's group.
  /// Without `updateList` the rows that are shown stay.
  void SetWeeklyLeaderboardProfile(const ApiModels::CompetitionResponse& response, bool updateList);
  void SetWeeklyCompetitionStatus(bool isCurrent, bool itemsPresent);
  void SetWeeklyItems(LeaderboardRows rows);
  void SetWeeklyScore();
  void SetWeeklyRank();
  void SetWeeklyLeaderboard(LeaderboardRows rows);
  /// Fills up the group with players who never score. They keep name and picture for the week.
  void AddBotsToWeekly(LeaderboardRows& rows, bool selfPresent);

 private:
  bool MergeOwnRow(LeaderboardRows& rows, std::int32_t ownRank, std::int32_t level, std::int32_t score) const;

  // Each row of each list is held against the digest.
  mutable std::string digestedId_;
  mutable std::string digest_;
};

using WeekState = LeaderboardEntity::WeeklyCompetitionState;

/// The servers' time in milliseconds since 1970; none while the services aren't there.
std::optional<std::int64_t> LeaderboardServerTime();
/// How many are in a weekly group, within what a list can bear.
std::int32_t WeeklyGroupSize();
/// The names that the configuration has for simulated players, made fit to be shown.
std::vector<std::string> OpponentNames();

}  // namespace quillon
