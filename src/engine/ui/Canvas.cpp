#include "engine/ui/Canvas.h"

#include "engine/draw/View.h"

namespace quillon {

bool Canvas::IsNested() const { return Owner().Parent() && Owner().Parent()->GetInParents<Canvas>(); }

void Canvas::OnCreated() { Fit(); }

void Canvas::Fit() {
  if (!FillsView || IsNested()) return;
  Transform& place = Place();
  place.SetPivot({0.5f, 0.5f});
  place.SetSize(View::CanvasSize());
  float size = Camera ? Camera->Size : View::Size();
  Vec2 center = Camera ? Camera->Place().Position().Flat() : View::Center();
  float scale = 2 * size / View::CanvasSize().y;
  if (const Object* parent = Owner().Parent())
    scale /= Vec2{parent->Place().World().a, parent->Place().World().b}.Length();
  place.SetLocalScale(scale);
  place.SetPosition({center, place.Position().z});
}

void Canvas::Apply(DrawScope& scope) const {
  if (OverridesSorting || !scope.IsCanvas) {
    scope.Group = {Layer, Order, serial_};
    scope.IsCanvas = true;
  }
  const TapReceiver* receiver = Owner().Get<TapReceiver>();
  scope.HasTapReceiver = receiver && receiver->IsActive();
}

}  // namespace quillon
