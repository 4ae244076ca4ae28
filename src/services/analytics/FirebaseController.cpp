#include "services/analytics/FirebaseController.h"

#include "config/VeskClient.h"
#include "config/vesk/collect/EventCollectorService.h"
#include "config/vesk/features/VeskAttribute.h"
#include "data/Game.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/LeaderboardEntity.h"
#include "data/records/MetaEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "engine/Run.h"
#include "engine/core/ParseNumber.h"
#include "engine/core/Random.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "framework/utils/UtilsDate.h"
#include "framework/utils/UtilsGeneral.h"
#include "outside/AnalyticsPlatform.h"
#include "outside/Attribution.h"
#include "outside/OutsideServices.h"
#include "services/SDKController.h"
#include "services/analytics/BasicInfo.h"
#include "services/analytics/Catalogue.h"
#include "services/analytics/EventJsonModels.h"
#include "services/notifications/NotificationManager.h"
#include "services/notifications/NotificationPermissionHandler.h"

namespace quillon {

constexpr std::string_view Label = "FirebaseController ";

// The start.

void FirebaseController::OnCreated() {
  MorvelSubscriber::OnCreated();
  platform_ = OutsideServices::Current().Analytics;
  notificationPermissionHandler_ = std::make_shared<NotificationPermissionHandler>(*this);
  for (auto* make : {MakeLevelReports, MakeEconomyReports, MakeAdReports, MakeSessionReports}) {
    EventBus<>::Register(*catalogue_.emplace_back(make(*this)));
  }
}

void FirebaseController::OnDestroyed() {
  for (const auto& reports : catalogue_) EventBus<>::UnRegister(*reports);
  MorvelSubscriber::OnDestroyed();
}

void FirebaseController::Initialize(std::shared_ptr<AnalyticsEntity> analytics) {
  analyticsEntity_ = std::move(analytics);
  if (UtilsGeneral::IsDeviceEditor()) {
    MimicFirebaseInitForEditor().Under(LifeToken());
  } else if (!UtilsGeneral::IsSupportedPlatform()) {
    SetFirebaseStatus(FirebaseStatus::INIT_FAILED);
  } else {
    platform_->Check([self = Ref(this)](bool isAvailable) {
      if (!self) return;
      if (isAvailable) self->platform_->SetUserId(SDKController::GetDeviceUniqueIdentifier());
      self->SetFirebaseStatus(isAvailable ? FirebaseStatus::INIT_SUCCESS : FirebaseStatus::INIT_FAILED);
    });
  }
}

Task<> FirebaseController::MimicFirebaseInitForEditor() {
  const float delay = Random::Shared().Float(0.1f, 3);
  co_await Seconds(delay);
  LogManager::LogAll(Label, "Firebase mimicking in editor. Delay: ", delay);
  SetFirebaseStatus(FirebaseStatus::INIT_SUCCESS);
}

void FirebaseController::SetFirebaseStatus(FirebaseStatus status) {
  LogManager::LogAll(Label, "Firebase status: ", EnumName(status));
  status_ = status;
  for (std::function<void()>& action : std::exchange(afterStart_, {})) WhenInitialized(std::move(action));
}

void FirebaseController::WhenInitialized(std::function<void()> action) {
  if (status_ == FirebaseStatus::WAITING)
    afterStart_.push_back(std::move(action));
  else if (IsFirebaseInitSuccess())
    Boundary([this] { return Describe(); }, action);
}

void FirebaseController::FinalizeFirebaseInitialization() {
  LogManager::LogAll(Label, "FinalizeFirebaseInitialization finished: ", EnumName(status_));
  platform_->SetConsent({.AnalyticsStorage = true, .AdStorage = true, .AdUserData = true, .AdPersonalisation = true});
  ProcessAdvertisingIDAndInitEvents().Under(LifeToken());
}

Task<> FirebaseController::ProcessAdvertisingIDAndInitEvents() {
  co_await NextFrame();
  WhenInitialized([this] { SendInitEvents(); });
  co_await NextFrame();
  co_await Seconds(analyticsEntity_ && analyticsEntity_->IsFirstSession ? 3 : 0.3);
  co_await Until([] { return SDKController::Instance() && SDKController::Instance()->MediationSDKController; });
  MediationSDKController::CheckADIDForAndroid();
  co_await Seconds(1);
  EventBus<SDKEvents::AnalyticsEntityLoaded>::Raise({analyticsEntity_});
  if (IsActive()) notificationPermissionHandler_->RequestNotificationPermission().Under(LifeToken());
}

// The first events.

void FirebaseController::SendInitEvents() {
  if (const MorvelScene* scene = MorvelBase::CurrentScene(); std::exchange(isFirstSceneNameWaiting_, false) && scene) {
    SendScreenView(std::string(EnumName(scene->IndexGetter())));
  }
  ReportSceneLoad(UtilsData::GetInt(UtilsData::KeyFirstSceneLoadTime));
  SendIosIDFAResponse();
}

void FirebaseController::OnEvent(FirebaseEvents::ScreenView e) {
  if (IsFirebaseInitSuccess()) return SendScreenView(e.ScreenName);
  isFirstSceneNameWaiting_ = true;
}

void FirebaseController::SendScreenView(const std::string& name) {
  EventCollectorService::SetCurrentScreen(name);
  SendEventToFirebase({KeyScreenView, {{"screen_class", name}, {"screen_name", name}}});
}

void FirebaseController::ReportSceneLoad(std::int64_t milliseconds) {
  InitUserProperties(SendFirstAppLoadTime(milliseconds)).Under(LifeToken());
}

/// True the one time in the life of an install that it is sent.
bool FirebaseController::SendFirstAppLoadTime(std::int64_t milliseconds) {
  constexpr std::string_view wasSent = "is_sent_first_scene_load_time";
  if (milliseconds <= 0 || !IsFirebaseInitSuccess() || UtilsData::GetInt(wasSent) >= 1) return false;
  UtilsData::SaveInt(wasSent, 1);
  if (!GetBasicInfo()) return false;
  SendEventToFirebase({KeyFirstSceneLoadTime, {{"duration", milliseconds}}});
  return true;
}

void FirebaseController::SendIosIDFAResponse() {
  SDKController* hub = SDKController::Instance();
  if (!UtilsGeneral::IsDeviceIOS() || !hub || IsBlank(hub->IdfaStatusFirstSessionIos) || !GetBasicInfo()) return;
  SendEventToFirebase({KeyIosIDFAResponse, {{"response", std::exchange(hub->IdfaStatusFirstSessionIos, "")}}});
}

void FirebaseController::OnEvent(CommonEvents::EntitiesLoaded) {
  notificationPermissionHandler_->SendNotificationPermissionFirebaseEvent();
  Boundary([this] { return Describe(); }, [this] { SendMissingABEventFix(); });
}

/// Early versions put players into one experiment without reporting it.
void FirebaseController::SendMissingABEventFix() {
  constexpr std::string_view isDone = "ab_test_fix_processed", experiment = "ql_balloon_and_ladder_active";
  if (UtilsData::GetInt(isDone) == 1) return;
  if (analyticsEntity_ && UtilsGeneral::CompareAppVersions(analyticsEntity_->FirstAppOpenVersion, "1.3.7") >= 0) return;
  const JsonValue* names = VeskAttribute::GetAttribute(VeskAttribute::TEST_ENTERED_NAMES);
  const JsonValue* values = VeskAttribute::GetAttribute(VeskAttribute::TEST_ENTERED_VALUES);
  if (!names || names->Items().empty() || !values) return;
  UtilsData::SaveInt(isDone, 1);

  for (std::size_t i = 0; i < std::min(names->Items().size(), values->Items().size()); ++i) {
    const std::string_view value = values->Items()[i].Text();
    const auto variation = ParseNumber<std::int32_t>(value.substr(value.rfind('_') + 1));
    if (names->Items()[i].Text() != experiment || !variation) continue;
    WaitAndSendABEvent(*this, KeyABTestFix,
                       {.TestName = std::string(experiment),
                        .TestGroup = VeskUtils::TestDetail::GetVariationName(*variation),
                        .IsTester = analyticsEntity_ && analyticsEntity_->IsTester,
                        .TestVariant = *variation});
  }
}

// The way of an event.

void FirebaseController::SendEventToFirebase(MyEvent event, Urgency urgency) {
  SendWithLevel([event = std::move(event)](const LevelInfoBundle&) mutable { return std::move(event); }, urgency);
}

void FirebaseController::SendWithLevel(EventMaker make, Urgency urgency) {
  unsent_.push_back({std::move(make), urgency});
  if (std::exchange(isSending_, true)) return;
  if (const std::optional<LevelInfoBundle> level = LevelInfo::AtHand()) return SendUnsent(*level);
  FetchLevelAndSend().Under(LifeToken());
}

Task<> FirebaseController::FetchLevelAndSend() {
  const LevelInfoBundle level = co_await GetLevelInfo();
  if (!IsObjectDestroyed()) SendUnsent(level);
}

void FirebaseController::SendUnsent(const LevelInfoBundle& level) {
  for (; !unsent_.empty(); unsent_.pop_front()) {
    Boundary([this] { return Describe(); },
             [&, &next = unsent_.front()] {
               std::optional<MyEvent> event = next.Make(level);
               UpdateProperties(level);
               if (event) Deliver(std::move(*event), next.Urgency);
             });
  }
  isSending_ = false;
}

void FirebaseController::Deliver(MyEvent event, Urgency urgency) {
  using Lane = EventCollectorService::Urgency;
  EventCollectorService::LogEvent(event.EventName, event.GetVeskEventParams(),
                                  urgency == Urgency::Critical ? Lane::Critical : Lane::Normal);
  if (IsBlank(event.EventName)) return LogManager::LogWarningAll(Label, "ERROR: check firebase event name");
  WhenInitialized([this, event = std::move(event)] {
    // Elsewhere the platform's own records tell the same, without the cost.
    if (UtilsGeneral::IsDeviceEditor())
      LogManager::Log(Label, event.ToString(), "\nuser_properties: ", ToJson(properties_));
    platform_->LogEvent(event.EventName, event.GetFirebaseParams());
  });
}

void FirebaseController::LogToPlatform(std::string name, JsonValue parameters) {
  WhenInitialized(
      [this, name = std::move(name), parameters = std::move(parameters)] { platform_->LogEvent(name, parameters); });
}

// What is known of the player.

void FirebaseController::SetUserProperty(const std::string& key, const std::string& value) {
  if (IsBlank(key) || IsBlank(value)) return;
  EventCollectorService::SetUserProperty(key, value);
  if (std::string& known = properties_[key]; known != value) {
    known = value;
    WhenInitialized([this, key, value] { platform_->SetUserProperty(key, value); });
  }
}

Task<> FirebaseController::InitUserProperties(bool firstSession) {
  co_await Until([] { return *VeskClient::GetFeaturesResponded; });
  if (firstSession) {
    SetUserProperty("mv_first_open_time", std::to_string(UtilsDate::CurrentMillisecondUtc()));
    SetUserProperty("mv_install_version", Run::Current().Platform().AppVersion);
  }
  SendWithLevel([](const LevelInfoBundle&) { return std::nullopt; });  // all others, without an event
}

void FirebaseController::UpdateProperties(const LevelInfoBundle& level) {
  SetUserProperty("mv_is_tester", analyticsEntity_ && analyticsEntity_->IsTester ? "1" : "0");
  if (const std::optional<BasicInfo> player = GetBasicInfo()) {
    const CurrencyEntity& wallet = *player->Currency;
    SetUserProperty("coin_balance", std::to_string(wallet.Coins));
    SetUserProperty("cosmetic_balance", std::to_string(wallet.CosmeticCurrency));
    SetUserProperty("star_balance", std::to_string(wallet.Stars));
    SetUserProperty("booster_balances", EventBoosterJsonModel{player->User.get()}.ToString());
    SetUserProperty("level", std::to_string(player->User->Level));
    SetUserProperty("settings", EventSettingsJsonModel{player->User.get()}.ToString());
    SetUserProperty("meta_level", std::to_string(player->Meta->MetaLevel));
    SetUserProperty("meta_task_max", player->MetaTaskMax);
    SetUserProperty("tile_set", std::to_string(player->TileSet));
    if (const auto& ranks = PlayedGame().LeaderboardEntity) {
      SetUserProperty("leaderboard_params", JoinText("ATR_", ranks->rank, "_WR_", ranks->rank_weekly, "_ATC_",
                                                     wallet.Likes, "_WC_", ranks->WeeklyScore));
    }
  }
  SetUserProperty("LDS", level.Version);
}

// Messages from outside.

void FirebaseController::EnableFcmAndGetToken() { EnablePush().Under(LifeToken()); }

Task<> FirebaseController::EnablePush() {
  LogManager::LogAll(Label, "TokenRegistrationOnInitEnabled");
  co_await Seconds(3);
  WhenInitialized([this] {
    auto tokenReceived = [self = Ref(this)](const std::string& token) {
      LogManager::LogAll(Label, "OnTokenReceived");
      if (self) self->OnTokenReceived(token);
    };
    platform_->EnablePush(tokenReceived, [] { LogManager::LogAll("OnMessageReceived"); });
  });
}

void FirebaseController::GetTokenAsync() {
  try {
    platform_->RequestPushToken([self = Ref(this)](const std::string& token) {
      LogManager::Log(Label, "GetTokenAsync completed");
      if (self) self->OnTokenReceived(token);
    });
  } catch (const std::exception& error) {
    LogManager::LogWarning(Label, "GetTokenAsync fail ", error.what());
  }
}

void FirebaseController::OnTokenReceived(const std::string& token) {
  if (token.empty()) return LogManager::LogAll(Label, "FCM OnTokenReceived Error. ");
  if (std::exchange(tokenReceived_, true)) return;
  LogManager::Log(Label, "A token for messages has arrived.");
  EventBus<SDKEvents::FcmTokenFetched>::Raise({token});
  NotificationManager::Initialize();
  if (UtilsGeneral::IsDeviceAndroid()) OutsideServices::Current().Attribution->SetUninstallToken(token);
}

}  // namespace quillon
