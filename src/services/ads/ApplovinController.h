#pragma once
#include <memory>
#include <optional>

#include "outside/Ads.h"
#include "services/MediationSDKController.h"

namespace quillon {

class BasePopup;
struct InterstitialPacing;

/// Brings the ads of the mediation network: starts its service, keeps one ad of each kind loaded, stops the game while
/// one fills the screen, and turns the service's notices into the game's events.
///
/// One ad is under way at a time, and each ends: hidden, failed, or given up when the service doesn't answer. Then time
/// runs, input is free, and whoever asked for a reward has heard once whether it was earned.
class ApplovinController final : public MediationSDKController,
                                 public IEventReceiver<SDKEvents::ShowInterstitial>,
                                 public IEventReceiver<SDKEvents::ShowRewarded>,
                                 private AdsListener {
 public:
  // Seconds from the start of the service to the first loads.
  static constexpr float BannerLoadDelay = 5, RewardedLoadDelay = 10, InterstitialLoadDelay = 30;
  /// Real seconds within which an ad must appear.
  static constexpr float LongestSilence = 5;

  void Initialize(std::shared_ptr<AnalyticsEntity> analytics, std::shared_ptr<const SDKData> config) override;

  bool IsRewardedAdReady() const override { return IsAdReady(AdKind::Rewarded); }
  bool IsInterstitialAdReady() const override { return IsAdReady(AdKind::Interstitial); }
  /// True when the rules allowed one. A test of the developers is shown, and answers false.
  Task<bool> ShowInterstitial(InterstitialTriggerType type, float delayMs = 0);
  void ShowRewarded(std::string rewardedTrigger, EventCallback<bool> result);

  Rect GetBannerRect() const override { return service_->BannerRectangle(); }
  void ShowBanner() override;
  void HideBanner() override;
  void DestroyBanner() override;
  void RefreshBanner() override;

  void TrackEvent(const std::string& name, const std::string& value = {}) override;

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  std::string GetLabel() const override { return "ApplovinController"; }
  void OnEvent(SDKEvents::ShowInterstitial e) override;
  void OnEvent(SDKEvents::ShowRewarded e) override { ShowRewarded(e.Trigger, e.RewardResultAction); }

  // The start.
  Task<> InitializeSDK(float delay, std::function<void()> started = nullptr);
  static Task<> InitStarted();
  void OnAdsInitialised() override;
  static Task<> ProcessFirebaseInit();

  // Loading.
  bool IsAdReady(AdKind kind) const;
  void LoadLater(float seconds, AdKind kind) { DelayedAdLoad(seconds, kind).Under(LifeToken()); }
  Task<> DelayedAdLoad(float seconds, AdKind kind);
  void LoadRewardedAd();
  void LoadInterstitial();
  void LoadAd(AdKind kind);
  void InitializeBannerAds();
  Task<> LoadBanner();
  void OnAdLoaded(AdKind kind, const AdInfo& ad) override;
  void OnAdLoadFailed(AdKind kind, const AdError& error) override;

  // Showing.
  InterstitialPacing Pacing() const;
  Task<bool> ShowInterstitialImmediate(InterstitialTriggerType type);
  Task<> ShowInterstitialInternal();
  static Task<> HideAdDelayLoadingPopup(Ref<BasePopup> popup);
  Task<> ShowRewardedInternal(std::string rewardedTrigger);
  void AskToShow(AdKind kind, const std::string& customData);
  Task<> GiveUpOnSilence(AdKind kind);
  void EndShow();
  void OnAdDisplayed(AdKind kind, const AdInfo& ad) override;
  void OnAdDisplayFailed(AdKind kind, const AdInfo& ad, const AdError& error) override;
  void OnAdClicked(AdKind kind, const AdInfo& ad) override;  ///< the local ads can't be clicked
  void OnAdReward(const std::string& label, int amount) override;
  void OnAdHidden(AdKind kind, const AdInfo& ad) override;

  // What ads bring.
  void OnAdRevenuePaid(AdKind kind, const AdInfo& ad) override;
  double LifetimeRevenueWith(double revenue) const;
  void OnInterstitialPaid(const AdInfo& ad);
  void OnRewardedPaid(const AdInfo& ad);
  void OnBannerPaid(const AdInfo& ad);

  std::shared_ptr<Ads> service_;
  bool isShowUnderWay_ = false;
  TokenSource silence_;  ///< cancelled when the service has answered a request to show
  Task<> afterRewarded_;
};

}  // namespace quillon
