/*
 * Shows popups that share one static list and the scene's single dim. Show enters the popup and,
 * if there is an arrival animation, holds input until that completes; Dismiss takes it out, works
 * out the dim from those left and destroys the object.
 */
#include "framework/popups/MorvelPopup.h"

#include <algorithm>

#include "framework/core/InputBlock.h"
#include "framework/core/MorvelBase.h"
#include "framework/tweens/TweenSequenceController.h"

namespace quillon {

void MorvelPopup::Show(std::function<void(bool)> callback, bool showBackground, float alpha,
                       bool dismissWithOutsideClick) {
  dismissWithOutsideClick_ = dismissWithOutsideClick;
  Alpha = alpha;
  ShowBackground = showBackground;
  activePopups_->push_back(this);
  if (showBackground) {
    Object& dim = *MorvelBase::CurrentScene()->PopupUIBackground;
    dim.SetActive(true);
    // The index follows the number of active popups: with two of them the dim goes to 1.
    dim.SetSiblingIndex(int(activePopups_->size()) - 1);
  }
  // Shrunk before it is switched on, so it can't flash up at full size.
  if (PopupArrivalAnimation) Place().SetLocalScale(0);
  Owner().SetActive(true);
  if (!PopupArrivalAnimation) return callback(true);

  BlockInput();
  arrivalSequence_ = Owner().Add<TweenSequenceController>().StartLoop(*PopupArrivalAnimation, Owner());
  arrivalSequence_.OnCompleted([callback] {
    GiveInputBack();
    callback(true);
  });
}

void MorvelPopup::Dismiss() {
  std::erase(*activePopups_, Ref<MorvelPopup>(this));
  Object& dim = *MorvelBase::CurrentScene()->PopupUIBackground;
  // The dim stays as long as one remaining popup wants it; entries whose popup is gone don't
  // count.
  bool isDim =
      std::ranges::any_of(*activePopups_, [](const Ref<MorvelPopup>& popup) { return popup && popup->ShowBackground; });
  dim.SetSiblingIndex(isDim ? int(activePopups_->size()) - 1 : 0);
  dim.SetActive(isDim);
  Owner().Destroy();
}

void MorvelPopup::OnOutsideClick() {
  if (dismissWithOutsideClick_) Dismiss();
}

void MorvelPopup::OnDestroyed() {
  arrivalSequence_.Kill();
  MorvelSubscriber::OnDestroyed();
}

}  // namespace quillon
