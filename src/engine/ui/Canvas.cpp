/*
 * Lays a canvas over its view and gives what is drawn on it a sorting group. Canvases that are
 * switched on with no other above them stand in a list for FitAll. Fit changes the place only when
 * view, camera or parent differ from last time.
 */
#include "engine/ui/Canvas.h"

#include "engine/draw/View.h"

namespace quillon {

namespace {

std::vector<Canvas*> outermost;  ///< those that are switched on

}  // namespace

bool Canvas::IsNested() const { return Owner().Parent() && Owner().Parent()->GetInParents<Canvas>(); }

void Canvas::OnCreated() { Fit(); }

void Canvas::OnEnabled() {
  if (IsNested()) return;
  outermost.push_back(this);
  Fit();
}

void Canvas::OnDisabled() { std::erase(outermost, this); }

void Canvas::FitAll() {
  for (Canvas* canvas : outermost) canvas->Fit();
}

void Canvas::Fit() {
  if (!FillsView) return;
  Transform& place = Place();
  Fitting wanted{View::CanvasSize(), View::Center(), View::CanvasScale(), {}};
  if (Camera) {
    wanted.Center = Camera->Place().Position().Flat();
    // A camera twice the size of the view needs a canvas of twice the scale.
    wanted.Scale *= Camera->Size / View::Size();
  }
  if (const Object* parent = Owner().Parent()) wanted.Parent = parent->Place().World();
  // Divided out below, so that under a parent of scale 2 the canvas still fills the view; 0 can't
  // be divided by.
  float parentScale = Vec2{wanted.Parent.a, wanted.Parent.b}.Length();
  if (wanted == fitting_ || parentScale == 0 || IsNested()) return;
  fitting_ = wanted;
  place.SetPivot({0.5f, 0.5f});
  place.SetSize(wanted.Size);
  place.SetLocalScale(wanted.Scale / parentScale);
  place.SetPosition({wanted.Center, place.Position().z});
}

void Canvas::Apply(DrawScope& scope) const {
  if (OverridesSorting || !scope.IsCanvas) {
    scope.Group = {Layer, Order, serial_};
    scope.IsCanvas = true;
  }
  if (FillsView) scope.RestingScale = View::ScreenSize().y / View::CanvasSize().y;
  const TapReceiver* receiver = Owner().Get<TapReceiver>();
  scope.HasTapReceiver = receiver && receiver->IsActive();
}

}  // namespace quillon
