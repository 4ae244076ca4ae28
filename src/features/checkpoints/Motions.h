#pragma once
#include "framework/tweens/AnimationItems.h"
#include "rewards/Motions.h"

namespace quillon {

/// As `MotionOf`, for one that fades.
DoFade& FadeOf(AnimationItemLabel label);

/// For a popup that has gone: what waits flies home, and then the next reward's popup or a new booster has its turn.
void AnimateRewardsAndGoOn();

}  // namespace quillon
