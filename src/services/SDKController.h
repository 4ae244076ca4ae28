#pragma once
#include "framework/core/MorvelSingletonSubscriber.h"

namespace quillon {

/// The hub of all services outside the game. It has none yet.
class SDKController : public MorvelSingletonSubscriber<SDKController> {
 public:
  /// Whether the length of the last session was reported, so that this session's may take its place.
  static inline ClassState<bool> CanSaveTime;
};

}  // namespace quillon
