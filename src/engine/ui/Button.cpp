#include "engine/ui/Button.h"

#include "engine/scene/Object.h"
#include "engine/ui/Image.h"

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
  Image* face = Owner().Get<Image>();
  const Sprite* pressed = face && face->Sprite ? Art::Find(face->Sprite->Name + "-pressed") : nullptr;
  if (pressed) Sink(*pressed);
}

void Button::OnRelease(const PointerEvent&) { Rise(); }

void Button::OnClick(const PointerEvent&) {
  if (IsClickable) Clicked();
}

void Button::OnDisabled() { Rise(); }

void Button::Sink(const Sprite& pressedFace) {
  Image& face = *Owner().Get<Image>();
  raisedFace_ = face.Sprite;
  face.Sprite = sunkenFace_ = &pressedFace;
  for (Object* child : Owner().Children()) {
    Shift(*child, Sinking);
    sunken_.push_back(child);
  }
}

void Button::Rise() {
  isPressed_ = false;
  if (!sunkenFace_) return;
  // Somebody may have given it another face meanwhile.
  Image* face = Owner().Get<Image>();
  if (face && face->Sprite == sunkenFace_) face->Sprite = raisedFace_;
  sunkenFace_ = {};
  for (const Ref<Object>& child : std::exchange(sunken_, {})) {
    if (child) Shift(*child, -Sinking);
  }
}

void Button::Apply(DrawScope& scope) const {
  if (!ShowsState) return;
  if (!IsClickable) scope.Colors = &Grey;
  if (isPressed_ && !sunkenFace_) scope.Colors = &Darker;
}

}  // namespace quillon
