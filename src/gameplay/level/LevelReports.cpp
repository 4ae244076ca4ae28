/*
 * Turns the figures of the level in play into analytics events and into the result handed on when
 * a level ends. The reports are built in layers: one template fills what all of them share, a
 * second adds what a lost or abandoned level tells, and each sender adds its own part and raises
 * the event. The same code keeps the play time, in one counter for normal levels and another for
 * the daily challenge.
 */
#include "gameplay/level/LevelReports.h"

#include "app/CombinedSceneController.h"
#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "engine/core/Time.h"
#include "gameplay/board/GameSceneController.h"
#include "services/SDKController.h"

namespace quillon {
namespace {

struct DailyChallengeParams {
  bool RewardedEnter = false;  ///< the day is over, and an ad has opened it once more
  std::string Text;
};
DailyChallengeParams GetDailyChallengeParams(const LevelInPlay& level) {
  // Outside the daily challenge the defaults stand: no rewarded entry and an empty text.
  if (!level.IsDailyChallenge) return {};
  DailyChallengeEntity& day = PlayedGame().UserEntity->DailyChallengeEntity;
  return {!day.CurrentDailyChallengeDay, day.GetDailyChallengeParams()};
}

/// A report with what all of them tell.
template <class Report>
Report About(const LevelInPlay& level) {
  DailyChallengeParams daily = GetDailyChallengeParams(level);
  Report report;
  report.LevelEnteredFrom = level.EnteredFrom;
  report.LevelScreen = EnumName(*CombinedSceneController::CurrentScreen);
  // A restored board was entered before, so only a fresh one counts as a first entry.
  report.FirstEnter = !level.IsRestored;
  report.RewardedEnter = daily.RewardedEnter;
  report.DailyChallengeParams = std::move(daily.Text);
  return report;
}

/// One of a level that was not won.
template <class Report>
Report AboutLost(const LevelInPlay& level, const std::string& score) {
  // The shared part is filled first and the figures of the unfinished level are added to it;
  // failing and quitting thus differ only in the event type.
  Report report = About<Report>(level);
  report.BoosterUseCounts = CopyBoosterUseCounts(level);
  report.Progression = level.ProgressPercentage();
  report.LevelCount1 = level.PlayOnCount;
  report.CollectedTilesAfterMatch = level.CollectedTileCountAfterLastMatch;
  report.FeatureCurrencyAmount = score;
  return report;
}

// Gives null while there is no `SDKController`, so callers have to test the result before they use
// it.
AnalyticsEntity* Analytics() {
  SDKController* services = SDKController::Instance();
  return services ? services->AnalyticsEntity.get() : nullptr;
}

}  // namespace

void SendEnterEvent(const LevelInPlay& level) {
  auto report = About<FirebaseEvents::LevelEnter>(level);
  report.Progression = level.ProgressPercentage();
  EventBus<FirebaseEvents::LevelEnter>::Raise(report);
}

void SendWinEvent(const LevelInPlay& level, const LevelPay& pay, const std::string& score) {
  auto report = About<FirebaseEvents::LevelWin>(level);
  // A daily challenge that is won counts as a first entry even when its board was restored: false
  // from the shared part becomes true here.
  report.FirstEnter |= level.IsDailyChallenge;
  report.BoosterUseCounts = CopyBoosterUseCounts(level);
  report.EarnedStar = pay.Stars;
  report.EarnedLike = pay.Likes;
  report.EarnedPiggyProgress = pay.PiggyCoins;
  report.CurrentAttempts = pay.Attempts;
  report.VersionAttempts = pay.VersionAttempts;
  report.FeatureCurrencyAmount = score;
  EventBus<FirebaseEvents::LevelWin>::Raise(report);
}

void SendFailEvent(const LevelInPlay& level, const std::string& score) {
  EventBus<FirebaseEvents::LevelFail>::Raise(AboutLost<FirebaseEvents::LevelFail>(level, score));
}

void SendQuitEvent(const LevelInPlay& level, const std::string& score) {
  EventBus<FirebaseEvents::LevelExit>::Raise(AboutLost<FirebaseEvents::LevelExit>(level, score));
}

/// It rises with each time in the same level.
static std::int32_t PriceOfPlayingOn(const LevelInPlay& level) {
  const GameData& data = *PlayedGame().GameData;
  // A negative count is taken as 0. The sum is made in 64 bits and cut to the maximum before it is
  // narrowed, so a high count ends at the cap instead of wrapping round.
  const std::int64_t timesBefore = std::max(level.PlayOnCount, 0);
  // With an initial price of 100, an increase of 50 and a maximum of 300, the first time costs
  // 100, the fourth 250, and the sixth 300 instead of 350.
  const std::int64_t price = data.PlayOnInitialPrice + timesBefore * data.PlayOnPriceIncrease;
  return std::int32_t(std::min<std::int64_t>(price, data.PlayOnMaxPrice));
}

LevelResult DescribeResult(ResultType type, const LevelInPlay& level, const std::string& score) {
  LevelResult result{.Type = type,
                     .LevelData = *GameSceneController::CurrentLevelData,
                     .PlayOn1CountLevel = level.PlayOnCount,
                     .BoosterUseCounts = level.BoosterUseCounts,
                     .Progression = 100,
                     .IsDailyChallenge = level.IsDailyChallenge,
                     .DailyChallengeParam = GetDailyChallengeParams(level).Text};
  // A win carries no price for playing on; what follows is filled in for the other results only.
  if (type == ResultType::Win) return result;
  result.Price = PriceOfPlayingOn(level);
  result.Progression = level.ProgressPercentage();
  result.CollectedTileCountAfterMatch = level.CollectedTileCountAfterLastMatch;
  result.FeatureCurrency = score;
  return result;
}

std::string GetLevelEnterFrom(FeatureID feature, bool isRestart) {
  // The feature goes before the restart: a restart with `SeasonPass` still gives "seasonpass", and
  // "LevelFail" appears only for features not named here.
  switch (feature) {
    case FeatureID::SeasonPass:
      return "seasonpass";
    case FeatureID::Leaderboard:
      return "leaderboard";
    case FeatureID::FireworkRain:
      return "feature_main_FR";
    default:
      return isRestart ? "LevelFail" : std::string(EnumName(*CombinedSceneController::PreviousScreen));
  }
}

FirebaseEvents::BoosterCounts CopyBoosterUseCounts(const LevelInPlay& level) {
  // The report gets a map of its own, so boosters used later don't change an event that was
  // already raised.
  return std::make_shared<std::map<GameplayBoosterType, std::int32_t>>(level.BoosterUseCounts);
}

void CountPlayTime() {
  AnalyticsEntity* analytics = Analytics();
  if (!analytics) return;
  const GameScreenType screen = *CombinedSceneController::CurrentScreen;
  // On any screen but these two neither counter moves, so time spent elsewhere is left out.
  if (screen == GameScreenType::Gameplay) analytics->CurrentLevelDuration += Time::Delta();
  if (screen == GameScreenType::DailyChallenge) analytics->DailyChallengeDuration += Time::Delta();
}

void ResetPlayTime(bool isDailyChallenge) {
  AnalyticsEntity* analytics = Analytics();
  if (!analytics) return;
  (isDailyChallenge ? analytics->DailyChallengeDuration : analytics->CurrentLevelDuration) = 0;
  // Saved at once, so that the old duration doesn't come back from storage.
  SaveManager::SaveAnalyticsEntity();
}

}  // namespace quillon
