#pragma once

#include <cstdint>

namespace quillon {

/// A way on the board, a side of the home screen, or where a tutorial's bubble points.
enum class Direction : std::int32_t { Up = 1, Right = 2, Down = 4, Left = 10, Over = 20 };

}  // namespace quillon
