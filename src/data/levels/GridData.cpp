#include "data/levels/GridData.h"

#include <cstdlib>

namespace quillon {

std::optional<Direction> GridData::IsNeighbour(std::int32_t x, std::int32_t y) const {
  const std::int32_t right = X - x, down = y - Y;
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
