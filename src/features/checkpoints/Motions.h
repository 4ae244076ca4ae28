#pragma once
#include "data/assets/AnimationLabels.h"
#include "framework/tweens/AnimationItem.h"
#include "framework/tweens/AnimationItems.h"
#include "framework/tweens/AnimationLoop.h"

namespace quillon {

// The designers' motions by their names. One that is missing throws, so that a block on input is given back.
AnimationLoop& MotionOf(AnimationLoopLabel label);
AnimationItem& MotionOf(AnimationItemLabel label);
DoFade& FadeOf(AnimationItemLabel label);

/// For a popup that has gone: what waits flies home, and then the next reward's popup or a new booster has its turn.
void AnimateRewardsAndGoOn();

/// For a popup whose lesson is over: it and its button, which the tutorial has lifted, sink back to their places.
void LowerAfterLesson(Object& popup, Object& infoButton);

}  // namespace quillon
