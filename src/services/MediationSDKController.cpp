/*
 * Keeps the state of interstitial, rewarded and banner ads and turns their closing or earning into
 * events, player records and callbacks. A rewarded ad goes through ProcessRewardedShownStarting,
 * perhaps ProcessRewardEarned, and then DelayedRewardedHidden, all sharing the earned flag and the
 * pending answer. The banner is driven by OnStep, which fetches its rules once and then refreshes
 * it whenever it is due. Layout code can ask GetBannerOffset how much room the banner takes.
 */
#include "services/MediationSDKController.h"

#include <algorithm>

#include "app/CombinedSceneController.h"
#include "config/RemoteValues.h"
#include "config/VeskClient.h"
#include "config/models/shop/VeskRewardedConfig.h"
#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "engine/Run.h"
#include "engine/core/Time.h"
#include "events/FirebaseEvents.h"
#include "framework/core/InputBlock.h"
#include "framework/core/LogManager.h"
#include "framework/popups/PopupManager.h"
#include "framework/utils/UtilsGeneral.h"
#include "framework/utils/UtilsScreen.h"
#include "services/SDKController.h"
#include "services/ads/AdvertisingIdFetcher.h"

namespace quillon {

bool MediationSDKController::AreAdsOn() { return Run::Current().Settings().IsOn("ads", true); }
bool MediationSDKController::IsBannerOn() { return AreAdsOn() && Run::Current().Settings().IsOn("ads_banner"); }

UserEntity* MediationSDKController::GetUserEntity() { return PlayedGame().UserEntity.get(); }

void MediationSDKController::OnCreated() {
  MorvelSubscriber::OnCreated();
  *instance_ = this;
}

void MediationSDKController::Initialize(std::shared_ptr<AnalyticsEntity> analytics,
                                        std::shared_ptr<const SDKData> config) {
  interstitialAdStatus_ = rewardedAdStatus_ = AdStatus::NOT_REQUESTED;
  sdkConfig_ = std::move(config);
  analyticsEntity_ = std::move(analytics);
  ResetInterstitialTime();
}

void MediationSDKController::CheckADIDForAndroid() {
  if (!UtilsGeneral::IsDeviceAndroid()) return;
  Boundary([] { return std::string("the advertising id"); },
           [] { AdvertisingIdFetcher::RequestAdvertisingId(VeskClient::SetIDFA); });
}

void MediationSDKController::PrintLog(const std::string& message) const { LogManager::Log(GetLabel(), " ", message); }

// Ads between levels.

std::string MediationSDKController::GetInterstitialTrigger() const {
  using enum InterstitialTriggerType;
  // The screen's name is added for level triggers alone, so that the same trigger on two screens
  // is reported under two names.
  const bool isAboutLevel =
      trigger == LevelStart || trigger == LevelPass || trigger == LevelFail || trigger == LevelRetry;
  return JoinText(EnumName(trigger), isAboutLevel ? EnumName(*CombinedSceneController::CurrentScreen) : "");
}

// Undoes what an ad may have left behind: time runs at normal speed and input is given back. It
// also runs at the start, so both begin from a known state.
void MediationSDKController::ResetInterstitialTime() {
  Time::SetScale(1);
  GiveInputBack();
}

void MediationSDKController::PauseUnlimitedCountdown(bool isPaused) {
  if (Game* game = Game::Instance()) game->UnlimitedCountdownPaused = isPaused;
}

Task<> MediationSDKController::DelayedInterstitialHidden(float delay, ClosedAd ad) {
  // Waits in real time, because the game's time scale is set back to 1 only further down. The ad's
  // details are taken by value, so they outlast the wait.
  co_await RealSeconds(delay);
  interstitialAdStatus_ = AdStatus::EMPTY;
  EventBus<SDKEvents::HapticStatusChange>::Raise({.HasFocused = true});
  ResetInterstitialTime();
  if (UserEntity* user = GetUserEntity()) {
    user->DailyInterstitialCount++;
    SaveManager::SaveUserEntity();
    // With a player's record present, the reports below are held until the features on the meta
    // screen are ready. The count is saved before that wait.
    co_await Until([game = Ref(Game::Instance())] { return game->FeaturesInitializedOnMeta; });
  }
  EventBus<FirebaseEvents::InterstitialDismiss>::Raise(
      {.Trigger = GetInterstitialTrigger(), .AdNetwork = ad.Network, .Revenue = ad.Revenue, .AdUnitID = ad.AdUnitID});
  EventBus<SDKEvents::InterstitialHidden>::Raise({});
}

// Ads for a reward.

void MediationSDKController::ProcessRewardedShownStarting(std::string rewardedTrigger) {
  rewardedTrigger_ = std::move(rewardedTrigger);
  // This has to run before the ad's other steps: it clears the flag of the ad before and starts
  // the time that DelayedRewardedHidden measures.
  rewardedAdEarned_ = false;
  PauseUnlimitedCountdown(true);
  // Device uptime doesn't follow the wall clock, so changing the clock doesn't lengthen the time
  // watched.
  rewardedShownAt_ = Time::Device().UptimeSeconds();
}

void MediationSDKController::AnswerRewardRequest(bool isEarned) {
  Boundary([] { return std::string("the answer to a request for a reward"); },
           [&] { std::exchange(RewardResultAction, nullptr)(isEarned); });
}

void MediationSDKController::ProcessRewardEarned() {
  // A second report for the same ad stops here, before the events and caps are touched again.
  if (std::exchange(rewardedAdEarned_, true)) return;
  ResetInterstitialTime();
  EventBus<SDKEvents::RewardedAdEarned>::Raise({});
  const auto config = VeskRewardedConfig::GetRewardedConfig();
  // Without the hub or the config only the caps stay as they are; the reward is still answered
  // below.
  if (SDKController* hub = SDKController::Instance(); hub && config) {
    for (InterstitialTriggerType type : config->ConnectedInterstitials) hub->ResetInterstitialCap(type);
  }
  AnswerRewardRequest(true);
}

Task<> MediationSDKController::DelayedRewardedHidden(float delay, ClosedAd ad) {
  co_await Seconds(delay);
  EventBus<SDKEvents::HapticStatusChange>::Raise({.HasFocused = true});
  rewardedAdStatus_ = AdStatus::EMPTY;

  // A player who has stayed this long is paid, even if the network forgets to say so.
  const double watched = Time::Device().UptimeSeconds() - rewardedShownAt_;
  // With a RewardedAdTime of 25, staying 26 seconds earns the reward and exactly 25 doesn't.
  // Without a config this path is closed and only the network's word counts.
  if (sdkConfig_ && !rewardedAdEarned_ && watched > sdkConfig_->RewardedAdTime) {
    // Set before the answer goes out, so that an earned report arriving meanwhile is ignored and
    // the dismiss report below counts the reward as gained.
    rewardedAdEarned_ = true;
    AnswerRewardRequest(true);
    EventBus<SDKEvents::RewardedAdEarned>::Raise({});
  }
  EventBus<FirebaseEvents::RewardedDismiss>::Raise({.Trigger = rewardedTrigger_,
                                                    .AdNetwork = ad.Network,
                                                    .Revenue = ad.Revenue,
                                                    .IsRewardGained = rewardedAdEarned_,
                                                    .AdUnitID = ad.AdUnitID});
  EventBus<SDKEvents::RewardedAdDismissed>::Raise(
      {.Trigger = rewardedTrigger_, .AdNetwork = ad.Network, .Revenue = ad.Revenue, .AdUnitID = ad.AdUnitID});
  AnswerRewardRequest(false);  // unless it was paid
  // Cleared last, since the dismiss report above still reads it.
  rewardedAdEarned_ = false;
}

// The banner.

bool MediationSDKController::IsBannerAvailable() {
  const UserEntity* user = GetUserEntity();
  // The order matters: IsBannerForeseen is false without a player's record, so the pointer is read
  // only when there is one.
  return IsBannerForeseen() && !user->NoAdsPurchased;
}

// Tells whether the player's level and the current screen call for a banner, leaving aside whether
// ads were bought off. Until the config has arrived the answer is no.
bool MediationSDKController::IsBannerForeseen() {
  const VeskBannerConfig* config = Instance() ? Instance()->bannerConfig.get() : nullptr;
  if (!config || !CombinedSceneController::Instance() || !PopupManager::Instance()) return false;
  const UserEntity* user = GetUserEntity();
  return user && user->Level >= config->MinimumLevel &&
         std::ranges::count(config->BannerActiveScreens, *CombinedSceneController::CurrentScreen) > 0;
}

/// In pixels, for a banner that can't tell its height yet.
static float FallbackBannerHeight() {
  const float shape = UtilsScreen::ScreenAspectRatio();
  // A screen of 1125 by 2436 has a shape of about 0.4618 and gets 50 outside Android. One of 1242
  // by 2688 has nearly the same shape but is too wide, and gets 100.
  const bool isSmallAndTall = shape > 0.461f && shape < 0.463f && View::ScreenSize().x <= 1199;
  return isSmallAndTall && !UtilsGeneral::IsDeviceAndroid() ? 50 : 100;
}

/// As the board's camera sees it, though the view may still be on its way there.
static float WorldHeightOf(float pixels) {
  const CombinedSceneController* scenes = CombinedSceneController::Instance();
  if (!scenes || !scenes->GameplayCamera || scenes->IsMeta()) return UtilsScreen::ScreenToWorldSpaceHeight(pixels);
  // 100 pixels at 50 pixels per unit make 2 world units.
  return pixels / UtilsScreen::PerUnitPixel(*scenes->GameplayCamera);
}

float MediationSDKController::GetBannerOffset(bool includeSafeArea, bool skipAvailabilityCheck) {
  MediationSDKController* ads = Instance();
  // Without a controller the answer is 0, even when the safe area was asked for.
  if (!ads) return 0;
  float offset = 0;
  if (skipAvailabilityCheck || IsBannerAvailable()) {
    offset = WorldHeightOf(ads->GetBannerRect().height);
    // Half a unit or less is taken as a height not known yet: 0.3 gives way to the fallback, 0.8
    // stays.
    if (offset <= 0.5f) offset = WorldHeightOf(FallbackBannerHeight());
  }
  const float safeArea = WorldHeightOf(View::SafeArea().y);
  // Layout may ask often, so the offsets are logged only when one of them differs from the last
  // call.
  if (const Vec2 both{offset, safeArea}; std::exchange(ads->loggedOffsets_, both) != both) {
    LogManager::LogAll("Banner offset: ", offset, " Safe area offset: ", safeArea);
  }
  return includeSafeArea ? offset + safeArea : offset;
}

void MediationSDKController::OnStep() {
  if (!bannerConfigSet_ && *VeskClient::GetFeaturesResponded) {
    // Set even when the banner is switched off, so the rules are looked up once and a later change
    // of the switch isn't noticed here.
    bannerConfigSet_ = true;
    // Without its rules there is no banner, and no room is kept for one.
    if (IsBannerOn()) bannerConfig = Remote<VeskBannerConfig>();
  }
  if (IsBannerDue()) RefreshBanner();
}

/// In seconds. No remote value may ask the ad network in every frame.
constexpr std::int64_t ShortestBannerRate = 10;

bool MediationSDKController::IsBannerDue() const {
  if (!isBannerCreated_ || LoadBannerWaiting || !bannerConfig) return false;
  const UserEntity* user = GetUserEntity();
  // With LegalRefresh on, a hidden banner isn't refreshed.
  if (!user || user->NoAdsPurchased || (bannerConfig->LegalRefresh && !bannerIsVisible)) return false;

  const auto& networks = bannerConfig->NetworkConfigList;
  const auto own = std::ranges::find(networks, CurrentBannerAdNetwork, &BannerNetworkConfig::AdNetworkName);
  // The network now showing may have its own rate; one that isn't listed uses the general rate.
  const std::int64_t rate = own == networks.end() ? bannerConfig->BannerRefreshRateSeconds : own->NetworkRefreshRate;
  // The game's time is in milliseconds and the last refresh in seconds. With a refresh at 1000 and
  // the time at 1012345, the age is 12: a rate of 5 is raised to 10 and the banner is due, while a
  // rate of 30 waits until 1030.
  const std::int64_t age = std::int64_t(Game::CurrentTime()) / 1000 - bannerRefreshTimeSeconds;
  return age < 0 || age >= std::max(rate, ShortestBannerRate);  // a clock may have been set back
}

}  // namespace quillon
