/*
 * Adds the service components to its own object, starts them and carries what they report into the
 * shared analytics record. InjectSDKControllers must run before Initialize, which calls into the
 * references that it fills. From there three paths go on by themselves: the collection settings
 * are applied again once the features have answered, EntitiesLoaded leads to one report of the
 * last session, and OnStep sets up and runs the ad clocks. Events from the services change
 * AnalyticsEntity and save it; while that record is null, they skip this part.
 */
#include "services/SDKController.h"

#include <algorithm>

#include "config/RemoteValues.h"
#include "config/VeskClient.h"
#include "config/models/VeskModelMainConfig.h"
#include "config/vesk/collect/EventCollectorService.h"
#include "config/vesk/collect/TimeCorrectionService.h"
#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "engine/Run.h"
#include "engine/scene/Scenes.h"
#include "events/MetaEvents.h"
#include "framework/core/LogManager.h"
#include "framework/utils/UtilsDate.h"
#include "framework/utils/UtilsGeneral.h"
#include "services/ads/ApplovinController.h"
#include "services/analytics/FirebaseController.h"
#include "services/attribution/AppsflyerController.h"
#include "services/attribution/FacebookController.h"
#include "services/performance/PerformanceController.h"

namespace quillon {

// The start.

void SDKController::OnCreated() {
  // A second controller destroys its own object before the base class is set up, so instance_
  // keeps pointing to the first.
  if (Instance()) return Owner().Destroy();
  MorvelSubscriber::OnCreated();
  SetTargetFrameRate();
  *instance_ = this;
  if (!Owner().Parent()) Scenes::Stay(Owner());
}

/// Twice the usual rate and more would only warm the device.
void SDKController::SetTargetFrameRate() {
  // A display of 90 gives 90, one of 50 is raised to 60, and 120 or 144 fall back to 60.
  const std::int32_t display = *DisplayRefreshRate;
  *TargetFrameRate = display > 119 ? 60 : std::max(display, 60);
}

void SDKController::SetAnalyticsEntity() { AnalyticsEntity = VeskClient::GetAnalyticsEntity(); }

void SDKController::InjectSDKControllers() {
  SetAnalyticsEntity();
  // The prefix quillon:: is needed because the members bear the names of their classes and hide
  // them. The member for ads has the base type, and ApplovinController fills it.
  AppsflyerController = Owner().Add<quillon::AppsflyerController>();
  MediationSDKController = Owner().Add<ApplovinController>();
  PerformanceController = Owner().Add<quillon::PerformanceController>();
  FirebaseController = Owner().Add<quillon::FirebaseController>();
  FacebookController = Owner().Add<quillon::FacebookController>();
}

void SDKController::Initialize() {
  LogManager::Log("SDK Controller Awake!");
  // The game starts whatever becomes of a service.
  auto start = [](const auto& service) { Boundary([] { return std::string("the start of a service"); }, service); };
  start([&] { MediationSDKController->Initialize(AnalyticsEntity, SDKConfig.Shared()); });
  start([&] { AppsflyerController->Initialize(AnalyticsEntity); });
  start([&] { FirebaseController->Initialize(AnalyticsEntity); });
  start([&] { FacebookController->Initialize(); });
  // Needs the record itself, not a pointer that may be null, so without one it isn't started.
  if (AnalyticsEntity) PerformanceController->Initialize(*AnalyticsEntity);
  InitEventCollector();
  // Waits for an answer that may take many frames, so the task is tied to this object's life.
  SetDataCollectorStatus().Under(LifeToken());
}

// The maker's own collector of events.

static VeskModelMainConfig MainConfig() {
  const auto config = Remote<VeskModelMainConfig>();
  if (!config) throw std::logic_error("the remote configuration must begin before the services");
  return *config;
}

Task<> SDKController::InitEventCollector() {
  LogManager::Log("SDK Controller InitEventCollector!");
  const VeskModelMainConfig config = MainConfig();
  const PlatformProfile& device = Run::Current().Platform();
  const std::string advertisingId = AnalyticsEntity ? AnalyticsEntity->IdentifierEntity.ADID : "";
  EventCollectorService::Init({.UserId = GetDeviceUniqueIdentifier(),
                               .App = device.AppId,
                               .Version = device.AppVersion,
                               .AdvertisingId = advertisingId.empty() ? std::nullopt : std::optional(advertisingId),
                               .SecretKey = Run::Current().Settings().Text("vesk_signing_secret")},
                              config.data_collection_enabled);
  FirebaseController->IsFirebaseEnabled = config.firebase_events_enabled;

  EventCollectorService::BatchConstants constants;
  // Without these settings the defaults of BatchConstants go out; with them the whole struct is
  // replaced.
  if (const auto& wishes = config.data_collection_params) {
    constants = {.BatchSize = wishes->batch_size,
                 .CriticalBatchSize = wishes->critical_batch_size,
                 .SendIntervalMillis = wishes->send_interval_ms,
                 .BatchCount = wishes->batch_count,
                 .AttemptCount = wishes->attempt_count};
  }
  EventCollectorService::UpdateBatchConstants(constants);
  co_return;
}

Task<> SDKController::SetDataCollectorStatus() {
  co_await Until([] { return *VeskClient::GetFeaturesResponded; });
  // Read afresh, since the copy taken in InitEventCollector may be older than the answer just
  // awaited.
  const VeskModelMainConfig config = MainConfig();
  FirebaseController->IsFirebaseEnabled = config.firebase_events_enabled;
  EventCollectorService::SetStatus(config.data_collection_enabled);
  if (!config.data_collection_enabled) TimeCorrectionService::SetStatus(config.time_correction_enabled);
}

// The session.

std::int64_t SDKController::GetLastSessionTime(bool isFirstSession) {
  return isFirstSession ? 0 : UtilsDate::GetLastSessionDuration();
}

void SDKController::OnEvent(CommonEvents::EntitiesLoaded) { Init().Under(LifeToken()); }

Task<> SDKController::Init() {
  co_await Seconds(0.45);
  // The record is tested first: without it initialized_ stays false and a later EntitiesLoaded can
  // try again. Once set, the flag keeps a repeated event from reporting the session twice.
  if (!AnalyticsEntity || std::exchange(initialized_, true)) co_return;
  // Must be read before the next line stores this session's length under LastSessionDuration.
  const std::int64_t lastSession = GetLastSessionTime(AnalyticsEntity->IsFirstSession);
  UtilsData::SaveString(UtilsDate::LastSessionDuration, std::to_string(std::int64_t(PlayedGame().SessionDuration)));
  *CanSaveTime = true;
  LogManager::Log("Last Session Duration: ", lastSession);
  EventBus<SDKEvents::SessionSummaryEvent>::Raise({.LastSessionTime = lastSession});
  SaveManager::SaveAnalyticsEntity(AnalyticsEntity);
}

// The clocks of ads.

void SDKController::OnStep() {
  if (!veskInitialized_) {
    if (!*VeskClient::GetFeaturesResponded) return;
    // Set before the call, so the setup is tried only once, even if it finds no configuration. The
    // step that gets here also counts towards the clocks.
    veskInitialized_ = true;
    InitInterstitials();
  }
  for (InterstitialTriggerType type : InterstitialTriggerTypes) InterstitialTimers[type] += Time::Delta();
}

void SDKController::InitInterstitials() {
  const auto config = VeskInterstitialConfig::GetInterstitialConfig();
  if (!config) return;
  *PreventInterstitial = config->IgnoreFirstSession;
  VeskInterstitialModels = config->InterstitialModels;
  for (const InterstitialModel& model : VeskInterstitialModels) {
    // That one is set to the time that the player was away.
    if (model.Type != InterstitialTriggerType::ApplicationUnpause) InterstitialTriggerTypes.push_back(model.Type);
    // Gives each model an entry at zero, also ApplicationUnpause, which isn't put into
    // InterstitialTriggerTypes here and so isn't advanced by OnStep.
    ResetInterstitialCap(model.Type);
  }
  const UserEntity* user = quillon::MediationSDKController::GetUserEntity();
  if ((user && user->CurrentLevelAttempts > 0) || *UserEntity::FirstTimeSession) *PreventInterstitial = false;
}

void SDKController::ResetAllInterstitialCap() {
  // Goes through the map rather than InterstitialTriggerTypes, so an entry for ApplicationUnpause
  // is cleared too.
  for (auto& [type, seconds] : InterstitialTimers) seconds = 0;
}

// What the services tell.

void SDKController::OnEvent(SDKEvents::FcmTokenFetched e) {
  if (AnalyticsEntity && AnalyticsEntity->IdentifierEntity.SetFCMToken(e.FCMToken)) {
    SaveManager::SaveAnalyticsEntity(AnalyticsEntity);
  }
}

void SDKController::OnEvent(SDKEvents::FpsCalculated e) {
  if (!AnalyticsEntity) return;
  AnalyticsEntity->FpsEntity = e.FpsEntity;
  SaveManager::SaveAnalyticsEntity(AnalyticsEntity);
}

void SDKController::NoteFirstAd(bool isRewarded, double revenue) const {
  if (!AnalyticsEntity) return;
  // Picks the flag for this kind of ad, sets it and looks at its old value: the first ad finds
  // false and goes on, the second finds true and leaves. Rewarded ads and interstitials thus raise
  // FirstAdSeen separately.
  if (std::exchange(isRewarded ? AnalyticsEntity->SeenFirstRewardedAd : AnalyticsEntity->SeenFirstAd, true)) return;
  SaveManager::SaveAnalyticsEntity(AnalyticsEntity);
  EventBus<MetaEvents::FirstAdSeen>::Raise({.Rewarded = isRewarded, .Revenue = revenue});
}

void SDKController::OnEvent(SDKEvents::RewardedAdShown e) { NoteFirstAd(/*isRewarded=*/true, e.Revenue); }

void SDKController::OnEvent(SDKEvents::InterstitialShown e) {
  NoteFirstAd(/*isRewarded=*/false, e.Revenue);
  InterstitialCount++;
}

/// The editor's ads pay nothing, and count all the same.
void SDKController::OnEvent(SDKEvents::InterstitialHidden) {
  // Calls the handler directly instead of raising the event, so other receivers of
  // InterstitialShown hear nothing of it.
  if (UtilsGeneral::IsDeviceEditor()) OnEvent(SDKEvents::InterstitialShown{});
}

// The player and the device.

std::string SDKController::GetDeviceUniqueIdentifier() {
  // May be called before there is a controller or a record; the platform's DeviceId then answers,
  // as it does for a blank DeviceID.
  const quillon::AnalyticsEntity* analytics = Instance() ? Instance()->AnalyticsEntity.get() : nullptr;
  const bool isKnown = analytics && !IsBlank(analytics->IdentifierEntity.DeviceID);
  return isKnown ? analytics->IdentifierEntity.DeviceID : Run::Current().Platform().DeviceId;
}

bool SDKController::ArrangeTesterMode(const std::string& testerId, const RemoteMainConfig* config) {
  if (UtilsGeneral::IsDeviceEditor()) return true;
  return config && std::ranges::find(config->Testers, testerId, &Tester::TesterID) != config->Testers.end();
}

bool SDKController::HasGDPRConsent() const {
  // On Android the record alone is enough; elsewhere its ADID must not be blank either.
  return AnalyticsEntity && (UtilsGeneral::IsDeviceAndroid() || !IsBlank(AnalyticsEntity->IdentifierEntity.ADID));
}

}  // namespace quillon
