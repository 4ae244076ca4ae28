/*
 * Finds animations by label in the data of the running game's animation controller, so a game has
 * to exist before anything here is called.
 */
#include "rewards/Motions.h"

#include "app/GameController.h"
#include "data/assets/AnimationData.h"
#include "rewards/AnimationController.h"

namespace quillon {

const AnimationData& Animations() { return *PlayedGame().AnimationController->AnimationData; }

AnimationLoop& MotionOf(AnimationLoopLabel label) { return *Animations().AnimationLoops.At(label); }

AnimationItem& MotionOf(AnimationItemLabel label) { return *Animations().AnimationItems.At(label); }

}  // namespace quillon
