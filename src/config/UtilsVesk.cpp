/*
 * Answers single questions about the win screen, the fail popup and the leaderboards by reading
 * one member of a configuration record. Nothing is kept here: each call fetches the record anew
 * and copies the member out, so an answer follows the configuration of that moment.
 */
#include "config/UtilsVesk.h"

#include "config/Features.h"
#include "config/RemoteValues.h"
#include "config/VeskClient.h"
#include "config/models/VeskModelMainConfig.h"
#include "config/models/events/VeskLeaderboardConfig.h"

namespace quillon {

/// One member of a feature's record, or its empty value while there is none.
template <class Record, class T>
static T Ask(const std::shared_ptr<Record>& config, T Record::* member) {
  // T() is value-initialised, which makes it 0, false or empty. The result is a copy, so it
  // outlives the record.
  return config ? (*config).*member : T();
}
template <class T>
static T Ask(T VeskLeaderboardConfig::* member) {
  return Ask(Remote<VeskLeaderboardConfig>(), member);
}

// Asked for by key instead of through Remote, as this record has no row in the table and KeyOf
// would throw. The same goes for the fail popup below.
bool UtilsVesk::UseNewLevelWinScreen() {
  return Ask(VeskClient::GetFeatureValue<VeskLevelWinScreen>(Features::KeyLevelWinScreen),
             &VeskLevelWinScreen::UseNewWinScreen);
}
std::int32_t UtilsVesk::GetLevelFailPoupCount() {
  return Ask(VeskClient::GetFeatureValue<VeskLevelFailPopupConfig>(Features::KeyLevelFailPopupConfig),
             &VeskLevelFailPopupConfig::LevelFailPopupCount);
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
