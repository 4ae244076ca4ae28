#pragma once
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// The bar above the board. It has nothing on it yet.
class GameplayTopView : public MorvelSubscriber {
 public:
  void AnimateButton(float /*duration*/, float /*betweenDelay*/, bool /*isQuit*/) {}
  void AnimateLevelText(float /*duration*/, float /*alpha*/, bool /*isQuit*/) {}
};

}  // namespace quillon
