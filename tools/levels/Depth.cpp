/*
 * Draws a board as seen from above into a string and judges it by that. MeasureDepth fills Columns
 * * Rows cells, row by row, with two by two cells for a tile, and takes its figures from there and
 * from the places of the tiles. The comparisons and IsFrame work on that string alone, so they
 * need looks of this size. SumUp condenses the figures of many boards into lines of text.
 */
#include "Depth.h"

#include <algorithm>
#include <functional>
#include <set>
#include <vector>

#include "data/levels/LevelProblems.h"
#include "engine/core/Text.h"

namespace quillon {
namespace {

/// Of a look.
constexpr std::size_t Columns = BoardColumns + 1, Rows = BoardRows + 1;

/// Of the cells that belong, how many lie in the same places.
template <class Belongs>
int PercentShared(std::string_view look, std::string_view other, Belongs belongs) {
  std::ptrdiff_t both = 0;
  for (std::size_t cell = 0; cell < look.size(); cell++) both += belongs(look[cell]) && belongs(other[cell]);
  // The larger count divides, so a small look inside a large one isn't alike: 40 cells that all
  // lie within 100 give 40. At least one look needs a cell that belongs, or this divides by zero.
  return int(both * 100 / std::max(std::ranges::count_if(look, belongs), std::ranges::count_if(other, belongs)));
}

int PercentOfOutlineShared(std::string_view look, std::string_view other) {
  return PercentShared(look, other, [](char cell) { return cell != ' '; });
}

}  // namespace

bool AreAlike(std::string_view look, std::string_view other) {
  return PercentOfOutlineShared(look, other) >= 75 &&
         PercentShared(look, other, [](char cell) { return cell == '#'; }) >= 75;
}

bool HaveOneOutline(std::string_view look, std::string_view other) { return PercentOfOutlineShared(look, other) >= 80; }

bool IsFrame(std::string_view look) {
  // The water that can be reached from outside is filled in.
  std::string left(look);
  std::vector<std::size_t> shore;
  for (std::size_t cell = 0; cell < left.size(); cell++) {
    const std::size_t column = cell % Columns, row = cell / Columns;
    if (column == 0 || row == 0 || column == Columns - 1 || row == Rows - 1) shore.push_back(cell);
  }
  while (!shore.empty()) {
    const std::size_t cell = shore.back();
    shore.pop_back();
    // Steps above the first row wrap round to huge numbers, which the size check drops. A step
    // over a side lands on the border of a neighbouring row, which is shore anyway. Filled cells
    // are no longer blank, so the loop ends.
    if (cell >= left.size() || left[cell] != ' ') continue;
    left[cell] = '~';
    for (std::size_t next : {cell - 1, cell + 1, cell - Columns, cell + Columns}) shore.push_back(next);
  }
  // The four cells needn't touch: several small holes add up.
  return std::ranges::count(left, ' ') >= 4;  // the size of a tile
}

Depth MeasureDepth(const BoardLayout& board) {
  Depth depth{.Tiles = board.Count(), .Look = std::string(Columns * Rows, ' ')};
  int left = Columns, right = 0, top = Rows, bottom = 0;
  std::set<int> layers;
  for (std::uint16_t tile : board.Order()) {
    const BoardLayout::Place& place = board[tile];
    const bool isFree = board.CoverCounts()[tile] == 0;
    depth.Free += isFree;
    layers.insert(place.Layer);
    left = std::min(left, place.X), right = std::max(right, place.X + 2);
    top = std::min(top, place.Y), bottom = std::max(bottom, place.Y + 2);
    for (std::size_t cell : {std::size_t(0), std::size_t(1), Columns, Columns + 1}) {
      // A later tile overwrites the cells of an earlier one, so the look is right only while
      // Order() gives lower tiles before those that cover them.
      depth.Look.at(std::size_t(place.Y) * Columns + std::size_t(place.X) + cell) = isFree ? '#' : '-';
    }
  }
  depth.Width = float(right - left) / 2, depth.Height = float(bottom - top) / 2;
  depth.Layers = int(layers.size());
  const int shaded = int(std::ranges::count(depth.Look, '-'));
  // A free tile shows all its four cells: 30 shaded cells beside 10 free tiles give 3000 / 70, so
  // 42.
  depth.PercentShaded = shaded * 100 / (shaded + 4 * depth.Free);
  return depth;
}

std::string SumUp(std::span<const Depth> depths) {
  if (depths.empty()) return "levels: 0\n";
  auto percent = [&](auto holds) { return std::ranges::count_if(depths, holds) * 100 / std::ssize(depths); };
  auto median = [&](auto figure) {
    std::vector<int> figures;
    for (const Depth& depth : depths) figures.push_back(std::invoke(figure, depth));
    std::ranges::sort(figures);
    // With an even count this is the upper of the two middle values: of 3, 5, 8 and 9 it is 8.
    return figures[figures.size() / 2];
  };
  std::set<std::string> looks;
  for (const Depth& depth : depths) looks.insert(depth.Look);

  std::string text;
  auto add = [&](std::string_view name, auto figure) { text += JoinText(name, ": ", figure, '\n'); };
  add("levels", depths.size());
  add("different looks", looks.size());
  add("percent at most 8 tiles wide", percent([](const Depth& depth) { return depth.Width <= NarrowWidth; }));
  add("percent with a fifth in the shade", percent([](const Depth& depth) { return depth.PercentShaded >= 20; }));
  add("median of tiles", median(&Depth::Tiles));
  add("median of layers", median(&Depth::Layers));
  add("median percent free", median(&Depth::PercentFree));
  add("median percent ending", median(&Depth::PercentEnding));
  add("percent that end within a quarter", percent([](const Depth& depth) { return depth.PercentEnding <= 25; }));
  add("fewest free", std::ranges::min(depths, {}, &Depth::Free).Free);
  return text;
}

}  // namespace quillon
