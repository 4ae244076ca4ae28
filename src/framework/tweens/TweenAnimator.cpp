/*
 * Copies every setting into the animation before playing it, since it builds its tween from its
 * own fields.
 */
#include "framework/tweens/TweenAnimator.h"

namespace quillon {

Tween TweenAnimator::Play(TweenAnimation& animation) const {
  animation.Id = Id;
  animation.AnimationType = AnimationType;
  animation.Delay = Delay;
  animation.Duration = Duration;
  animation.IsSpeedBased = SpeedBased;
  animation.Ease = Ease;
  animation.Loops = Loops;
  animation.EndValue = EndValue;
  // Without a target here, the animation loses its former one and moves its own object.
  animation.Target = Target;
  return animation.Play();
}

}  // namespace quillon
