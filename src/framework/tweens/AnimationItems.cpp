/*
 * Registers the kinds of animation steps and lets the scale steps work on single letters of a
 * CharAnimator as well as on whole objects.
 */
#include "framework/tweens/AnimationItems.h"

#include "framework/tweens/CharAnimator.h"

namespace quillon {

void RegisterAnimationItems() {
  // A new step class has to be added to this list to be registered as a kind of AnimationItem.
  AddKinds<AnimationItem, DoAnchorPosX, DoBlendableLocalMoveBy, DoBlendableScaleBy, DoFade, DoJump, DoLocalMove,
           DoLocalMoveX, DoLocalMoveY, DoMove, DoMoveXOffset, DoMoveXTarget, DoMoveYOffset, DoMoveYTarget, DoPunchScale,
           DoRotate, DoScale, DoScaleX, DoScaleY, DoShakeScale>();
}

// Letter steps bypass AnimationItem::Start, so ease and delay are applied here. IsDurationDynamic
// has no effect on them, and Pause and Kill do not learn of them.
static void AddLetterStep(const AnimationItem& item, Tween step, const Sequence& sequence) {
  step.Ease(item.Ease);
  if (!item.IgnoreDelay) step.Delay(item.Delay);
  item.Join ? sequence.Join(step) : sequence.Append(step);
}

void DoScale::StartAnim(CharAnimator& charAnimator, const Sequence& sequence, int index) const {
  AddLetterStep(*this, charAnimator.Scale(index, {scale.x, scale.y}, Duration), sequence);
}

void DoScaleX::StartAnim(CharAnimator& charAnimator, const Sequence& sequence, int index) const {
  AddLetterStep(*this, charAnimator.ScaleX(index, scale, Duration), sequence);
}

void DoScaleY::StartAnim(CharAnimator& charAnimator, const Sequence& sequence, int index) const {
  AddLetterStep(*this, charAnimator.ScaleY(index, scale, Duration), sequence);
}

}  // namespace quillon
