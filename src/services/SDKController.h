#pragma once
#include <map>
#include <memory>

#include "data/assets/SDKData.h"
#include "engine/scene/Assets.h"
#include "engine/scene/References.h"
#include "events/SDKEvents.h"
#include "services/MediationSDKController.h"

namespace quillon {

struct AnalyticsEntity;

/// The hub of all services outside the game. It has none yet.
class SDKController : public MorvelSingletonSubscriber<SDKController> {
 public:
  /// Whether the length of the last session was reported, so that this session's may take its place.
  static inline ClassState<bool> CanSaveTime;

  /// No ads between levels for now.
  static inline ClassState<bool> PreventInterstitial;

  std::shared_ptr<quillon::AnalyticsEntity> AnalyticsEntity;
  Ref<quillon::MediationSDKController> MediationSDKController;
  Asset<SDKData> SDKConfig;
  std::int32_t InterstitialCount = 0;  ///< ads shown since the start
  /// Seconds since each kind of moment last brought an ad.
  std::map<InterstitialTriggerType, float> InterstitialTimers;

  static std::string GetDeviceUniqueIdentifier();

  void InjectSDKControllers();
  void Initialize() {}
};

}  // namespace quillon
