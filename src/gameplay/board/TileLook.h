#pragma once
#include "engine/core/Math.h"

namespace quillon {

// How a tile looks, on the board and in the level designer's pictures alike.

/// What a tile is tinted with while others lie on it.
inline constexpr Color CoveredTileShade{0.56f, 0.6f, 0.74f, 1};
/// How much of a tile's width its face takes up.
inline constexpr float TileFaceSize = 0.82f;

}  // namespace quillon
