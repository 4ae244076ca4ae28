#pragma once
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// A booster's button. It can't be pressed yet.
class GameplayBooster : public MorvelSubscriber {
 public:
  /// Another level begins: what it offers for an ad is reported once more.
  static void ResetRewardedOpportunityTracking() {}
};

}  // namespace quillon
