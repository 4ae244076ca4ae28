/*
 * Takes points of the world into each object's own space, so that turned and scaled areas are hit
 * correctly.
 */
#include "engine/ui/TapArea.h"

#include "engine/scene/World.h"

namespace quillon {

bool TapArea::Contains(Vec2 worldPoint) const {
  const Affine& world = Place().World();
  Vec2 low = Center - Size / 2;
  // A scale of 0 leaves no inverse, so such an area contains nothing.
  return world.Determinant() != 0 && Rect{low.x, low.y, Size.x, Size.y}.Contains(world.Inverse() * worldPoint);
}

std::size_t TapArea::FindAt(Vec2 worldPoint, std::span<TapArea*> found) {
  std::size_t count = 0;
  World::ForEach<TapArea>([&](Component&, TapArea& area) {
    // Asked before each write, so that nothing is written past the span, even an empty one.
    if (count == found.size()) return false;
    if (area.IsActive() && !area.Owner().IsDying() && area.Contains(worldPoint)) found[count++] = &area;
    return true;
  });
  return count;
}

}  // namespace quillon
