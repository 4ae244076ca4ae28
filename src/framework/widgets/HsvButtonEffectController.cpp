/*
 * Turns presses into a short scale tween and a switched colour effect, and undoes both on release.
 * Whether the button may be clicked is asked only on the press, so a release still restores the
 * look if input gets blocked in between.
 */
#include "framework/widgets/HsvButtonEffectController.h"

#include "engine/tween/Tweens.h"

namespace quillon {

constexpr float PressedScale = 0.95f;
constexpr float ScaleSeconds = 0.1f;

void HsvButtonEffectControllerWithDrag::OnCreated() {
  button_ = Owner().Get<MorvelButton>();
  hsvModifier_ = Owner().Get<ColorShift>();
  defaultScale_ = Place().LocalScale();
  // Some buttons are made while they still wait to grow. Pressed, such a one would vanish under the finger.
  if (defaultScale_ == Vec3()) defaultScale_ = {1, 1, 1};
  if (ObjectsToScale.empty()) ObjectsToScale.push_back(Owner());
}

void HsvButtonEffectControllerWithDrag::OnPress(const PointerEvent&) {
  if (!blocked_) PressObject();
}

void HsvButtonEffectControllerWithDrag::OnRelease(const PointerEvent&) {
  if (!blocked_) ReleaseObject();
}

/// A hidden button doesn't hear that the finger is lifted.
void HsvButtonEffectControllerWithDrag::OnDisabled() {
  // `isPressed_` is set only by a press that was accepted, so other buttons start no tween here.
  if (isPressed_) ReleaseObject();
}

void HsvButtonEffectControllerWithDrag::OnDestroyed() {
  // The list may name objects other than the button, whose tweens could outlast it.
  for (const Ref<Object>& object : ObjectsToScale) Tweens::Kill(object);
}

void HsvButtonEffectControllerWithDrag::PressObject() {
  if (!button_->IsClickable()) return;
  isPressed_ = true;
  if (hsvModifier_) hsvModifier_->SetEnabled(true);
  Scale(CustomScale, defaultScale_ * PressedScale);
}

void HsvButtonEffectControllerWithDrag::ReleaseObject() {
  isPressed_ = false;
  if (hsvModifier_) hsvModifier_->SetEnabled(false);
  Scale(CustomReleaseScale, defaultScale_);
}

void HsvButtonEffectControllerWithDrag::Scale(float custom, Vec3 usual) {
  // A custom scale is the final one, not a factor: 0.8 gives 0.8 even where the default is 2,
  // while the usual press gives 1.9.
  Vec3 scale = custom > 0 ? Vec3(custom, custom, custom) : usual;
  for (const Ref<Object>& object : ObjectsToScale) Tweens::Scale(object, scale, ScaleSeconds);
}

}  // namespace quillon
