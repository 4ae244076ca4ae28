/*
 * Runs the life of an ad from the start of the service through load, show and close to the next
 * load. Requests go out through the service, and its answers come back through the listener
 * methods, which update the statuses and schedule what follows. Both full-screen kinds meet in
 * AskToShow and end in OnAdHidden or OnAdDisplayFailed, which share EndShow. The flag
 * isShowUnderWay_ keeps a second show out from the first step until then. Most waits run under the
 * life token, while the wait for an ad to appear has a token of its own.
 */
#include "services/ads/ApplovinController.h"

#include <algorithm>

#include "app/CombinedSceneController.h"
#include "app/CommonPopupManager.h"
#include "config/VeskClient.h"
#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "engine/Run.h"
#include "events/FirebaseEvents.h"
#include "framework/core/InputBlock.h"
#include "framework/core/LogManager.h"
#include "framework/utils/UtilsGeneral.h"
#include "outside/OutsideServices.h"
#include "outside/OutsideWindow.h"
#include "services/SDKController.h"
#include "services/ads/AdReports.h"
#include "services/ads/AdUnits.h"
#include "services/ads/InterstitialPacing.h"
#include "services/analytics/FirebaseController.h"

namespace quillon {

// Close to zero but not zero. While it is in force a wait in game seconds hardly moves, so the
// steps around an ad wait with RealSeconds.
constexpr float FrozenTimeScale = 1e-7f;
constexpr float AfterCloseDelay = 0.1f;
constexpr float ShortDelay = 0.2f;

static const char* TruthText(bool value) { return value ? "True" : "False"; }
static std::string ScreenName() { return std::string(EnumName(*CombinedSceneController::CurrentScreen)); }
static bool IsTutorial() { return Game::Instance() && *Game::GameStatus == Game::State::TUTORIAL; }

/// Saves go to the disk with the game's seconds, and none will pass until the ad is over.
static void SaveBeforeAd() {
  const Game& game = PlayedGame();
  if (game.SaveManager) game.SaveManager->FinishSaving();
}

// The start.

void ApplovinController::OnCreated() {
  MediationSDKController::OnCreated();
  service_ = OutsideServices::Current().Ads;
  service_->SetListener(this);
}

void ApplovinController::OnDestroyed() {
  // The service is shared and may outlive this object, so it must stop sending notices here before
  // the rest is taken down.
  service_->SetListener(nullptr);
  silence_.Cancel();
  MediationSDKController::OnDestroyed();
}

void ApplovinController::Initialize(std::shared_ptr<AnalyticsEntity> analytics, std::shared_ptr<const SDKData> config) {
  MediationSDKController::Initialize(std::move(analytics), std::move(config));
  // Only this start passes a follow-up. The later ones, from DelayedAdLoad and ShowRewarded, pass
  // none, so they don't ask for the identifier again.
  InitializeSDK(1, [] { InitStarted(); }).Under(LifeToken());
}

Task<> ApplovinController::InitializeSDK(float delay, std::function<void()> started) {
  if (delay > 0) co_await Seconds(delay);
  // Checked after the wait, because another start may have succeeded in the meantime.
  if (isSdkInitialized_) co_return;
  LogManager::LogAll(GetLabel(), " MediationSDK init started");
  std::string units;
  for (const auto& list : {AdUnits::GetAllInterstitialIDs(), AdUnits::GetAllRewardedIDs()}) {
    // Both lists become one text: "a,b" and "c" give "a,b,c". The comma goes before a unit, and
    // only once something is there.
    for (const std::string& unit : list) units += JoinText(units.empty() ? "" : ",", unit);
  }
  service_->Start({.Key = Run::Current().Settings().Text("ads_key"),
                   .UserId = analyticsEntity_ ? analyticsEntity_->IdentifierEntity.DeviceID : "",
                   .IsVerbose = true,
                   .Parameters = {{"disable_b2b_ad_unit_ids", units}}});
  // Runs as soon as the start has been requested, not when the service is up. OnAdsInitialised
  // tells of that.
  if (started) started();
}

Task<> ApplovinController::InitStarted() {
  if (!UtilsGeneral::IsDeviceIOS()) co_return;
  // The tester status is arranged from this identifier, so the check has to finish first.
  co_await CheckIDFAForIOS();
  VeskClient::ArrangeTesterStatusWithIDFA();
}

void ApplovinController::OnAdsInitialised() {
  // The exchange hands back the old value, so a repeated notice schedules no second round of loads
  // and no second wait for Firebase.
  if (std::exchange(isSdkInitialized_, true)) return;
  if (AreAdsOn()) {
    LoadLater(RewardedLoadDelay, AdKind::Rewarded);
    LoadLater(InterstitialLoadDelay, AdKind::Interstitial);
    if (IsBannerOn()) LoadLater(BannerLoadDelay, AdKind::Banner);
  }
  // Stands outside the condition: Firebase is finalized even when ads are off.
  ProcessFirebaseInit().Under(LifeToken());
}

Task<> ApplovinController::ProcessFirebaseInit() {
  // Polls without a time limit. It passes only once both the hub and its Firebase controller
  // exist, which the line after it relies on.
  co_await Until([] {
    const SDKController* hub = SDKController::Instance();
    return hub && hub->FirebaseController && hub->FirebaseController->Status() != FirebaseStatus::WAITING;
  });
  SDKController::Instance()->FirebaseController->FinalizeFirebaseInitialization();
}

void ApplovinController::TrackEvent(const std::string& name, const std::string& value) {
  // An empty value sends the event with no parameters rather than with an empty one.
  service_->Track(name, value.empty() ? Ads::Texts() : Ads::Texts{{"value", value}});
}

// Loading.

bool ApplovinController::IsAdReady(AdKind kind) const {
  // Readiness is the service's word, not that of the status fields, which can lag behind. The load
  // methods correct their status from this answer.
  return service_->IsLoaded(kind, AdUnits::GetCalculatedAdUnitId(kind));
}

Task<> ApplovinController::DelayedAdLoad(float seconds, AdKind kind) {
  if (seconds > 0) co_await Seconds(seconds);
  if (kind == AdKind::Banner) {
    InitializeBannerAds();
  } else if (!service_->IsInitialised()) {
    // A load that comes too early turns into a start of the service and is not repeated here. The
    // first loads are scheduled by OnAdsInitialised.
    InitializeSDK(ShortDelay).Under(LifeToken());
  } else if (kind == AdKind::Rewarded) {
    LoadRewardedAd();
  } else {
    LoadInterstitial();
  }
}

void ApplovinController::LoadRewardedAd() {
  if (IsRewardedAdReady()) {
    rewardedAdStatus_ = AdStatus::LOADED;
    return PrintLog("LoadRewardedAd skipped. Already loaded.");
  }
  // A second request while one is running would only double the load. The status leaves LOADING in
  // OnAdLoaded or OnAdLoadFailed.
  if (rewardedAdStatus_ == AdStatus::LOADING) return PrintLog("LoadRewardedAd skipped. It is loading.");
  LoadAd(AdKind::Rewarded);
}

void ApplovinController::LoadInterstitial() {
  const UserEntity* user = GetUserEntity();
  // The purchase stops interstitials and banners, while rewarded ads go on loading. A missing user
  // doesn't stop the load here, but Refusal later keeps the ad from being shown.
  if (user && user->NoAdsPurchased) return PrintLog("NoAds purchased. Ad will not load.");
  if (IsInterstitialAdReady()) {
    interstitialAdStatus_ = AdStatus::LOADED;
    return PrintLog("LoadInterstitial skipped. It is loaded already.");
  }
  if (interstitialAdStatus_ == AdStatus::LOADING) return PrintLog("LoadInterstitial skipped. It is loading currently.");
  LoadAd(AdKind::Interstitial);
}

void ApplovinController::LoadAd(AdKind kind) {
  const bool isRewarded = kind == AdKind::Rewarded;
  const std::string unit = AdUnits::GetCalculatedAdUnitId(kind);
  (isRewarded ? rewardedAdStatus_ : interstitialAdStatus_) = AdStatus::LOADING;
  // The service's own retries are turned off because OnAdLoadFailed spaces them itself. The status
  // is set before this call, so that an answer arriving during it isn't overwritten.
  service_->Load(kind, unit, {{"disable_auto_retries", "true"}});
  PrintLog((isRewarded ? "LoadRewardedAd started " : "LoadInterstitial started ") + unit);
}

static void CountLoad(AnalyticsEntity* analytics, AdKind kind, bool isSuccess) {
  if (!analytics) return;
  if (kind == AdKind::Interstitial) analytics->InterstitialLoadResult(isSuccess);
  if (kind == AdKind::Rewarded) analytics->RewardedLoadResult(isSuccess);
  if (kind == AdKind::Banner) analytics->BannerLoadResult(isSuccess);
}

void ApplovinController::OnAdLoaded(AdKind kind, const AdInfo& ad) {
  CountLoad(analyticsEntity_.get(), kind, /*isSuccess=*/true);
  // A banner has flags of its own and leaves early. Past this point only the two full-screen kinds
  // remain, so "not rewarded" means interstitial.
  if (kind == AdKind::Banner) {
    bannerAdReady = true;
    CurrentBannerAdNetwork = ad.Network;
    LoadBannerWaiting = false;
    return;
  }
  const bool isRewarded = kind == AdKind::Rewarded;
  (isRewarded ? rewardedAdStatus_ : interstitialAdStatus_) = AdStatus::LOADED;
  (isRewarded ? rewardedRetryAttempt_ : interstitialRetryAttempt_) = 0;
}

void ApplovinController::OnAdLoadFailed(AdKind kind, const AdError& error) {
  CountLoad(analyticsEntity_.get(), kind, /*isSuccess=*/false);
  if (kind == AdKind::Banner) {
    PrintLog(
        JoinText("OnBannerAdLoadFailedEvent ", AdUnits::GetCalculatedAdUnitId(kind), " errorInfo: ", error.ToString()));
    // The banner has no retry from here, unlike the other kinds.
    LoadBannerWaiting = false;
    EventBus<FirebaseEvents::BannerShowFailed>::Raise({.ErrorMessage = error.ToString(), .Trigger = ScreenName()});
    return;
  }
  const bool isRewarded = kind == AdKind::Rewarded;
  (isRewarded ? rewardedAdStatus_ : interstitialAdStatus_) = AdStatus::EMPTY;
  const std::int32_t failures = ++(isRewarded ? rewardedRetryAttempt_ : interstitialRetryAttempt_);
  // The wait doubles with each failure in a row: 2 seconds after the first, 8 after the third, 64
  // from the sixth on. A successful load sets the count back to 0.
  LoadLater(float(1 << std::min(failures, 6)), kind);
  // An ad that is on the screen pays whatever becomes of the next.
  if (isRewarded && !isShowUnderWay_ && !afterRewarded_.IsRunning()) AnswerRewardRequest(false);
}

// Ads between levels.

void ApplovinController::OnEvent(SDKEvents::ShowInterstitial e) {
  // The switch is read when the event arrives, before its delay, and applies to events only. A
  // direct call of ShowInterstitial doesn't look at it.
  if (!*SDKController::PreventInterstitial) ShowInterstitial(e.TriggerType, float(e.DelayMs)).Under(LifeToken());
}

Task<bool> ApplovinController::ShowInterstitial(InterstitialTriggerType type, float delayMs) {
  // The delay comes in milliseconds: 500 waits half a second. The rules are checked after it,
  // against the state at that moment.
  if (delayMs > 0) co_await Seconds(delayMs / 1000);
  co_return co_await ShowInterstitialImmediate(type).Under(LifeToken());
}

// Collects the current state afresh at each call. Without the hub there are no models, so every
// trigger but Test is refused.
InterstitialPacing ApplovinController::Pacing() const {
  InterstitialPacing pacing{.Player = GetUserEntity(),
                            .IsTutorial = IsTutorial(),
                            .IsLoaded = IsInterstitialAdReady(),
                            .IsServiceUp = isSdkInitialized_};
  if (const SDKController* hub = SDKController::Instance()) {
    pacing.Models = hub->VeskInterstitialModels;
    pacing.Timers = hub->InterstitialTimers;
    pacing.PaidAds = hub->InterstitialCount;
  }
  return pacing;
}

/// An ad brings the clocks of other moments back to 0, and its own if the configuration says so.
static void ResetSharedCaps(const InterstitialModel& shown) {
  // The hub is there whenever this is called, since the shown model was found among the hub's own
  // models.
  SDKController& hub = *SDKController::Instance();
  for (const InterstitialModel& model : hub.VeskInterstitialModels) {
    // The shown type is treated like the others: its clock is reset only if its own list names it.
    if (std::ranges::count(shown.SharedCapTypes, model.Type)) hub.ResetInterstitialCap(model.Type);
  }
}

Task<bool> ApplovinController::ShowInterstitialImmediate(InterstitialTriggerType type) {
  // Covers a show that is still in its dark second or waiting for player data, not just one
  // already visible.
  if (isShowUnderWay_ || OutsideWindow::Front()) co_return false;
  if (const std::optional<std::string> refusal = Pacing().Refusal(type)) {
    // An empty refusal is still a refusal, only one not worth a line in the log.
    if (!refusal->empty()) PrintLog(*refusal);
    co_return false;
  }
  // Must come before the time scale drops, after which the saves would no longer move on.
  SaveBeforeAd();
  CommonPopupManager* popups = CommonPopupManager::Instance();
  const Ref<BasePopup> darkness = popups ? popups->ShowInterstitialLoadingScreen() : nullptr;
  // Set before the first wait below, so that a second request during the dark second is turned
  // away.
  isShowUnderWay_ = true;
  Time::SetScale(FrozenTimeScale);
  // Gives the darkness a second to fall. It has to be real time, as the game's has just been
  // slowed.
  co_await RealSeconds(1);

  trigger = type;
  // Comes back once the service has been asked to show. It doesn't wait for the ad to appear or
  // close; the listener methods deal with that.
  co_await ShowInterstitialInternal();
  GiveInputBack();
  HideAdDelayLoadingPopup(darkness).Under(LifeToken());
  const InterstitialModel* model = Pacing().ModelOf(type);
  // A test leaves the clocks of the other moments alone, so trying an ad doesn't shift the pacing
  // of real ones.
  if (type == InterstitialTriggerType::Test || !model) co_return false;
  ResetSharedCaps(*model);
  PrintLog(
      JoinText("ShowInterstitial type :", EnumName(type), " success. SDK Initialized: ", TruthText(isSdkInitialized_)));
  co_return true;
}

Task<> ApplovinController::ShowInterstitialInternal() {
  EventBus<SDKEvents::HapticStatusChange>::Raise({.HasFocused = false});
  PauseUnlimitedCountdown(true);
  // May take up to another second, during which the screen stays dark. An empty text doesn't stop
  // the ad.
  const std::string customData = co_await GetAdCustomData(GetInterstitialTrigger(), AdKind::Interstitial);
  AskToShow(AdKind::Interstitial, customData);
}

Task<> ApplovinController::HideAdDelayLoadingPopup(Ref<BasePopup> popup) {
  // The darkness stays for one more real second after the request, covering the change to the ad.
  // The popup is null when there was no popup manager.
  co_await RealSeconds(1);
  if (popup) popup->ClosePopupClick(true);
}

// Ads for a reward.

void ApplovinController::ShowRewarded(std::string rewardedTrigger, EventCallback<bool> result) {
  if (IsTutorial()) return PrintLog("ShowRewarded will not perform. Gameplay status: TUTORIAL");
  // Whoever asked first still waits for the answer.
  if (isShowUnderWay_ || afterRewarded_.IsRunning()) return result(false);

  // Stored before the checks below, because AnswerRewardRequest takes no callback and each refusal
  // there goes through it.
  RewardResultAction = std::move(result);
  if (!service_->IsInitialised()) {
    // The caller is refused at once instead of being held until the service is up. The start only
    // helps a later request.
    InitializeSDK(ShortDelay).Under(LifeToken());
    AnswerRewardRequest(false);
  } else if (!IsRewardedAdReady()) {
    AnswerRewardRequest(false);
    PrintLog(JoinText("ShowRewarded will not perform. Rewarded not ready. SDK Initialized:  ",
                      TruthText(isSdkInitialized_)));
  } else {
    ShowRewardedInternal(std::move(rewardedTrigger)).Under(LifeToken());
  }
}

Task<> ApplovinController::ShowRewardedInternal(std::string rewardedTrigger) {
  EventBus<SDKEvents::HapticStatusChange>::Raise({.HasFocused = false});
  // Set before the wait for the player data, so that no other ad can begin in between.
  isShowUnderWay_ = true;
  ProcessRewardedShownStarting(std::move(rewardedTrigger));
  // The argument was moved from in the line above, so the trigger is read from the field.
  const std::string customData = co_await GetAdCustomData(rewardedTrigger_, AdKind::Rewarded);
  AskToShow(AdKind::Rewarded, customData);
}

void ApplovinController::OnAdReward(const std::string& label, int amount) {
  // The label and amount go no further than the log.
  PrintLog(JoinText("Rewarded user: ", amount, " ", label));
  ProcessRewardEarned();
}

// While either is on the screen.

void ApplovinController::AskToShow(AdKind kind, const std::string& customData) {
  // An interstitial has already saved, but a rewarded ad comes here without having done so.
  SaveBeforeAd();
  // The clock starts before the call, so that an answer given during Show already finds it running
  // and can cancel it.
  GiveUpOnSilence(kind).Under(silence_.Renew());
  Boundary([] { return std::string("the ad service"); },
           [&] { service_->Show(kind, AdUnits::GetCalculatedAdUnitId(kind), customData); });
}

Task<> ApplovinController::GiveUpOnSilence(AdKind kind) {
  // Real time, since the game may be frozen, and the 5 seconds count from the request to the
  // service. OnAdDisplayed, OnAdHidden or a reported failure cancels the wait.
  co_await RealSeconds(LongestSilence);
  // Takes the same way as a failure reported by the service, so the cleanup is the same. It stands
  // last because it cancels the token this task runs under.
  OnAdDisplayFailed(kind, {.AdUnitId = AdUnits::GetCalculatedAdUnitId(kind)}, {"Timeout", "The ad did not appear."});
}

void ApplovinController::EndShow() {
  // This frees the way for the next ad, though ShowRewarded also waits for afterRewarded_ to
  // finish.
  isShowUnderWay_ = false;
  silence_.Cancel();
  PauseUnlimitedCountdown(false);
}

void ApplovinController::OnAdDisplayed(AdKind kind, const AdInfo&) {
  if (kind == AdKind::Banner) return;
  // Only the clock stops here. The show remains under way until the ad is hidden or fails.
  silence_.Cancel();
  TrackEvent("ad_view");
}

void ApplovinController::OnAdClicked(AdKind kind, const AdInfo&) {
  const bool isCounted =
      kind == AdKind::Rewarded || (kind == AdKind::Interstitial && analyticsEntity_ && GetUserEntity());
  if (isCounted) TrackEvent("ad_clicked");
}

void ApplovinController::OnAdDisplayFailed(AdKind kind, const AdInfo& ad, const AdError& error) {
  if (kind == AdKind::Banner) return;
  EndShow();
  EventBus<SDKEvents::HapticStatusChange>::Raise({.HasFocused = true});
  // The short wait lets the rest of this method set the status to EMPTY before the new load looks
  // at it.
  LoadLater(ShortDelay, kind);
  if (kind == AdKind::Interstitial) {
    interstitialAdStatus_ = AdStatus::EMPTY;
    ResetInterstitialTime();
    if (analyticsEntity_) analyticsEntity_->InterstitialShowResult(false);
    EventBus<FirebaseEvents::InterstitialFailToShown>::Raise({.Error = error.ToString(),
                                                              .AdNetwork = ad.Network,
                                                              .AdId = ad.CreativeId,
                                                              .Trigger = GetInterstitialTrigger(),
                                                              .AdUnitID = ad.AdUnitId});
  } else {
    rewardedAdStatus_ = AdStatus::EMPTY;
    if (analyticsEntity_) analyticsEntity_->RewardedShowResult(false);
    EventBus<SDKEvents::RewardedAdFailedToShown>::Raise({});
    EventBus<FirebaseEvents::RewardedFailToShown>::Raise(
        {.Error = error.ToString(), .AdNetwork = ad.Network, .AdId = ad.CreativeId, .AdUnitID = ad.AdUnitId});
    // The answer comes after the cleanup and the events, so whoever asked finds the show already
    // ended.
    AnswerRewardRequest(false);
  }
}

void ApplovinController::OnAdHidden(AdKind kind, const AdInfo& ad) {
  if (kind == AdKind::Banner) return;
  EndShow();
  const ClosedAd closed{.Network = ad.Network, .Revenue = ad.Revenue, .AdUnitID = ad.AdUnitId};
  if (kind == AdKind::Interstitial) {
    DelayedInterstitialHidden(AfterCloseDelay, closed).Under(LifeToken());
    // The next interstitial is loaded after 30 seconds, while a rewarded ad is replaced after 0.2,
    // as the player may ask for one at any time.
    LoadLater(InterstitialLoadDelay, kind);
  } else {
    // The task is kept because the reward is still to be settled once the ad has closed. While it
    // runs, ShowRewarded refuses new requests, and a failed load doesn't answer the old one with
    // false.
    afterRewarded_ = DelayedRewardedHidden(AfterCloseDelay, closed).Under(LifeToken());
    LoadLater(ShortDelay, kind);
  }
}

// What ads bring.

void ApplovinController::OnAdRevenuePaid(AdKind kind, const AdInfo& ad) {
  // These conditions guard what the handlers use unchecked: the two paid ones read the analytics
  // record, and the banner's reads its configuration.
  if (kind == AdKind::Interstitial && analyticsEntity_ && GetUserEntity()) OnInterstitialPaid(ad);
  if (kind == AdKind::Rewarded && analyticsEntity_) OnRewardedPaid(ad);
  if (kind == AdKind::Banner && bannerConfig) OnBannerPaid(ad);
}

/// Attribution adds the new amount to the record when it hears of it.
double ApplovinController::LifetimeRevenueWith(double revenue) const {
  // With 1.00 and 0.50 on record, a new ad of 0.02 gives 1.52. The handlers must not add the
  // amount to the record before they call this, or it would count twice.
  return revenue + analyticsEntity_->InterstitialRevenueUsd + analyticsEntity_->RewardedRevenueUsd;
}

void ApplovinController::OnInterstitialPaid(const AdInfo& ad) {
  SendFirebaseAdImpressionEvent(ad);
  // A negative revenue counts as 0 in the events below, so it can't lower the lifetime sum. The
  // impression event above gets the amount as it came.
  const double revenue = std::max(ad.Revenue, 0.0);
  analyticsEntity_->SessionInterstitialImpression++;
  // A successful show is counted on payment, not on display. Failed ones are counted in
  // OnAdDisplayFailed.
  analyticsEntity_->InterstitialShowResult(true);
  EventBus<SDKEvents::InterstitialShown>::Raise(
      {.AdNetwork = ad.Network, .Revenue = revenue, .LifetimeRevenue = LifetimeRevenueWith(revenue)});
  EventBus<FirebaseEvents::InterstitialShown>::Raise({.AdNetwork = ad.Network,
                                                      .Revenue = revenue,
                                                      .AdId = ad.CreativeId,
                                                      .Trigger = GetInterstitialTrigger(),
                                                      .RevenuePrecision = ad.RevenuePrecision,
                                                      .WaterfallName = ad.WaterfallName,
                                                      .WaterfallTestName = ad.WaterfallTestName,
                                                      .AdUnitID = ad.AdUnitId});
}

void ApplovinController::OnRewardedPaid(const AdInfo& ad) {
  SendFirebaseAdImpressionEvent(ad);
  const double revenue = std::max(ad.Revenue, 0.0);
  analyticsEntity_->SessionRewardedImpression++;
  analyticsEntity_->RewardedShowResult(true);
  EventBus<SDKEvents::RewardedAdShown>::Raise({.AdNetwork = ad.Network,
                                               .Revenue = revenue,
                                               .LifetimeRevenue = LifetimeRevenueWith(revenue),
                                               .AdUnitID = ad.AdUnitId});
  EventBus<FirebaseEvents::RewardedShown>::Raise({.Trigger = rewardedTrigger_,
                                                  .AdNetwork = ad.Network,
                                                  .Revenue = revenue,
                                                  .AdId = ad.CreativeId,
                                                  .RevenuePrecision = ad.RevenuePrecision,
                                                  .WaterfallName = ad.WaterfallName,
                                                  .WaterfallTestName = ad.WaterfallTestName,
                                                  .AdUnitID = ad.AdUnitId});
}

void ApplovinController::OnBannerPaid(const AdInfo& ad) {
  EventBus<FirebaseEvents::BannerShown>::Raise({.AdNetwork = ad.Network,
                                                .Trigger = ScreenName(),
                                                .ECPM = ad.Revenue,
                                                .RefreshRate = bannerConfig->BannerRefreshRateSeconds,
                                                .RevenuePrecision = ad.RevenuePrecision,
                                                .WaterfallName = ad.WaterfallName,
                                                .WaterfallTestName = ad.WaterfallTestName});
}

// The banner.

void ApplovinController::InitializeBannerAds() {
  const UserEntity* user = GetUserEntity();
  // A missing user means no banner, since the purchase can't be checked.
  if (!user || user->NoAdsPurchased) return;
  service_->CreateBanner(AdUnits::GetCalculatedAdUnitId(AdKind::Banner),
                         White.WithAlpha(UtilsGeneral::IsDeviceEditor() ? 1 : 0));
  // Must be set before RefreshBanner, which does nothing without a created banner.
  isBannerCreated_ = true;
  RefreshBanner();
}

void ApplovinController::RefreshBanner() {
  if (isBannerCreated_) LoadBanner().Under(LifeToken());
}

Task<> ApplovinController::LoadBanner() {
  // Stays true through the wait for player data and the load itself, until the service reports
  // success or failure.
  LoadBannerWaiting = true;
  const std::string customData = co_await GetAdCustomData(ScreenName(), AdKind::Banner);
  // Whole seconds, with the rest cut off: 12999 becomes 12.
  bannerRefreshTimeSeconds = std::int64_t(Game::CurrentTime()) / 1000;
  service_->LoadBanner(customData);
  PrintLog("LoadBanner started " + AdUnits::GetCalculatedAdUnitId(AdKind::Banner));
}

void ApplovinController::ShowBanner() {
  if (!IsBannerAvailable()) return;
  service_->ShowBanner();
  bannerIsVisible = true;
}

void ApplovinController::HideBanner() {
  service_->HideBanner();
  bannerIsVisible = false;
}

void ApplovinController::DestroyBanner() {
  // Elsewhere nothing has made room for one.
  if (IsBannerForeseen()) {
    // Measured before the flags below are cleared, and without the availability check, so that the
    // layout can give back the room even if no banner ever loaded.
    const float room = GetBannerOffset(/*includeSafeArea=*/false, /*skipAvailabilityCheck=*/true);
    EventBus<CommonEvents::BannerDestroyed>::Raise({.BannerOffsetVector = {0, room, 0}});
  }
  // With isBannerCreated_ false, RefreshBanner does nothing until InitializeBannerAds creates a
  // banner again.
  bannerAdReady = bannerIsVisible = isBannerCreated_ = false;
  service_->DestroyBanner();
}

}  // namespace quillon
