/*
 * Answers a press with a look: OnPress begins a pressed face and lets the children sink with it,
 * and where none can begin, Apply darkens the colours instead. Letting go and switching off both
 * end in Rise.
 */
#include "engine/ui/Button.h"

#include "engine/scene/Object.h"

namespace quillon {
namespace {

constexpr Vec2 Sinking{0, -10};  // as the pressed faces are drawn
constexpr Recoloring Darker{.Value = 0.85f};
constexpr Recoloring Grey{.Saturation = 0.1f, .Value = 0.9f};

void Shift(Object& object, Vec2 by) {
  Vec3 place = object.Place().LocalPosition();
  object.Place().SetLocalPosition(place + by);
}

}  // namespace

void Button::OnPress(const PointerEvent&) {
  if (!IsClickable || !ShowsState || isPressed_) return;
  isPressed_ = true;
  isSunken_ = face_.Begin(Owner(), "-pressed");
  if (!isSunken_) return;
  for (Object* child : Owner().Children()) {
    Shift(*child, Sinking);
    sunken_.push_back(child);
  }
}

void Button::OnRelease(const PointerEvent&) { Rise(); }

void Button::OnClick(const PointerEvent&) {
  if (IsClickable) Clicked();
}

void Button::OnDisabled() { Rise(); }

void Button::Rise() {
  isPressed_ = false;
  face_.End();
  // The list is emptied before the children move, so a release followed by switching off lifts
  // them only once; a child that died meanwhile is skipped.
  for (const Ref<Object>& child : std::exchange(sunken_, {})) {
    if (child) Shift(*child, -Sinking);
  }
}

void Button::Apply(DrawScope& scope) const {
  if (!ShowsState) return;
  if (!IsClickable) scope.Colors = &Grey;
  if (isPressed_ && !isSunken_) scope.Colors = &Darker;
}

}  // namespace quillon
