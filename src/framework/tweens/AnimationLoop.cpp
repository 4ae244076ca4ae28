/*
 * Puts the steps of an animation together into one new sequence. Both ways of starting take an
 * empty sequence with pause and rounds from `Begin`, then let the steps add themselves in the
 * order of the dictionary, which thus decides what plays first.
 */
#include "framework/tweens/AnimationLoop.h"

#include "framework/tweens/AnimationItems.h"

namespace quillon {

Sequence AnimationLoop::Begin() const {
  Sequence sequence = Sequence::Make();
  if (!IgnoreDelay) sequence.LeadingPause(Delay);
  sequence.Loops(RetryCount);
  return sequence;
}

Sequence AnimationLoop::StartAnim(Ref<Object> transform, Ref<HasColor> spriteOrMaterial, Ref<Image> image, Vec3 target,
                                  Vec3 dynamicTarget) const {
  bool isImage = dynamic_cast<Image*>(spriteOrMaterial.Get());
  // An `Image` passed as `spriteOrMaterial` is set aside, and `image` is taken even if it is none.
  Ref<HasColor> faded = spriteOrMaterial && !isImage ? spriteOrMaterial : image;
  AnimationTargets targets{.Moved = transform, .Faded = faded, .Point = target, .Distance = dynamicTarget};
  Sequence sequence = Begin();
  for (const auto& [name, item] : AnimationItems) {
    if (item) item->StartAnim(targets, sequence);
  }
  return sequence;
}

Sequence AnimationLoop::StartAnim(CharAnimator& charAnimator, int index) const {
  Sequence sequence = Begin();
  for (const auto& [name, item] : AnimationItems) {
    // The cast gives null for empty entries and for other kinds of steps, so both are skipped.
    if (auto* scale = dynamic_cast<DoScale*>(item.Shared().get())) scale->StartAnim(charAnimator, sequence, index);
  }
  return sequence;
}

}  // namespace quillon
