#include "engine/draw/DrawList.h"

#include <algorithm>
#include <tuple>

#include "engine/core/Boundary.h"
#include "engine/draw/View.h"
#include "engine/scene/World.h"

namespace quillon {

void DrawList::Gather() {
  entries_.clear();
  visited_ = 0;
  for (Object* root : World::Roots()) Visit(*root, {});
  auto isBehind = [](const Entry& a, const Entry& b) {
    return std::tie(a.Outer, a.Inner) < std::tie(b.Outer, b.Inner);
  };
  // Where all stand in one layer, the tree's order is often the right one already.
  if (!std::ranges::is_sorted(entries_, isBehind)) std::ranges::sort(entries_, isBehind);
}

void DrawList::Visit(const Object& object, DrawScope scope) {
  if (!object.IsActive() || object.IsDying()) return;
  for (Component* component : object.Components()) {
    if (component->drawRole_ == DrawRole::Frame && component->IsActive()) {
      static_cast<DrawFrame*>(component)->Apply(scope);
    }
  }
  for (Component* component : object.Components()) {
    if (component->drawRole_ == DrawRole::Drawable && component->IsActive()) {
      Add(*static_cast<Drawable*>(component), scope);
    }
  }
  for (Object* child : object.Children()) Visit(*child, scope);
}

void DrawList::Add(Drawable& what, const DrawScope& scope) {
  SortingPlace own{what.Layer.value_or(SortingLayer::Default), what.Order, what.Serial()};
  bool hasOwnPlace = !scope.Group || (scope.IsCanvas && what.Layer);
  SortingPlace inner = scope.IsCanvas ? SortingPlace{{}, 0, ++visited_} : own;
  entries_.push_back({hasOwnPlace ? own : *scope.Group, hasOwnPlace ? SortingPlace{} : inner, &what, scope.Alpha,
                      scope.Clip, scope.Colors, scope.RestingScale,
                      what.TakesTaps && scope.HasTapReceiver && scope.ReceivesTaps});
}

void DrawList::Draw(ScaledPictures& pictures, std::vector<DrawItem>& items) const {
  Affine toPixels = View::ToPixels();
  for (const Entry& entry : entries_) {
    if (entry.Alpha <= 0 || entry.What->Tint.a <= 0 || entry.Clip.IsEmpty()) continue;
    Brush brush{toPixels * entry.What->Place().World(),
                entry.Alpha,
                entry.Clip,
                pictures,
                items,
                entry.Colors,
                entry.RestingScale};
    Boundary([&] { return entry.What->Describe(); }, [&] { entry.What->Draw(brush); });
  }
}

}  // namespace quillon
