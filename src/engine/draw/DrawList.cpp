/*
 * Turns the object tree into a flat, sorted list and draws it from back to front. Gather walks the
 * tree only when the world's edition has changed, but applies the frames, sorts and fills the
 * entries on each call. Draw works from those entries, so Gather has to run before it.
 */
#include "engine/draw/DrawList.h"

#include <algorithm>
#include <tuple>

#include "engine/core/Boundary.h"
#include "engine/draw/View.h"
#include "engine/scene/World.h"

namespace quillon {

void DrawList::Gather() {
  if (edition_ != World::Edition()) {
    edition_ = World::Edition();
    frames_.clear();
    things_.clear();
    for (Object* root : World::Roots()) Visit(*root, 0);
  }
  // Scope 0 is the one outside all frames, and frame i fills scope i + 1. Visit lists a frame
  // after the one around it, so the scope copied below is already complete.
  scopes_.assign(1, {});
  for (const Frame& frame : frames_) {
    scopes_.push_back(scopes_[frame.Around]);
    frame.What->Apply(scopes_.back());
  }
  Sort();
  entries_.clear();
  for (const Thing& thing : things_) {
    const DrawScope& scope = scopes_[thing.Scope];
    entries_.push_back({thing.What, scope.Alpha, scope.Clip, scope.Colors, scope.RestingScale,
                        thing.What->TakesTaps && scope.HasTapReceiver && scope.ReceivesTaps});
  }
}

/// Lists what is below an object, in the tree's order. The scope is that of the last frame around it.
void DrawList::Visit(const Object& object, std::uint32_t scope) {
  if (!object.IsActive() || object.IsDying()) return;
  // Frames are gathered before drawables, so a frame also holds for drawables that stand ahead of
  // it in the same object.
  for (Component* component : object.Components()) {
    if (component->drawRole_ == DrawRole::Frame && component->IsActive()) {
      frames_.push_back({static_cast<DrawFrame*>(component), scope});
      scope = std::uint32_t(frames_.size());
    }
  }
  for (Component* component : object.Components()) {
    if (component->drawRole_ == DrawRole::Drawable && component->IsActive()) {
      things_.push_back({static_cast<Drawable*>(component), scope, std::uint32_t(things_.size())});
    }
  }
  for (Object* child : object.Children()) Visit(*child, scope);
}

void DrawList::Sort() {
  for (Thing& thing : things_) {
    const Drawable& what = *thing.What;
    const DrawScope& scope = scopes_[thing.Scope];
    SortingPlace own{what.Layer.value_or(SortingLayer::Default), what.Order, what.Serial()};
    // Without a group, an item sorts by its own layer, order and serial. In a canvas, a Layer of
    // its own takes it out of the group, and the others follow the tree. In other groups, the
    // item's own place counts only among members.
    bool hasOwnPlace = !scope.Group || (scope.IsCanvas && what.Layer);
    SortingPlace inner = scope.IsCanvas ? SortingPlace{{}, 0, thing.PlaceInTree} : own;
    thing.Outer = hasOwnPlace ? own : *scope.Group;
    thing.Inner = hasOwnPlace ? SortingPlace{} : inner;
  }
  // Inner decides only between things whose Outer is equal.
  auto isBehind = [](const Thing& a, const Thing& b) {
    return std::tie(a.Outer, a.Inner) < std::tie(b.Outer, b.Inner);
  };
  // Mostly they still stand as they were sorted the last time.
  if (!std::ranges::is_sorted(things_, isBehind)) std::ranges::sort(things_, isBehind);
}

void DrawList::Draw(ScaledPictures& pictures, std::vector<DrawItem>& items) const {
  Affine toPixels = View::ToPixels();
  // Rounded up, so that a last pixel covered only in part isn't clipped away.
  const PixelRect screen{0, 0, int(std::ceil(View::ScreenSize().x)), int(std::ceil(View::ScreenSize().y))};
  for (const Entry& entry : entries_) {
    const PixelRect clip = entry.Clip.Intersection(screen);
    if (entry.Alpha <= 0 || entry.What->Tint.a <= 0 || clip.IsEmpty()) continue;
    Brush brush{
        toPixels * entry.What->Place().World(), entry.Alpha, clip, pictures, items, entry.Colors, entry.RestingScale};
    Boundary([&] { return entry.What->Describe(); }, [&] { entry.What->Draw(brush); });
  }
}

}  // namespace quillon
