/*
 * Passes animations on to the player last set, and without one returns an empty Sequence and drops
 * the callback, so nobody should wait for it then.
 */
#include "rewards/AnimationController.h"

namespace quillon {

Sequence AnimationController::PlaySequence(const AnimationLoop& loop, std::function<void()> callback, Ref<Object> moved,
                                           Ref<HasColor> faded, Ref<Image> image, Vec3 target) {
  if (!current_) return {};
  Sequence sequence = current_->StartLoop(loop, moved, faded, image, target);
  if (callback) sequence.OnCompleted(std::move(callback));
  return sequence;
}

void AnimationController::KillAllSequences() {
  if (current_) current_->KillActiveLoops();
}

}  // namespace quillon
