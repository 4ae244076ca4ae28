#pragma once
#include "framework/core/EventPayload.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// Lets rewards fly to their counters. None ever wait yet.
class RewardAnimationController : public MorvelSubscriber {
 public:
  /// Calls back when all have arrived.
  void AnimateWaitingRewards(const EventCallback<>& callback) { callback(); }
};

}  // namespace quillon
