#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "data/records/LeaderboardEntity.h"
#include "engine/core/Task.h"
#include "engine/scene/Component.h"
#include "engine/system/web/Web.h"

namespace quillon {

/// The requests of the leaderboards, to whichever backend is in use at that moment. Each puts its answer into the
/// player's record and tells once whether it could. None is repeated here: when to ask is up to `LeaderboardKeeper`.
class LeaderboardClient : public Component {
 public:
  static constexpr std::int32_t ApiTimeout = 7;  ///< seconds
  /// The preference that remembers for which servers the tokens are.
  static constexpr std::string_view PrefsKeyLeaderboardEnv = "leaderboard_env_key";

  struct Result {
    static constexpr std::int32_t NoConnection = 300, Refused = 406;
    bool IsSuccess = false;
    std::int32_t ErrorCode = 0;
  };
  struct CompetitionWish {
    bool UpdateList = true;      ///< else the rows that are shown stay
    bool IsUserRequest = false;  ///< the player himself wants to take part
  };

  /// Takes the record's token and proof for all requests from now on. Tokens of other servers are thrown away.
  void LoadAccount();
  bool IsAuthenticated() const { return hasAuthToken_; }
  bool IsAskingForCompetition() const { return competitionLock_; }

  /// Logs in, or, without a token, creates the account.
  Task<bool> AuthenticateUser();
  Task<bool> GetProfile();
  /// One at a time.
  Task<bool> GetCompetition(CompetitionWish wish);
  Task<bool> GetLeaderboard();
  Task<bool> GetCountryLeaderboard();
  Task<Result> UpdateUserName(std::string name, std::int32_t avatarIndex);

  // What an answer holds, made fit to be shown. None, with a warning, for one that is of no use.
  enum class Backend { Old, New };
  static std::optional<LeaderboardRows> ReadList(const WebAnswer& answer, std::string_view operation);
  static std::optional<ApiModels::CompetitionResponse> ReadWeek(const WebAnswer& answer, Backend backend,
                                                                std::string_view lastRewardedGroupId);

 private:
  static void CheckEnvironment();
  bool MayAsk(std::string_view operation) const;
  /// Without a body it is a GET.
  Task<WebAnswer> Ask(std::string url, std::optional<std::string> body);
  Task<std::optional<LeaderboardRows>> GetList(std::string operation, std::string url);

  bool hasAuthToken_ = false;
  bool competitionLock_ = false;
};

}  // namespace quillon
