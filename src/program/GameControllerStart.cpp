// How the game gets from nothing to a board that can be played.
#include "app/MasterApiController.h"
#include "app/content/ContentDownloader.h"
#include "app/start/InitRequest.h"
#include "app/time/DateAndTimeHandler.h"
#include "config/CustomAttributes.h"
#include "config/Features.h"
#include "config/RemoteValues.h"
#include "config/UtilsVesk.h"
#include "config/VeskClient.h"
#include "config/models/VeskGeneralEconomyConfig.h"
#include "config/models/events/VeskStreakConfig.h"
#include "config/vesk/features/VeskAttribute.h"
#include "data/assets/MainAssetHolder.h"
#include "data/backend/ApiConfig.h"
#include "data/records/Amount.h"
#include "data/records/BoosterEntity.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/MetaEntity.h"
#include "data/records/TutorialEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "data/records/shop/ShopEntity.h"
#include "engine/Run.h"
#include "engine/core/Time.h"
#include "events/FirebaseEvents.h"
#include "features/FeatureHandler.h"
#include "framework/core/LogManager.h"
#include "framework/utils/UtilsDate.h"
#include "program/GameController.h"
#include "program/GameStart.h"
#include "services/SDKController.h"
#include "shop/IAPController.h"

namespace quillon {

/// One step of the start, whose duration is reported.
class FunnelStep {
 public:
  // Making a step reports its start at once with 0 milliseconds. A copy keeps the step and its
  // starting time but reports nothing, and FetchFeatures relies on that when it hands its step to
  // a callback.
  explicit FunnelStep(SessionStartFunnelStep step) : step_(step), start_(UtilsDate::CurrentMillisecondUtc()) {
    EventBus<FirebaseEvents::SessionStartFunnel>::Raise({step_, 0, SessionStartFunnelStatus::start});
  }
  std::int64_t Elapsed() const { return UtilsDate::CurrentMillisecondUtc() - start_; }
  void Finish() const {
    EventBus<FirebaseEvents::SessionStartFunnel>::Raise({step_, Elapsed(), SessionStartFunnelStatus::finish});
  }

 private:
  SessionStartFunnelStep step_;
  std::int64_t start_;
};

// Changes the shared default headers in place. A second call with the same name replaces the
// value.
static void SetHeader(const std::string& name, std::string value) {
  (*MasterApiController::DefaultHeaders)[name] = std::move(value);
}

// The order matters: records are loaded before the components start, and the features have
// responded before the first currencies are given. isInitialized_ turns true once the feature
// handlers are ready.
Task<> GameController::Initialize() {
  initialLoad_ = true;
  lastCallTimeSecond_ = lastCallTimeMinute_ = *currentTime_;
  SetHeader("Version", std::to_string(VeskAttribute::ConvertVersionToInt(Run::Current().Platform().AppVersion)));
  co_await LoadEntities();
  // This has to follow LoadEntities, which sets UserEntity and would undo it. A level of 0 or
  // below leaves the stored one alone.
  if (const auto level = std::int32_t(Run::Current().Settings().Number("level")); level > 0) {
    UserEntity->Level = level;       // asked for on the command line
    UserEntity->ResetLevelResult();  // only a new player's very first board has a face less
  }
  co_await InitializeComponents();

  LogManager::Log("Session Start Funnel: Entities loaded, components initialized, sending init request.");
  // Not awaited: the start goes on as soon as the flag below is set, even if other work of the
  // request still runs.
  SendInitRequest();
  co_await Until([] { return *VeskClient::GetFeaturesResponded; });
  if (UtilsVesk::UseNewLeaderboardBackend()) SetHeader("App-Key", ApiConfig::GetAppKey());
  // A returning player keeps his wallet. This waits for the features because the amounts come from
  // the configuration, and it precedes ArrangeRecords, so that amounts arranged there aren't
  // overwritten.
  if (isFirstSession_) GiveStartingCurrencies();
  // Calling an empty std::function throws, so a run that arranges nothing has to skip the call.
  if (*ArrangeRecords) (*ArrangeRecords)(*this);
  co_await SetFeatureHandlers();
  isInitialized_ = true;
  TutorialEntity->AddAllTutorialStepsAsCompleted();
}

Task<> GameController::InitializeComponents() {
  co_await Frames(2);
  InitializeHaptics();
  // This wait comes before the step is made, so it doesn't count towards the step's reported
  // duration.
  co_await Until([] { return *VeskClient::Initialized; });
  const FunnelStep step(SessionStartFunnelStep::init_sdk_controllers);
  SDKController* services = SDKController::Instance();
  if (services) services->InjectSDKControllers();
  co_await Frames(2);
  // The instance is asked for again, because a pointer from before the two frames may no longer
  // hold.
  if ((services = SDKController::Instance())) services->Initialize();
  co_await NextFrame();
  step.Finish();
  if (IAPController) IAPController->Initialize();
}

// Sets the balances and doesn't add to them, so it suits a new wallet alone: with 500 coins in
// hand and a StartingCoin of 200, the player would be left with 200. Without a configuration the
// wallet stays as it was made, and nothing is saved here.
void GameController::GiveStartingCurrencies() {
  const auto economy = VeskGeneralEconomyConfig::GetConfig();
  if (!economy) return;
  MainCurrencyEntity->Coins = economy->StartingCoin;
  MainCurrencyEntity->CosmeticCurrency = economy->StartingCosmeticCurrency;
  SaveManager::SaveCurrencyEntity(0);
}

// Asking the servers. Each of them may stay silent; the game goes on with what it has.

Task<> GameController::SendInitRequest() {
  // An answer that is empty doesn't break the chain: the remote configuration is passed over, the
  // country stays blank, and FetchFeatures runs all the same. Initialize depends on that, as it
  // waits for the features to respond.
  const FunnelStep step(SessionStartFunnelStep::send_init_request);
  const DataSaveAnswer answer = co_await SendUserInfo("", /*isInit=*/true);
  // Nothing that came from outside may keep the game from starting.
  Boundary([] { return std::string("the file of tests"); }, [&] { ProcessRemoteConfig(answer); });
  DateAndTimeHandler->Process();  // what the last run knew, carried on
  // Not awaited, so neither the end of this step nor the features wait for the server's time.
  TakeServerTime(answer).Under(serverTime_.Renew());
  step.Finish();
  // Comes after Finish, so that the two steps are measured one after the other and don't overlap.
  FetchFeatures(answer ? answer->country_code : "");
}

void GameController::ProcessRemoteConfig(const DataSaveAnswer& answer) const {
  const SDKController* services = SDKController::Instance();
  // The answer, the configuration in it, the services and their analytics record are all needed.
  // If one is missing, a warning is logged and nothing changes.
  if (!answer || !answer->remote_config || !services || !services->AnalyticsEntity) {
    return LogManager::LogWarning("ProcessRemoteConfig not started");
  }
  LogManager::Log("ProcessRemoteConfig started");
  services->AnalyticsEntity->UpdateRemoteConfig(UserEntity.get(), answer->remote_config, answer->country_code);
}

void GameController::FetchFeatures(const std::string& country) {
  const FunnelStep step(SessionStartFunnelStep::vesk_get_features);
  VeskClient::FillDeviceRelatedData(UserEntity.get());
  // The answer may come after this function has returned, so the country and the step are captured
  // by value. The controller may be gone by then too, hence the Ref that is checked before use.
  VeskClient::GetFeatures([self = Ref(this), country, step](FeatureMap*) {
    if (!self) return;
    LogManager::LogAll("InitializeVesk GetFeatures COMPLETED. In total  ", step.Elapsed(), " milliseconds.");
    self->UseFeatures(country);
    step.Finish();
    // Asked for after the step has finished, so the bundles don't lengthen its time. The level is
    // noted when they have come, not when they were asked for, and the controller is checked once
    // more.
    VeskClient::GetLevelBundles(VeskClient::Bundles::AtStart, [self] {
      if (self) self->lastBundleDownloadedLevel_ = self->UserEntity->Level;
    });
  });
}

// InitRequestResponded turns true after the features are activated, so whoever waits for it
// doesn't find them half done. The boosters' starting values are read after that as well.
void GameController::UseFeatures(const std::string& country) {
  SetAttributesAndCalculateFeatures(country);
  InitRequestResponded = true;
  BoosterEntity->GetDefaultStartValuesFromVesk();
}

// What the remote configuration is told of the player.

static void AddBoosters(JsonValue::MemberList& attributes, const BoosterEntity& boosters) {
  // The attributes' names differ from the game's own: the magnet's balance is the count of Undo,
  // the fan's that of Shuffle. A type without a row here is neither reported nor part of the
  // total.
  constexpr std::pair<std::string_view, GameplayBoosterType> names[] = {
      {CustomAttributes::BoosterBalanceMagnet, GameplayBoosterType::Undo},
      {CustomAttributes::BoosterBalanceUfo, GameplayBoosterType::Revert},
      {CustomAttributes::BoosterBalanceLightbulb, GameplayBoosterType::Hint},
      {CustomAttributes::BoosterBalanceFan, GameplayBoosterType::Shuffle},
      {CustomAttributes::BoosterBalancePlusOne, GameplayBoosterType::PlusOne}};
  std::int32_t total = 0;
  for (const auto& [name, type] : names) {
    const std::int32_t count = boosters.GetGameplayBoosterCount(type);
    attributes.emplace_back(name, count);
    total = ChangedAmount(total, count);
  }
  attributes.emplace_back(CustomAttributes::BoosterBalanceTotal, total);
  // Jokers and vacuums have a sum of their own and don't enter the total above.
  attributes.emplace_back(CustomAttributes::PreBoosterBalanceTotal,
                          ChangedAmount(boosters.GetPreBoosterCount(PreBoosterType::Joker),
                                        boosters.GetPreBoosterCount(PreBoosterType::Vacuum)));
}

// The country and the attributes are handed over before ActivateFeatures, so that activation finds
// this player's present numbers. It reads the loaded records without a check, so LoadEntities must
// have finished.
void GameController::SetAttributesAndCalculateFeatures(const std::string& country) {
  VeskAttribute::SetCountry(country);
  // Both are null for a player without a purchase. The attributes are sent even so, with 0 and an
  // empty text, so the list has the same names for everyone; missing services or analytics give 0
  // likewise.
  const auto* largest = ShopEntity->GetLargestPurchase();
  const auto* latest = ShopEntity->GetLatestPurchase();
  const SDKController* services = SDKController::Instance();
  const AnalyticsEntity* analytics = services ? services->AnalyticsEntity.get() : nullptr;
  const auto assets = MainAssetHolder::GetMainAssetHolder();

  JsonValue::MemberList attributes;
  auto add = [&attributes](std::string_view name, JsonValue value) { attributes.emplace_back(name, std::move(value)); };
  add(VeskAttribute::LEVEL, UserEntity->Level);
  add(CustomAttributes::KeyMetaLevel, MetaEntity->MetaLevel);
  add(CustomAttributes::LifeBalance, MainCurrencyEntity->Lives);
  add(CustomAttributes::CoinBalance, MainCurrencyEntity->Coins);
  add(CustomAttributes::StarBalance, MainCurrencyEntity->Stars);
  add(CustomAttributes::IsPayer, ShopEntity->IsPayer());
  add(CustomAttributes::LargestPayment, largest ? largest->PriceCent : 0);
  add(CustomAttributes::LatestPayment, latest ? latest->GetPackageID() : "");
  add(CustomAttributes::LTV, LTV());
  add(CustomAttributes::AdRevenue, analytics ? analytics->GetTotalAdRevenue() : 0);
  add(CustomAttributes::IAPRevenue, ShopEntity->GetInAppPurchases());
  add(CustomAttributes::AvgSessionLength, analytics ? analytics->AvgSessionLength : 0);
  add(CustomAttributes::AvgDailyPlaytime, analytics ? analytics->AvgDailyPlaytime : 0);
  AddBoosters(attributes, *BoosterEntity);
  add(CustomAttributes::PackageName, assets ? assets->PackageName : "");
  VeskAttribute::SetAttributes(attributes);

  Features::ActivateFeatures(Vesk::Print::Yes);
  VeskClient::SendPredefinedAttributeEvent();
  VeskClient::ArrangeTesterStatusWithIDFA();
}

// What comes and goes with the remote schedule.

Task<> GameController::SetFeatureHandlers() {
  // The two differ in how they end: both wait for the player to claim, but one may compensate
  // instead.
  FeatureHandlers = {
      std::make_shared<FeatureHandler>(Remote<FireworkRainVeskConfig>(), FeatureEndType::WaitForClaimOrCompensate),
      std::make_shared<FeatureHandler>(Remote<VeskStreakConfig>(), FeatureEndType::WaitForClaimDoNotCompensate)};
  std::vector<Task<>> tasks;
  for (const auto& handler : FeatureHandlers) tasks.push_back(handler->Initialize());
  // The handlers are awaited together, and the flag follows when the last is done.
  // InitializeFeaturesOnMeta waits for that flag before it touches the list.
  co_await All(std::move(tasks));
  featuresInitialized_ = true;
}

// May be called before the start is through: it first waits until SetFeatureHandlers has filled
// the list.
Task<> GameController::InitializeFeaturesOnMeta() {
  co_await Until([this] { return featuresInitialized_; });
  // Home can't wait for ever for content that doesn't come. Its icon follows by itself if it does.
  constexpr double longestWait = 1;
  // The end is worked out once, when the lambda is made: begun at 12.0, the wait is over at 13.0
  // or as soon as all handlers have their content. The second counts from when the handlers are
  // ready, not from the call. Each check also prods the downloader about forgotten requests.
  co_await Until([this, end = Time::RealNow() + longestWait] {
    if (ContentDownloader* downloader = ContentDownloader::Instance()) downloader->CallBackForgottenRequests();
    return Time::RealNow() >= end || std::ranges::all_of(FeatureHandlers, &FeatureHandler::ContentInitialized);
  });
  std::vector<Task<>> tasks;
  for (const auto& handler : FeatureHandlers) tasks.push_back(handler->InitializeFeatureOnMeta());
  co_await All(std::move(tasks));
  // Turns true even when the second ran out and some content is still to come.
  FeaturesInitializedOnMeta = true;
}

}  // namespace quillon
