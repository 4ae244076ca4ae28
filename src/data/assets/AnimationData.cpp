/*
 * Turns a label into a shared pointer to its loop or item; `Find` gives null for a missing entry,
 * which is tested before use.
 */
#include "data/assets/AnimationData.h"

namespace quillon {

std::shared_ptr<AnimationLoop> AnimationData::GetAnimationLoopByLabel(AnimationLoopLabel label) const {
  const Asset<AnimationLoop>* loop = AnimationLoops.Find(label);
  return loop ? loop->Shared() : nullptr;
}

std::shared_ptr<AnimationItem> AnimationData::GetAnimationItemByLabel(AnimationItemLabel label) const {
  const Asset<AnimationItem>* item = AnimationItems.Find(label);
  return item ? item->Shared() : nullptr;
}

}  // namespace quillon
