/*
 * Turns text into drawings of tiles and hands them out by name. The constructor reads blocks of a
 * head line and rows up to an empty line, pads and mirrors them, and keeps them in a map. Find
 * looks there first and otherwise takes the name apart into a kind and a size, from which a
 * formula decides tile by tile what is set. Both ways cut up their text with TakePart, and damaged
 * or unknown input ends in an exception.
 */
#include "Shapes.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <stdexcept>

#include "engine/core/Random.h"
#include "engine/core/Text.h"

namespace quillon {
namespace {

// What fits on the board, in tiles.
constexpr int MostColumns = 12, MostRows = 15;

/// The rest of a text up to the next mark, which both leave it.
std::string_view TakePart(std::string_view& text, char mark) {
  // Without the mark the whole text is the part and nothing remains, so "disc-7x8" cut at '-'
  // gives "disc" and leaves "7x8", while "disc" leaves an empty rest.
  const std::size_t end = std::min(text.find(mark), text.size());
  const std::string_view part = text.substr(0, end);
  text.remove_prefix(std::min(end + 1, text.size()));
  return part;
}

/// Adds the right half. With one bar the last column is the middle, with two the middle lies behind it.
void Mirror(Shape& shape, std::string_view bars) {
  for (std::string& row : shape.Rows) {
    // "##." becomes "##.##" with one bar, as the copy skips the middle column, and "##..##" with
    // two. Rows must be equally wide by now, or their middles would not line up.
    std::string right(row.rbegin() + (bars == "|"), row.rend());
    row += right;
  }
}

/// Two numbers with an x between them: "11x13".
std::pair<int, int> ReadSize(std::string_view text) {
  int width = 0, height = 0;
  const std::string_view first = TakePart(text, 'x');
  // A number that can't be read stays 0. "7" has no x and gives 7 and 0, which is how the number
  // of an ornament arrives.
  std::from_chars(first.data(), first.data() + first.size(), width);
  std::from_chars(text.data(), text.data() + text.size(), height);
  return {width, height};
}

template <class Letter>
Shape Draw(int width, int height, Letter letter) {
  Shape shape;
  for (int row = 0; row < height; row++) {
    std::string& line = shape.Rows.emplace_back();
    for (int column = 0; column < width; column++) line += letter(column, row);
  }
  return shape;
}

/// An ornament that is the same on all four sides of its middle.
Shape DrawOrnament(int number) {
  // The number alone seeds the drawing, so a name gives the same ornament each time. Adding or
  // reordering the random calls below would change every ornament.
  Random random(std::uint64_t(number) + 1);
  const int width = random.Int(7, 9), height = random.Int(8, 11), outline = random.Int(0, 4);
  const float first = random.Float(1, 3), second = random.Float(1, 3), third = random.Float(2, 5),
              turn = random.Float(0, 6);
  const float fill = random.Float(-0.75f, -0.3f);
  return Draw(width, height, [&](int column, int row) {
    // Distance from the middle, the same on both sides: with 7 columns the first and last give 6/7
    // and the fourth 0.
    const float x = std::abs(float(2 * column + 1 - width)) / float(width),
                y = std::abs(float(2 * row + 1 - height)) / float(height);
    const float round = std::hypot(x, y), slanted = x + y;
    const bool isInside = outline == 0   ? round <= 1.02f
                          : outline == 1 ? slanted <= 1.25f
                          : outline == 2 ? slanted <= 1.6f
                                         : true;
    const float wave = std::cos(first * 3 * x + turn) + std::cos(second * 3 * y + turn) + std::cos(third * 2 * round);
    // The mean of three cosines lies between -1 and 1, so a lower fill leaves fewer holes.
    return isInside && wave / 3 > fill ? '#' : '.';
  });
}

Shape DrawFrame(int width, int height) {
  return Draw(width, height, [&](int column, int row) {
    return column == 0 || row == 0 || column == width - 1 || row == height - 1 ? '#' : '.';
  });
}

Shape DrawDisc(int width, int height) {
  return Draw(width, height, [&](int column, int row) {
    const float x = float(2 * column + 1 - width) / float(width), y = float(2 * row + 1 - height) / float(height);
    // Measured at the middle of a tile: a 4x4 disc loses its corners at 1.06, a 3x3 one keeps them
    // at 0.94.
    return std::hypot(x, y) < 1.03f ? '#' : '.';
  });
}

Shape DrawDiamond(int width, int height) {
  return Draw(width, height, [&](int column, int row) {
    const float x = float(2 * column + 1 - width) / float(width), y = float(2 * row + 1 - height) / float(height);
    // The limit above 1 blunts the tips: 7x7 begins with three tiles, since 6/7 + 2/7 is about
    // 1.14.
    return std::abs(x) + std::abs(y) < 1.15f ? '#' : '.';
  });
}

/// A frame without its corners.
Shape DrawHoop(int width, int height) {
  return Draw(width, height, [&](int column, int row) {
    // In a corner both sides are true and inside both are false, so the comparison drops either.
    return (column == 0 || column == width - 1) != (row == 0 || row == height - 1) ? '#' : '.';
  });
}

}  // namespace

char Shape::At(int column, int row) const {
  // Width looks at the first row alone, so there must be one and the others must be as long.
  const bool isInside = column >= 0 && column < Width() && row >= 0 && row < Height();
  return isInside ? Rows[std::size_t(row)][std::size_t(column)] : '.';
}

Shape Shape::Mirrored() const {
  Shape image = *this;
  for (std::string& row : image.Rows) std::ranges::reverse(row);
  return image;
}

Shapes::Shapes(std::string_view text) {
  int line = 0;
  while (!text.empty()) {
    std::string_view head = TakePart(text, '\n');
    line++;
    if (head.empty() || head.starts_with("# ")) continue;
    const std::string name(TakePart(head, ' '));
    Shape shape;
    for (std::string_view row; !(row = TakePart(text, '\n')).empty(); line++) {
      // The line counter still stands on the line before this row, hence the + 1 in the message.
      if (row.find_first_not_of(".#+o") != row.npos) {
        throw std::runtime_error(JoinText("line ", line + 1, ": a shape is drawn with . # + and o"));
      }
      shape.Rows.emplace_back(row);
    }
    line++;
    if (shape.Rows.empty()) throw std::runtime_error(JoinText("line ", line, ": nothing is drawn of ", name));
    const std::size_t width = std::ranges::max(shape.Rows, {}, &std::string::size).size();
    // Padding comes before mirroring, so what a short row lacks becomes a gap in the middle of the
    // finished shape.
    for (std::string& row : shape.Rows) row.resize(width, '.');
    if (!head.empty()) Mirror(shape, head);
    // Checked after mirroring, which can double the width: seven columns with two bars make 14 and
    // are refused.
    if (shape.Width() > MostColumns || shape.Height() > MostRows) {
      throw std::runtime_error(JoinText("line ", line, ": ", name, " is larger than the board"));
    }
    if (!drawn_.emplace(name, std::move(shape)).second) {
      throw std::runtime_error(JoinText("line ", line, ": there are two shapes called ", name));
    }
  }
}

Shape Shapes::Find(std::string_view name) const {
  const auto drawn = drawn_.find(name);
  // A drawn shape wins over a formula of the same name.
  if (drawn != drawn_.end()) return drawn->second;

  std::string_view rest = name;
  const std::string_view kind = TakePart(rest, '-');
  const auto [width, height] = ReadSize(rest);
  // Comes before the check of the size, because an ornament has no height in its name and would
  // fail it.
  if (kind == "ornament" && width >= 0) return DrawOrnament(width);
  if (width >= 1 && width <= MostColumns && height >= 1 && height <= MostRows) {
    if (kind == "box") return Draw(width, height, [](int, int) { return '#'; });
    if (kind == "frame") return DrawFrame(width, height);
    if (kind == "hoop") return DrawHoop(width, height);
    if (kind == "diamond") return DrawDiamond(width, height);
    if (kind == "disc") return DrawDisc(width, height);
  }
  throw std::runtime_error(JoinText("there is no shape called ", name));
}

}  // namespace quillon
