/*
 * Puts the game's own rules between the engine's button and the click action. `SetButton` binds
 * the engine's click to `OnClick`, which asks `IsClickable`, runs the action, then plays the
 * haptic and raises an event.
 */
#include "framework/widgets/MorvelButton.h"

#include "framework/core/MorvelBase.h"
#include "framework/device/MorvelHaptic.h"
#include "framework/utils/UtilsInput.h"

namespace quillon {

bool MorvelButton::IsClickable() const {
  // The bypass outweighs both the button's own status and blocked input.
  return bypassInputBlock_ || (!isNotClickable_ && UtilsInput::IsInputActive(*this));
}

void MorvelButton::SetClickAction(std::function<void()> action, Ref<Mortal> owner) {
  ClickAction.RemoveListeners();
  ClickAction.Add(std::move(action), owner);
}

void MorvelButton::SetButton() {
  // The old one goes first, so that a click isn't heard by two.
  if (button_) button_->Remove();
  button_ = Owner().Add<Button>();
  button_->ShowsState = ColorTint;
  button_->Clicked.Add([this] { OnClick(); }, this);
  if (extraAction_) button_->Clicked.Add(extraAction_, this);
}

void MorvelButton::OnPress(const PointerEvent&) {
  // The engine's button hears of the press after this one, and knows nothing of blocked input.
  if (button_) button_->ShowsState = ColorTint && IsClickable();
}

void MorvelButton::OnClick() {
  // Asked again here, because input may have been blocked since the press.
  if (!IsClickable()) return;
  ClickAction();
  PlayHaptic();
  // Raised even without a sound: the flag goes along, and others listen for the press itself.
  EventBus<CoreEvents::MorvelButtonPressed>::Raise({PlayButtonSound});
}

void MorvelButton::PlayHaptic() const {
  MorvelBase* shell = MorvelBase::Instance();
  if (!shell || !shell->MorvelHaptic) return;
  switch (HapticPower) {
    case HapticPower::Low:
      return shell->MorvelHaptic->PlayLowDefault();
    case HapticPower::Medium:
      return shell->MorvelHaptic->PlayMediumDefault();
    case HapticPower::High:
      return shell->MorvelHaptic->PlayHighDefault();
    case HapticPower::None:
      return;
  }
}

}  // namespace quillon
