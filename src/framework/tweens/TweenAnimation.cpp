/*
 * Builds a tween from the component's settings and keeps the latest one in `tween_`, so that a new
 * start can find and end the one before.
 */
#include "framework/tweens/TweenAnimation.h"

#include "engine/scene/Object.h"

namespace quillon {

Tween TweenAnimation::CreateTween(bool regenerateIfExists, bool andPlay) {
  if (tween_.IsActive()) {
    // Returned as it is, paused or playing; `andPlay` has no say here.
    if (!regenerateIfExists) return tween_;
    // Must come before the new tween, whose handle overwrites the only one kept here.
    tween_.Kill();
  }
  tween_ = Build().Delay(Delay).Ease(Ease).Loops(Loops);
  if (IsSpeedBased) tween_.SpeedBased();
  if (!andPlay) tween_.Pause();
  return tween_;
}

Tween TweenAnimation::Build() const {
  const Ref<Object> target = Target ? Target : Ref<Object>(Owner());
  switch (AnimationType) {
    case TweenAnimationType::Move:
      return Tweens::Move(target, EndValue, Duration);
    case TweenAnimationType::LocalMove:
      return Tweens::LocalMove(target, EndValue, Duration);
    case TweenAnimationType::Rotate:
      return Tweens::Rotate(target, EndValue, Duration);
    case TweenAnimationType::Scale:
      return Tweens::Scale(target, EndValue, Duration);
    case TweenAnimationType::PunchScale:
      return Tweens::PunchScale(target, EndValue, Duration);
  }
  // Reached only by a value outside the enumerators.
  return {};
}

}  // namespace quillon
