#include "data/levels/TileItemData.h"

namespace quillon {

bool TileItemData::IsFramed(Direction side) const {
  // Every set of sides has a sum of its own, so the largest that fits is always part of it.
  std::int32_t rest = FrameInt;
  for (Direction next : {Direction::Left, Direction::Down, Direction::Right, Direction::Up}) {
    if (rest < static_cast<std::int32_t>(next)) continue;
    if (next == side) return true;
    rest -= static_cast<std::int32_t>(next);
  }
  return false;
}

}  // namespace quillon
