#pragma once
#include <cstdint>

#include "events/EventPayload.h"
#include "events/kinds/BoosterTypes.h"
#include "events/kinds/CurrencyType.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// Lets rewards fly to their counters. None ever wait yet.
class RewardAnimationController : public MorvelSubscriber {
 public:
  /// Stars of a win that have yet to fly to their counter at home.
  std::int32_t StarCountToAnimate = 0;

  // Rewards that are granted, and have yet to be seen.
  virtual void AddCollectableToWaitingAnimationList(CurrencyType /*type*/, std::int32_t /*quantity*/,
                                                    bool /*levelWin*/ = false, bool /*setDisplay*/ = false) {}
  virtual void AddBoosterToWaitingAnimationList(GameplayBoosterType /*type*/, std::int32_t /*quantity*/,
                                                bool /*levelWin*/ = false) {}
  virtual void AddBoosterToWaitingAnimationList(PreBoosterType /*type*/, std::int32_t /*quantity*/,
                                                bool /*levelWin*/ = false) {}
  /// One that works for so many seconds.
  virtual void AddBoosterToWaitingAnimationList(TimedBoosterType /*type*/, std::int64_t /*seconds*/,
                                                bool /*levelWin*/ = false) {}

  /// Calls back when all have arrived.
  void AnimateWaitingRewards(const EventCallback<>& callback) { callback(); }
};

}  // namespace quillon
