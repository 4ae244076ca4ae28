/*
 * Compares two cells by their distance on each axis.
 */
#include "data/levels/GridData.h"

#include <cstdlib>

namespace quillon {

std::optional<Direction> GridData::IsNeighbour(std::int32_t x, std::int32_t y) const {
  // Levels from outside may hold any numbers.
  const std::int64_t right = std::int64_t(X) - x, down = std::int64_t(y) - Y;
  // From (4, 4), the cell (5, 6) gives `Up`, while (6, 6) meets only at a corner and gives none.
  if (std::abs(right) <= 1) {
    if (std::abs(down) <= 1) return Direction::Over;
    if (down == 2) return Direction::Up;
    if (down == -2) return Direction::Down;
  } else if (std::abs(down) <= 1) {
    if (right == 2) return Direction::Right;
    if (right == -2) return Direction::Left;
  }
  return {};
}

}  // namespace quillon
