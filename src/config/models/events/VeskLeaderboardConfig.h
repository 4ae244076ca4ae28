#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "config/models/events/VeskDailyChallengeConfig.h"
#include "data/records/Limits.h"

namespace quillon {

/// The leaderboards, and the names of those who fill them up.
struct VeskLeaderboardConfig {
  bool IsDefault = false;
  std::int32_t EligibilityLevel = 0;  ///< from this level on the player has a profile
  std::int32_t MaxNameChar = 0;
  std::vector<VeskRewardChestConfig> WeeklyRewards;  ///< of the week's best
  std::int32_t WeeklyCompetitionGroupCount = 0;
  std::int64_t StartTime = 0;  ///< in milliseconds since 1970; 0: there is no weekly one
  std::vector<std::string> Names;
  bool WeeklyDisabled = false;
  std::int32_t JoinCoin = 0;  ///< for choosing a name
  bool UseNewBackend = false;

  using Members = Fields<Field<&VeskLeaderboardConfig::IsDefault>, CountField<&VeskLeaderboardConfig::EligibilityLevel>,
                         CountField<&VeskLeaderboardConfig::MaxNameChar>, Field<&VeskLeaderboardConfig::WeeklyRewards>,
                         CountField<&VeskLeaderboardConfig::WeeklyCompetitionGroupCount>,
                         Bounded<&VeskLeaderboardConfig::StartTime, 0, 253'370'764'800'000>,
                         Field<&VeskLeaderboardConfig::Names>, Field<&VeskLeaderboardConfig::WeeklyDisabled>,
                         CountField<&VeskLeaderboardConfig::JoinCoin>, Field<&VeskLeaderboardConfig::UseNewBackend>>;
  std::string_view DefaultResource() const { return "default_leaderboard_config"; }
};

}  // namespace quillon
