/*
 * Finds animations by label in the data of the played game's controller, afresh at each call;
 * callers get the items themselves, not copies.
 */
#include "data/assets/Motions.h"

#include "data/Game.h"
#include "data/assets/AnimationController.h"
#include "data/assets/AnimationData.h"

namespace quillon {

const AnimationData& Animations() { return *PlayedGame().AnimationController->AnimationData; }

AnimationLoop& MotionOf(AnimationLoopLabel label) { return *Animations().AnimationLoops.At(label); }

AnimationItem& MotionOf(AnimationItemLabel label) { return *Animations().AnimationItems.At(label); }

}  // namespace quillon
