#pragma once
#include <map>
#include <memory>
#include <string>

#include "events/CommonEvents.h"
#include "events/MetaEvents.h"
#include "events/SDKEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

class Attribution;
struct AnalyticsEntity;

/// Tells the service that measures advertising what a player has turned out to be worth: on which days they came back,
/// which levels they reached, and what their ads have paid. Each milestone is told once in the life of an install.
class AppsflyerController : public MorvelSubscriber,
                            public IEventReceiver<SDKEvents::RewardedAdShown>,
                            public IEventReceiver<SDKEvents::InterstitialShown>,
                            public IEventReceiver<CommonEvents::LevelAdvanced>,
                            public IEventReceiver<CommonEvents::UpdateTickSecond>,
                            public IEventReceiver<MetaEvents::FirstAdSeen> {
 public:
  using Values = std::map<std::string, std::string>;

  /// The service starts on phones only.
  void Initialize(std::shared_ptr<AnalyticsEntity> analytics);
  void ArrangeSDKStatus(bool stop);  ///< nothing in this game calls it

  // What led to the install, and to this start, as far as the service has told.
  Values ConversionData;
  Values AttributionData;

  void OnCreated() override;

 private:
  struct AdKindReport;

  void OnEvent(SDKEvents::RewardedAdShown e) override;
  void OnEvent(SDKEvents::InterstitialShown e) override;
  void OnEvent(CommonEvents::LevelAdvanced e) override;
  void OnEvent(CommonEvents::UpdateTickSecond) override;
  void OnEvent(MetaEvents::FirstAdSeen e) override;

  void SendRetentionEvents();
  void ReportPaidAd(const AdKindReport& kind, const std::string& network, double revenue, double lifetimeRevenue);
  void SendRevenueTargets(double lifetimeRevenue);
  /// With whether this is the player's first session and first day.
  void SendMilestone(const std::string& name);

  std::shared_ptr<Attribution> service_;
  std::shared_ptr<AnalyticsEntity> analyticsEntity_;
};

}  // namespace quillon
