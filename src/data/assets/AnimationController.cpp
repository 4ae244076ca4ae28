/*
 * Passes loops on to the sequence controller set by `SetSequenceController`, and sets up single
 * animators without its help.
 */
#include "data/assets/AnimationController.h"

#include "framework/tweens/TweenAnimation.h"

namespace quillon {

Sequence AnimationController::PlaySequence(const AnimationLoop& loop, std::function<void()> callback, Ref<Object> moved,
                                           Ref<HasColor> faded, Ref<Image> image, Vec3 target) {
  // Without a controller the callback runs before this returns, so a caller that waits for the end
  // isn't left hanging.
  if (!current_) {
    if (callback) callback();
    return {};
  }
  Sequence sequence = current_->StartLoop(loop, moved, faded, image, target);
  if (callback) sequence.OnCompleted(std::move(callback));
  return sequence;
}

void AnimationController::KillAllSequences() {
  if (current_) current_->KillActiveLoops();
}

Tween AnimationController::InitializeAnimator(TweenAnimation* animator, const Way& way,
                                              std::function<void()> callback) {
  if (!animator) return {};
  // These three are written even if no tween is made; delay and duration then keep their old
  // values.
  animator->EndValue = way.EndPoint;
  animator->IsSpeedBased = way.SpeedBased;
  animator->Ease = way.Ease;
  if (!way.AutoGenerate) return {};
  animator->Delay = way.Delay;
  animator->Duration = way.Duration;
  Tween tween = animator->CreateTween(way.Regenerate, way.Play);
  if (callback) tween.OnlyOnCompleted(std::move(callback));
  return tween;
}

}  // namespace quillon
