#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/ClassState.h"

namespace quillon {

struct VeskRewardChestConfig;

/// Short questions to the remote configuration. Without one, the answers are 0, false and empty.
class UtilsVesk {
 public:
  /// The ladder of fame sleeps. Only tests and the gallery wake it, for one run.
  static inline ClassState<bool> LadderSwitch;
  static bool IsLadderActive() { return *LadderSwitch; }
  static bool IsBalloonActive() { return true; }
  // No service sends these two.
  static bool UseNewLevelWinScreen();  ///< nothing in this game asks, nor for the next
  static std::int32_t GetLevelFailPoupCount();

  // The leaderboards.
  static std::int32_t LeaderboardEligibilityLevel();
  static std::int32_t LeaderboardMaxNameCharacterCount();
  static std::int64_t LeaderboardWeeklyStartTime();  ///< in milliseconds since 1970; 0: never
  static std::int32_t LeaderboardWeeklyCompetitionGroupCount();
  static std::vector<std::string> LeaderboardBotNames();
  static bool LeaderboardWeeklyDisabled();
  static std::int32_t LeaderboardJoinCoin();
  static std::vector<VeskRewardChestConfig> GetWeeklyLeaderboardRewards();
  /// Whether the leaderboards live on the newer servers.
  static bool UseNewLeaderboardBackend();
};

}  // namespace quillon
