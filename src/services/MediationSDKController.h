#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/core/ClassState.h"
#include "engine/core/Math.h"
#include "engine/core/Task.h"
#include "events/SDKEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

struct AnalyticsEntity;
struct SDKData;
struct UserEntity;
struct VeskBannerConfig;

enum class AdStatus : std::int32_t { NOT_REQUESTED, EMPTY, LOADING, LOADED };

/// The game's side of all ads, whichever network they come from: when an ad pays its reward, what happens after one has
/// closed, and where and how long the banner stands. A class for a network brings the ads; this one alone has none.
///
/// Ads that fill the screen are asked for through `SDKEvents::ShowInterstitial` and `SDKEvents::ShowRewarded`.
class MediationSDKController : public MorvelSubscriber {
 public:
  static MediationSDKController* Instance() { return instance_->Get(); }
  /// False for a game without ads (the setting `ads`): offer no reward for one then.
  static bool AreAdsOn();
  /// None before the player's records are there.
  static UserEntity* GetUserEntity();

  virtual void Initialize(std::shared_ptr<AnalyticsEntity> analytics, std::shared_ptr<const SDKData> config);

  // Ads that fill the screen.
  virtual bool IsRewardedAdReady() const { return false; }
  virtual bool IsInterstitialAdReady() const { return false; }  ///< nothing in this game calls it
  /// The moment of the latest one as analytics knows it: "LevelPassGameplay".
  std::string GetInterstitialTrigger() const;

  // The banner.
  bool bannerAdReady = false;
  bool bannerIsVisible = false;
  // Nothing in this game calls these two.
  bool IsBannerAdReady() const { return bannerAdReady; }
  bool IsBannerVisible() const { return bannerIsVisible; }

  /// Whether the player is to see one here at all.
  static bool IsBannerAvailable();
  /// The same for a player who hasn't paid to see none.
  static bool IsBannerForeseen();
  /// The height of the world to keep free for it.
  static float GetBannerOffset(bool includeSafeArea, bool skipAvailabilityCheck = false);
  /// In pixels of the screen.
  virtual Rect GetBannerRect() const { return {}; }
  /// If it is available.
  virtual void ShowBanner() {}
  virtual void HideBanner() {}
  /// For good; the board takes its room back.
  virtual void DestroyBanner() {}
  virtual void RefreshBanner() {}

  /// Counts something for the ad service.
  virtual void TrackEvent(const std::string& /*name*/, const std::string& /*value*/ = {}) {}

  // What advertisers know the device by.
  static void CheckADIDForAndroid();
  /// The game asks for no permission to track.
  static Task<bool> CheckIDFAForIOS() { co_return false; }

  void OnCreated() override;
  void OnStep() override;

 protected:
  /// What is reported of an ad that has closed.
  struct ClosedAd {
    std::string Network;
    double Revenue = 0;
    std::string AdUnitID;
  };

  virtual std::string GetLabel() const { return "MediationSDKController"; }
  void PrintLog(const std::string& message) const;
  /// The setting `ads_banner`.
  static bool IsBannerOn();

  /// Time runs again, and the player may touch.
  static void ResetInterstitialTime();
  static void PauseUnlimitedCountdown(bool isPaused);
  Task<> DelayedInterstitialHidden(float delay, ClosedAd ad);

  void ProcessRewardedShownStarting(std::string rewardedTrigger);
  void ProcessRewardEarned();
  Task<> DelayedRewardedHidden(float delay, ClosedAd ad);
  /// Whoever asked for a reward hears of it once.
  void AnswerRewardRequest(bool isEarned);

  bool isSdkInitialized_ = false;
  std::shared_ptr<AnalyticsEntity> analyticsEntity_;
  std::shared_ptr<const SDKData> sdkConfig_;

  AdStatus interstitialAdStatus_ = AdStatus::NOT_REQUESTED;
  std::int32_t interstitialRetryAttempt_ = 0;
  InterstitialTriggerType trigger{};

  AdStatus rewardedAdStatus_ = AdStatus::NOT_REQUESTED;
  std::int32_t rewardedRetryAttempt_ = 0;
  std::string rewardedTrigger_;
  EventCallback<bool> RewardResultAction;

  std::shared_ptr<const VeskBannerConfig> bannerConfig;
  bool isBannerCreated_ = false;
  bool LoadBannerWaiting = false;
  std::int64_t bannerRefreshTimeSeconds = 0;  ///< when the last one was asked for, on the game's clock
  std::string CurrentBannerAdNetwork;

 private:
  bool IsBannerDue() const;

  static inline ClassState<Ref<MediationSDKController>> instance_;
  double rewardedShownAt_ = 0;  ///< by the uptime, which nobody can set
  bool rewardedAdEarned_ = false;
  bool bannerConfigSet_ = false;
  std::optional<Vec2> loggedOffsets_;
};

}  // namespace quillon
