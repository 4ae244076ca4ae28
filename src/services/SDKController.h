#pragma once
#include <memory>

#include "framework/core/MorvelSingletonSubscriber.h"

namespace quillon {

struct AnalyticsEntity;

/// The hub of all services outside the game. It has none yet.
class SDKController : public MorvelSingletonSubscriber<SDKController> {
 public:
  /// Whether the length of the last session was reported, so that this session's may take its place.
  static inline ClassState<bool> CanSaveTime;

  std::shared_ptr<quillon::AnalyticsEntity> AnalyticsEntity;
};

}  // namespace quillon
