#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "config/models/shop/VeskAdsConfigs.h"
#include "data/assets/SDKData.h"
#include "engine/core/ClassState.h"
#include "engine/core/Task.h"
#include "engine/scene/Assets.h"
#include "engine/scene/References.h"
#include "events/CommonEvents.h"
#include "events/SDKEvents.h"
#include "services/MediationSDKController.h"

namespace quillon {

class AppsflyerController;
class FacebookController;
class FirebaseController;
class PerformanceController;
struct AnalyticsEntity;
struct RemoteMainConfig;

/// The hub of all services outside the game: ads, attribution, analytics, the social network and the watch over the
/// frame rate. It brings them in and starts them in their order, and keeps the clocks by which ads are paced. There is
/// one, which comes with the shell and lasts for the run.
class SDKController : public MorvelSubscriber,
                      public IEventReceiver<CommonEvents::EntitiesLoaded>,
                      public IEventReceiver<SDKEvents::FcmTokenFetched>,
                      public IEventReceiver<SDKEvents::FpsCalculated>,
                      public IEventReceiver<SDKEvents::RewardedAdShown>,
                      public IEventReceiver<SDKEvents::InterstitialShown>,
                      public IEventReceiver<SDKEvents::InterstitialHidden> {
 public:
  static SDKController* Instance() { return instance_->Get(); }

  Asset<SDKData> SDKConfig;
  using Members = Fields<Field<&SDKController::SDKConfig>>;

  // The services.
  std::shared_ptr<quillon::AnalyticsEntity> AnalyticsEntity;
  Ref<quillon::AppsflyerController> AppsflyerController;
  Ref<quillon::MediationSDKController> MediationSDKController;
  Ref<quillon::PerformanceController> PerformanceController;
  Ref<quillon::FirebaseController> FirebaseController;
  Ref<quillon::FacebookController> FacebookController;

  void InjectSDKControllers();
  void Initialize();
  /// Takes the record that the remote configuration has loaded.
  void SetAnalyticsEntity();

  // Ads between levels.
  /// None for now.
  static inline ClassState<bool> PreventInterstitial;
  std::int32_t InterstitialCount = 0;  ///< those that have paid since the start
  std::vector<InterstitialModel> VeskInterstitialModels;
  /// Seconds of play since each kind of moment last brought an ad, and the kinds whose clocks run.
  std::map<InterstitialTriggerType, float> InterstitialTimers;
  std::vector<InterstitialTriggerType> InterstitialTriggerTypes;
  void ResetInterstitialCap(InterstitialTriggerType type) { InterstitialTimers[type] = 0; }
  void ResetAllInterstitialCap();  ///< for the debug panel

  // Sessions.
  /// Whether the length of the last session was reported, so that this session's may take its place.
  static inline ClassState<bool> CanSaveTime;
  /// In seconds.
  static std::int64_t GetLastSessionTime(bool isFirstSession);

  // The player and the device.
  /// What the player answered in the first session when asked whether ads may know them; empty once it is reported.
  std::string IdfaStatusFirstSessionIos;
  static std::string GetDeviceUniqueIdentifier();
  /// Nothing in this game calls it: `VeskClient::IsTester` decides.
  static bool ArrangeTesterMode(const std::string& testerId, const RemoteMainConfig* config);
  bool HasGDPRConsent() const;  ///< nothing in this game asks

  // Frames a second: what the display can do, as the window tells, and what the window is to keep to.
  static inline ClassState<std::int32_t> DisplayRefreshRate{60};
  static inline ClassState<std::int32_t> TargetFrameRate{60};
  static void SetTargetFrameRate();

  void OnCreated() override;
  void OnStep() override;

 private:
  void OnEvent(CommonEvents::EntitiesLoaded) override;
  void OnEvent(SDKEvents::FcmTokenFetched e) override;
  void OnEvent(SDKEvents::FpsCalculated e) override;
  void OnEvent(SDKEvents::RewardedAdShown e) override;
  void OnEvent(SDKEvents::InterstitialShown e) override;
  void OnEvent(SDKEvents::InterstitialHidden) override;

  Task<> Init();
  void InitInterstitials();
  Task<> InitEventCollector();
  Task<> SetDataCollectorStatus();
  void NoteFirstAd(bool isRewarded, double revenue) const;

  static inline ClassState<Ref<SDKController>> instance_;
  bool initialized_ = false;
  bool veskInitialized_ = false;
};

}  // namespace quillon
