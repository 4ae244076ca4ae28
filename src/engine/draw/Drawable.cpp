/*
 * Constructors mark components with their draw role, and one shared counter numbers drawables and
 * sorting groups alike.
 */
#include "engine/draw/Drawable.h"

#include "engine/scene/Object.h"

namespace quillon {

std::uint32_t NextSortingSerial() {
  static std::uint32_t last = 0;
  return ++last;
}

Drawable::Drawable() { drawRole_ = DrawRole::Drawable; }

Rect Drawable::LocalBounds() const { return Place().LocalRect(); }

DrawFrame::DrawFrame() { drawRole_ = DrawRole::Frame; }

void SortingGroup::Apply(DrawScope& scope) const {
  // Replaces a group already in the scope instead of combining with it; opacity, clip and colours
  // stay.
  scope.Group = {Layer, Order, serial_};
  scope.IsCanvas = false;
}

}  // namespace quillon
