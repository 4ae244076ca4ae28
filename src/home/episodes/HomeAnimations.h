#pragma once
#include "data/assets/AnimationData.h"

namespace quillon {

// The designers' animations that the make-over can't do without. A test of the assets sees to it that they are there.

inline const AnimationLoop& LoopOf(AnimationLoopLabel label) {
  return *Assets::Find<AnimationData>("AnimationData")->AnimationLoops.At(label);
}

inline AnimationItem& StepOf(AnimationItemLabel label) {
  return *Assets::Find<AnimationData>("AnimationData")->AnimationItems.At(label);
}

}  // namespace quillon
