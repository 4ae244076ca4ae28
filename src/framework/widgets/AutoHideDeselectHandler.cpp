/*
 * Takes the selection when it appears, so that losing it to a pointer hides the object again, at
 * once or after the disappearing animation.
 */
#include "framework/widgets/AutoHideDeselectHandler.h"

#include "engine/tween/Tweens.h"
#include "engine/ui/Selection.h"

namespace quillon {

void AutoHideDeselectHandler::KillTweens() {
  disappearSequence_.Kill();
  appearSequence_.Kill();
  Tweens::Kill(Owner());
}

void AutoHideDeselectHandler::Appear() {
  constexpr float seconds = 0.1f;
  Active = true;
  // Kept once, before anything shrinks the panel; read later, it could be 0 or a scale halfway
  // through a tween.
  if (!scale_) scale_ = Place().LocalScale();
  if (AnimateAppear) {
    KillTweens();
    Place().SetLocalScale(0);
    // A full scale of 1 goes from 0 to 1.1 and back to 1, in 0.2 seconds.
    appearSequence_ = Sequence::Make()
                          .Append(Tweens::Scale(Owner(), *scale_ * 1.1f, seconds).Ease(Ease::InSine))
                          .Append(Tweens::Scale(Owner(), *scale_, seconds).Ease(Ease::InSine));
  } else {
    Place().SetLocalScale(*scale_);
  }
  Selection::Set(&Owner());
}

void AutoHideDeselectHandler::OnDeselected(SelectedBy by) {
  if (by != SelectedBy::Pointer) return;
  Active = false;
  if (!DisappearLoop) return Owner().SetActive(false);
  KillTweens();
  disappearSequence_ = DisappearLoop->StartAnim(Owner());
  // `Active` is read when the animation is over, so a change made meanwhile decides.
  disappearSequence_.OnCompleted([this] { Active ? Appear() : Owner().SetActive(false); }, this);
}

}  // namespace quillon
