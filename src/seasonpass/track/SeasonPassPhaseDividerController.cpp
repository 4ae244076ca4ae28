/*
 * Takes the lock line out of one track row and brings it into another, and draws it at rest.
 * Disappear and Appear each run a line tween beside a lock tween and return the lock's, so a
 * caller waits for the lock alone. Two flags tell Arrange what a running or finished motion has
 * left, and Reset clears them before the row is used again.
 */
#include "seasonpass/track/SeasonPassPhaseDividerController.h"

#include "engine/scene/Object.h"
#include "rewards/flights/Landing.h"

namespace quillon {

void SeasonPassPhaseDividerController::Arrange(bool isCurrentPhase, SpriteRef sprite) {
  PhaseDividerLeft->Sprite = PhaseDividerRight->Sprite = sprite;
  // New art is taken even in mid-motion, but fill and lock then belong to the tweens and would
  // jump if set here.
  if (isAnimating_) return;
  const bool isShown = isCurrentPhase && !*LockObjectBlockForAnimation && !lockAnimDisappeared_;
  SetFill(isShown ? 1 : 0);
  PhaseDividerLockIconParent->SetActive(isShown);
  PhaseDividerLockIconParent->Place().SetLocalScale(1);
}

Tween SeasonPassPhaseDividerController::Disappear() {
  *LockObjectBlockForAnimation = true;
  LockParticle->SetActive(true);
  line_ = Sequence::Make()
              .Append(Tweens::Value(PhaseDividerLeft, 0, VERTICAL_LINE_DURATION))
              .Join(Tweens::Value(PhaseDividerRight, 0, VERTICAL_LINE_DURATION));
  lock_ = LockParentDisappearLoop->StartAnim(PhaseDividerLockIconParent);
  return lock_.OnCompleted(
      [this] {
        // Keeps Arrange from bringing the lock back on this row until Reset.
        lockAnimDisappeared_ = true;
        LockParticle->SetActive(false);
        PhaseDividerLockIconParent->SetActive(false);
      },
      this);
}

Tween SeasonPassPhaseDividerController::Appear() {
  isAnimating_ = true;
  SetFill(0);
  line_ = Sequence::Make()
              .AppendPause(0.25f)
              .AppendAction(
                  [this] {
                    LockParticle->SetActive(true);
                    PlaySound(Sounds::SeasonPassMainPopupPhaseClose);
                  },
                  this)
              .Append(Tweens::Value(PhaseDividerLeft, 1, VERTICAL_LINE_DURATION))
              .Join(Tweens::Value(PhaseDividerRight, 1, VERTICAL_LINE_DURATION));
  // Shrunk before it is switched on, so that the lock isn't seen at full size before its loop
  // starts.
  PhaseDividerLockIconParent->Place().SetLocalScale({0, 0, 1});
  PhaseDividerLockIconParent->SetActive(true);
  lock_ = LockParentAppearLoop->StartAnim(PhaseDividerLockIconParent);
  return lock_.OnCompleted(
      [this] {
        isAnimating_ = false;
        LockParticle->SetActive(false);
      },
      this);
}

void SeasonPassPhaseDividerController::Reset() {
  // The tweens go first, as one still running would write over the fill set below.
  line_.Kill();
  lock_.Kill();
  isAnimating_ = lockAnimDisappeared_ = false;
  LockParticle->SetActive(false);
  SetFill(0);
}

}  // namespace quillon
