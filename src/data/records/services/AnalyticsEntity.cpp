/*
 * Keeps the figures that the game's services need: sessions and play days, the fate of ads, the
 * servers' time and the player's tests. Starting a session turns the last one into running
 * averages before the counters move on. Results of ads are saved as they come, while starting a
 * session or taking a remote configuration leaves the saving to the caller.
 */
#include "data/records/services/AnalyticsEntity.h"

#include <algorithm>

#include "app/CombinedSceneController.h"
#include "config/UtilsVesk.h"
#include "data/persistence/SaveManager.h"
#include "engine/Run.h"
#include "framework/core/LogManager.h"
#include "framework/utils/UtilsDate.h"
#include "framework/utils/UtilsGeneral.h"
#include "framework/utils/UtilsMath.h"

namespace quillon {

std::shared_ptr<AnalyticsEntity> AnalyticsEntity::FirstRun(quillon::IdentifierEntity identifier) {
  auto analytics = std::make_shared<AnalyticsEntity>();
  analytics->IdentifierEntity = std::move(identifier);
  analytics->FirstSessionStart = UtilsDate::CurrentMillisecondUtc();
  analytics->IsTester = UtilsGeneral::IsDeviceEditor();
  analytics->IsFirstSession = true;
  analytics->FirstAppOpenVersion = Run::Current().Platform().AppVersion;
  analytics->PlayDayCount = 1;
  SaveManager::SaveAnalyticsEntity(analytics);
  // Read from the record, because the parameter has been moved from.
  LogManager::Log("Device ID: ", analytics->IdentifierEntity.DeviceID);
  return analytics;
}

void AnalyticsEntity::CheckForNullEntities() {
  if (!DifficultyTest) DifficultyTest.emplace();
  // `StartSession` divides by this, and a count of 0 would leave the daily average at 0.
  if (PlayDayCount == 0) PlayDayCount = 1;
}

// Sessions.

std::int64_t AnalyticsEntity::StartSession() {
  const std::int64_t now = UtilsDate::CurrentMillisecondUtc();
  // Keeps the old start, which is needed below to compare the days and as the result.
  const std::int64_t lastStart = std::exchange(SessionStart, now);
  // Rebuilds the total from the average, so it must precede the new count: 3 sessions of 100
  // seconds on average and a last one of 200 make 500, and divided by 4 the new average is 125.
  const std::int64_t played = UtilsDate::GetLastSessionDuration() + SessionCount * AvgSessionLength;
  SessionInterstitialImpression = SessionRewardedImpression = 0;
  SessionCount++;
  AvgSessionLength = SessionCount == 0 ? 0 : played / SessionCount;

  const std::int64_t deviceTime = UtilsDate::CurrentMillisecondUtc(true);
  const bool isSameDay = UtilsDate::IsSameDay(UtilsDate::UnixTimeStampToDateTime(lastStart / 1000),
                                              UtilsDate::UnixTimeStampToDateTime(deviceTime / 1000));
  // A clock that was set back shows another day but no later moment, so it adds no day. In the
  // very first session the last start is 0, in 1970, which counts as another day and takes
  // `PlayDayCount` from 1 to 2.
  const bool isNewDay = !isSameDay && TimeBoundaryForMetricUpdate < now;
  if (isNewDay) PlayDayCount++;
  if (isSameDay || isNewDay) AvgDailyPlaytime = PlayDayCount == 0 ? 0 : played / PlayDayCount;
  // Never moves back, or days could be counted again after the clock was changed.
  TimeBoundaryForMetricUpdate = std::max(TimeBoundaryForMetricUpdate, now);
  return lastStart;
}

// Call it only after these counts have been reported, as they are gone afterwards.
void AnalyticsEntity::ClearLastSession() {
  LastSessionLevelStart = LastSessionLevelWin = LastSessionLevelFail = 0;
  LastSessionInterstitial = LastSessionRewarded = LastSessionBanner = 0;
  SaveManager::SaveAnalyticsEntity();
}

// The casts drop the fraction: 12.9 seconds give 12.
std::int64_t AnalyticsEntity::GetCurrentScreenLevelTime() const {
  switch (*CombinedSceneController::CurrentScreen) {
    case GameScreenType::Gameplay:
      return std::int64_t(CurrentLevelDuration);
    case GameScreenType::DailyChallenge:
      return std::int64_t(DailyChallengeDuration);
    default:
      return 0;
  }
}

std::int64_t AnalyticsEntity::GetLastServerTime() const {
  // The offset is in seconds and the time in milliseconds, so an offset of 60 adds 60'000.
  return LastServerTime + *UtilsDate::RemoteDateOffsetSeconds * 1000;
}

// Ads.

static void Count(bool isSuccess, std::int32_t& successes, std::int32_t& fails) {
  (isSuccess ? successes : fails)++;
  SaveManager::SaveAnalyticsEntity();
}

void AnalyticsEntity::InterstitialLoadResult(bool success) {
  Count(success, InterstitialLoadSuccess, InterstitialLoadFail);
}
void AnalyticsEntity::RewardedLoadResult(bool success) { Count(success, RewardedLoadSuccess, RewardedLoadFail); }
void AnalyticsEntity::BannerLoadResult(bool success) { Count(success, BannerLoadSuccess, BannerLoadFail); }
void AnalyticsEntity::InterstitialShowResult(bool success) {
  Count(success, InterstitialShowSuccess, InterstitialShowFail);
}
void AnalyticsEntity::RewardedShowResult(bool success) { Count(success, RewardedShowSuccess, RewardedShowFail); }

std::int32_t AnalyticsEntity::GetTotalAdRevenue() const {
  // Added up before the conversion, so that any rounding to cents happens once.
  return UtilsMath::UsdToCent(InterstitialRevenueUsd + RewardedRevenueUsd);
}

// Tests.

bool AnalyticsEntity::UpdateRemoteConfig(const UserEntity* user, const std::optional<MorvelRemoteConfig>& config,
                                         const std::string& country) {
  // Without a file, the tests taken earlier stay as they are.
  if (!config) return false;
  if (!RemoteConfigEntity) RemoteConfigEntity.emplace();
  // Comes before the two checks, so that they meet the new file and country and not the previous
  // ones.
  RemoteConfigEntity->Take(*config, country);
  LogManager::LogAll("User Country: ", RemoteConfigEntity->Country);
  RemoteConfigEntity->CheckLevelDifficultyTest(*this, user);
  RemoteConfigEntity->SetBubbleFeverGroup(*this, user);
  return true;
}

// Bubble is allowed whatever the settings, Balloon only while `UtilsVesk` has it active, and other
// types not at all.
bool AnalyticsEntity::FeverABAllows(FeverType type) {
  return type == FeverType::Bubble || (type == FeverType::Balloon && UtilsVesk::IsBalloonActive());
}

}  // namespace quillon
