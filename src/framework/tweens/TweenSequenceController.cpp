/*
 * Starts loops and keeps a handle to each, finished or not, until all are killed together.
 */
#include "framework/tweens/TweenSequenceController.h"

#include "engine/ui/CanvasGroup.h"

namespace quillon {

Sequence TweenSequenceController::StartLoop(const AnimationLoop& loop, Ref<Object> transformItem,
                                            Ref<HasColor> optionalObject, Ref<Image> image, Vec3 target,
                                            Vec3 dynamicTarget) {
  // A `CanvasGroup` is dropped here, so that fading steps fall back on `image`.
  if (dynamic_cast<CanvasGroup*>(optionalObject.Get())) optionalObject = nullptr;
  return sequences_.emplace_back(loop.StartAnim(transformItem, optionalObject, image, target, dynamicTarget));
}

void TweenSequenceController::KillActiveLoops() {
  // Empties the list before the first kill, so a loop started during a kill goes into the new list
  // and doesn't disturb this walk.
  for (const Sequence& sequence : std::exchange(sequences_, {})) sequence.Kill();
}

std::vector<Sequence> TweenSequenceController::GetActiveSequences() const {
  std::vector<Sequence> active;
  std::ranges::copy_if(sequences_, std::back_inserter(active), &Sequence::IsActive);
  return active;
}

}  // namespace quillon
