#include "engine/ui/controls/Button.h"

#include "engine/scene/Object.h"

namespace quillon {
namespace {

constexpr Vec2 Sinking{0, -10};  // as the pressed faces are drawn
constexpr Recoloring Darker{.Value = 0.85f};
constexpr Recoloring Grey{.Saturation = 0.1f, .Value = 0.9f};

void Shift(Transform& place, Vec2 by) { place.SetLocalPosition(place.LocalPosition() + by); }

}  // namespace

void Button::OnPress(const PointerEvent&) {
  if (!IsClickable || !ShowsState || isPressed_) return;
  isPressed_ = true;
  isSunken_ = face_.Begin(Owner(), "-pressed");
  if (!isSunken_) return;
  for (Object* child : Owner().Children()) {
    Shift(child->Place(), Sinking);
    sunken_.push_back({child, child->Place().AnchoredPosition()});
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
  for (const Sunken& child : std::exchange(sunken_, {})) {
    // What was given another place meanwhile is where it should be.
    bool isWhereItSank = child.What && child.What->Place().AnchoredPosition() == child.Place;
    if (isWhereItSank) Shift(child.What->Place(), -Sinking);
  }
}

void Button::Apply(DrawScope& scope) const {
  if (!ShowsState) return;
  if (!IsClickable) scope.Colors = &Grey;
  if (isPressed_ && !isSunken_) scope.Colors = &Darker;
}

}  // namespace quillon
