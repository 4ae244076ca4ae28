#pragma once
#include <span>
#include <string>
#include <string_view>

#include "gameplay/rules/BoardLayout.h"

namespace quillon {

/// The levels before this one lead to depth gently.
inline constexpr int FirstDeepLevel = 20;
/// On a board of up to so many tiles side by side, a tile is large enough for any thumb.
inline constexpr int NarrowWidth = 8;

/// How a level looks before the first tap: whether it is a pile to dig in, or a flat sheet to search.
struct Depth {
  float Width = 0, Height = 0;  ///< in tiles
  int Tiles = 0, Layers = 0, Free = 0;
  int PercentShaded = 0;  ///< of the area that the tiles take up, what shows covered ones
  int PercentEnding = 0;  ///< of the taps; only a `Trial` can tell
  std::string Look;       ///< one letter a cell: '#' shows a free tile, '-' a covered one, ' ' none

  int PercentFree() const { return Free * 100 / Tiles; }
};

/// Two levels that are less than so many levels apart should look different.
inline constexpr int NearLevels = 40;
/// Whether three quarters of both their outlines and their free tiles lie in the same places.
bool AreAlike(std::string_view look, std::string_view other);

/// Neighbours should differ even in their outlines.
inline constexpr int NextLevels = 10;
bool HaveOneOutline(std::string_view look, std::string_view other);

/// Whether tiles surround open water, as a frame does.
bool IsFrame(std::string_view look);

/// The board must have a tile.
Depth MeasureDepth(const BoardLayout& board);
/// The figures that many levels are judged by, one a line.
std::string SumUp(std::span<const Depth> depths);

}  // namespace quillon
