#pragma once
#include "data/assets/AnimationLabels.h"
#include "framework/tweens/AnimationItem.h"
#include "framework/tweens/AnimationLoop.h"

// The designers' animations by their names, and how fast things follow each other.
namespace quillon {

struct AnimationData;

const AnimationData& Animations();

// One that is missing throws, so that a block on input is given back.
AnimationLoop& MotionOf(AnimationLoopLabel label);
AnimationItem& MotionOf(AnimationItemLabel label);
/// For what only a step of its kind knows, like the power of a `DoJump`.
template <class Kind>
Kind& MotionOf(AnimationItemLabel label) {
  return dynamic_cast<Kind&>(MotionOf(label));
}

}  // namespace quillon
