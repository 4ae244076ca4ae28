#pragma once
#include "data/assets/AnimationLabels.h"
#include "framework/tweens/AnimationItem.h"
#include "framework/tweens/AnimationLoop.h"

// The designers' animations by their names, and how fast things follow each other.
namespace quillon {

struct AnimationData;

const AnimationData& Animations();
/// None while there is no game controller.
const AnimationData* FindAnimations();

// One that is missing throws, so that a block on input is given back.
AnimationLoop& MotionOf(AnimationLoopLabel label);
AnimationItem& MotionOf(AnimationItemLabel label);

}  // namespace quillon
