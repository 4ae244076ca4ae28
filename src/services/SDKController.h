#pragma once
#include <map>
#include <memory>

#include "framework/core/MorvelSingletonSubscriber.h"
#include "services/SDKEvents.h"

namespace quillon {

struct AnalyticsEntity;

/// The hub of all services outside the game. It has none yet.
class SDKController : public MorvelSingletonSubscriber<SDKController> {
 public:
  /// Whether the length of the last session was reported, so that this session's may take its place.
  static inline ClassState<bool> CanSaveTime;

  std::shared_ptr<quillon::AnalyticsEntity> AnalyticsEntity;
  /// Seconds since each kind of moment last brought an ad.
  std::map<InterstitialTriggerType, float> InterstitialTimers;

  void InjectSDKControllers();
  void Initialize() {}
};

}  // namespace quillon
