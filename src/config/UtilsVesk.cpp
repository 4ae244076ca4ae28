#include "config/UtilsVesk.h"

#include "config/Features.h"
#include "config/VeskClient.h"
#include "config/models/events/VeskLeaderboardConfig.h"

namespace quillon {

/// One member of the leaderboards' record, or its empty value while there is none.
template <class T>
static T Ask(T VeskLeaderboardConfig::* member) {
  const auto config = VeskClient::GetFeatureValue<VeskLeaderboardConfig>(Features::KeyLeaderboardConfig);
  return config ? (*config).*member : T();
}

std::int32_t UtilsVesk::LeaderboardEligibilityLevel() { return Ask(&VeskLeaderboardConfig::EligibilityLevel); }
std::int32_t UtilsVesk::LeaderboardMaxNameCharacterCount() { return Ask(&VeskLeaderboardConfig::MaxNameChar); }
std::int64_t UtilsVesk::LeaderboardWeeklyStartTime() { return Ask(&VeskLeaderboardConfig::StartTime); }
std::int32_t UtilsVesk::LeaderboardWeeklyCompetitionGroupCount() {
  return Ask(&VeskLeaderboardConfig::WeeklyCompetitionGroupCount);
}
std::vector<std::string> UtilsVesk::LeaderboardBotNames() { return Ask(&VeskLeaderboardConfig::Names); }
bool UtilsVesk::LeaderboardWeeklyDisabled() { return Ask(&VeskLeaderboardConfig::WeeklyDisabled); }
std::int32_t UtilsVesk::LeaderboardJoinCoin() { return Ask(&VeskLeaderboardConfig::JoinCoin); }
std::vector<VeskRewardChestConfig> UtilsVesk::GetWeeklyLeaderboardRewards() {
  return Ask(&VeskLeaderboardConfig::WeeklyRewards);
}
bool UtilsVesk::UseNewLeaderboardBackend() { return Ask(&VeskLeaderboardConfig::UseNewBackend); }

}  // namespace quillon
