#include "framework/tweens/TweenAnimator.h"

#include "engine/scene/Object.h"

namespace quillon {

Tween TweenAnimator::CreateTween(bool regenerateIfExists, bool andPlay) {
  if (tween_.IsActive()) {
    if (!regenerateIfExists) return tween_;
    tween_.Kill();
  }
  tween_ = Tweens::Move(Owner(), EndValue, Duration).Delay(Delay).Ease(Ease);
  if (IsSpeedBased) tween_.SpeedBased();
  if (!andPlay) tween_.Pause();
  return tween_;
}

}  // namespace quillon
