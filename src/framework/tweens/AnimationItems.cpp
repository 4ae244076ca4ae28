#include "framework/tweens/AnimationItems.h"

#include "framework/tweens/CharAnimator.h"

namespace quillon {

void RegisterAnimationItems() {
  AddKinds<AnimationItem, DoAnchorPosX, DoBlendableLocalMoveBy, DoBlendableScaleBy, DoFade, DoJump, DoLocalMove,
           DoLocalMoveX, DoLocalMoveY, DoMove, DoMoveXOffset, DoMoveXTarget, DoMoveYOffset, DoMoveYTarget, DoPunchScale,
           DoRotate, DoScale, DoScaleX, DoScaleY, DoShakeScale>();
}

void DoScale::StartAnim(CharAnimator& charAnimator, const Sequence& sequence, int index) const {
  Tween step = charAnimator.Scale(index, {scale.x, scale.y}, Duration).Ease(Ease);
  if (!IgnoreDelay) step.Delay(Delay);
  Join ? sequence.Join(step) : sequence.Append(step);
}

}  // namespace quillon
