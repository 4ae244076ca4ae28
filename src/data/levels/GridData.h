#pragma once
#include <cstdint>
#include <optional>

#include "engine/core/Fields.h"
#include "events/kinds/Direction.h"

namespace quillon {

/// A cell of the board. Cells are half a tile wide and high; a tile on a cell also covers the next one to the right,
/// the one below, and the one between them. X grows to the right, Y downwards.
struct GridData {
  std::int32_t X = 0;
  std::int32_t Y = 0;
  Vec2 TransformPosition;  ///< where the board shows the cell; never saved

  using Members = Fields<Field<&GridData::X, "x">, Field<&GridData::Y, "y">>;

  bool IsSameGrid(std::int32_t x, std::int32_t y) const { return X == x && Y == y; }
  bool IsSameGrid(const GridData& other) const { return IsSameGrid(other.X, other.Y); }
  bool IsEmpty() const { return IsSameGrid(-1, -1); }  ///< nothing in this game calls it

  /// On which side of a tile here one on the other cell would touch it, or `Over` if they would overlap.
  std::optional<Direction> IsNeighbour(std::int32_t x, std::int32_t y) const;
  std::optional<Direction> IsNeighbour(const GridData& other) const { return IsNeighbour(other.X, other.Y); }
};

}  // namespace quillon
