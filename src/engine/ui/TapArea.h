#pragma once
#include <span>

#include "engine/core/Math.h"
#include "engine/scene/Component.h"

namespace quillon {

/// The part of the world where a finger means this object: a tile, a grid point, a chest on the map.
class TapArea : public Component {
 public:
  Vec2 Center;
  Vec2 Size{1, 1};
  using Members = Fields<Field<&TapArea::Center>, Field<&TapArea::Size>>;

  bool Contains(Vec2 worldPoint) const;

  /// Fills in those under a point, in the order in which they were created, as many as there is room for. Answers how
  /// many it found.
  static std::size_t FindAt(Vec2 worldPoint, std::span<TapArea*> found);
};

}  // namespace quillon
