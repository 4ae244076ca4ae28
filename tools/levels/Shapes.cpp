#include "Shapes.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <stdexcept>

#include "engine/core/Random.h"
#include "engine/core/Text.h"

namespace quillon {
namespace {

/// The rest of a text up to the next mark, which both leave it.
std::string_view TakePart(std::string_view& text, char mark) {
  const std::size_t end = std::min(text.find(mark), text.size());
  const std::string_view part = text.substr(0, end);
  text.remove_prefix(std::min(end + 1, text.size()));
  return part;
}

/// Adds the right half. With one bar the last column is the middle, with two the middle lies behind it.
void Mirror(Shape& shape, std::string_view bars) {
  for (std::string& row : shape.Rows) {
    std::string right(row.rbegin() + (bars == "|"), row.rend());
    row += right;
  }
}

}  // namespace

/// Two numbers with an x between them: "11x13".
static std::pair<int, int> ReadSize(std::string_view text) {
  int width = 0, height = 0;
  const std::string_view first = TakePart(text, 'x');
  std::from_chars(first.data(), first.data() + first.size(), width);
  std::from_chars(text.data(), text.data() + text.size(), height);
  return {width, height};
}

template <class Letter>
static Shape Draw(int width, int height, Letter letter) {
  Shape shape;
  for (int row = 0; row < height; row++) {
    std::string& line = shape.Rows.emplace_back();
    for (int column = 0; column < width; column++) line += letter(column, row);
  }
  return shape;
}

/// An ornament that is the same on all four sides of its middle.
static Shape DrawOrnament(int number) {
  Random random(std::uint64_t(number) + 1);
  const int width = random.Int(9, 13), height = random.Int(10, 16), outline = random.Int(0, 4);
  const float first = random.Float(1, 4), second = random.Float(1, 4), third = random.Float(2, 7),
              turn = random.Float(0, 6);
  const float fill = random.Float(-0.75f, -0.3f);
  return Draw(width, height, [&](int column, int row) {
    const float x = std::abs(float(2 * column + 1 - width)) / float(width),
                y = std::abs(float(2 * row + 1 - height)) / float(height);
    const float round = std::hypot(x, y), slanted = x + y;
    const bool isInside = outline == 0   ? round <= 1.02f
                          : outline == 1 ? slanted <= 1.25f
                          : outline == 2 ? slanted <= 1.6f
                                         : true;
    const float wave = std::cos(first * 3 * x + turn) + std::cos(second * 3 * y + turn) + std::cos(third * 2 * round);
    return isInside && wave / 3 > fill ? '#' : '.';
  });
}

char Shape::At(int column, int row) const {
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
    if (head.empty() || head.starts_with("#  ") || head.starts_with("# ")) continue;
    const std::string name(TakePart(head, ' '));
    Shape shape;
    for (std::string_view row; !(row = TakePart(text, '\n')).empty(); line++) {
      if (row.find_first_not_of(".#+o") != row.npos) {
        throw std::runtime_error(JoinText("line ", line + 1, ": a shape is drawn with . # + and o"));
      }
      shape.Rows.emplace_back(row);
    }
    line++;
    if (shape.Rows.empty()) throw std::runtime_error(JoinText("line ", line, ": nothing is drawn of ", name));
    const std::size_t width = std::ranges::max(shape.Rows, {}, &std::string::size).size();
    for (std::string& row : shape.Rows) row.resize(width, '.');
    if (!head.empty()) Mirror(shape, head);
    if (!drawn_.emplace(name, std::move(shape)).second) {
      throw std::runtime_error(JoinText("line ", line, ": there are two shapes called ", name));
    }
  }
}

Shape Shapes::Find(std::string_view name) const {
  const auto drawn = drawn_.find(name);
  if (drawn == drawn_.end()) {
    std::string_view size = name;
    const std::string_view kind = TakePart(size, '-');
    const auto [width, height] = ReadSize(size);
    if (kind == "ornament") return DrawOrnament(width);
    if (kind == "big") {
      const Shape small = Find(size);
      return Draw(2 * small.Width(), 2 * small.Height(),
                  [&](int column, int row) { return small.At(column / 2, row / 2); });
    }
    if (kind == "box") return Draw(width, height, [](int, int) { return '#'; });
    if (kind == "frame") {
      return Draw(width, height, [&](int column, int row) {
        return column == 0 || row == 0 || column == width - 1 || row == height - 1 ? '#' : '.';
      });
    }
    if (kind == "disc") {
      return Draw(width, height, [&](int column, int row) {
        return std::hypot(float(2 * column + 1 - width) / float(width), float(2 * row + 1 - height) / float(height)) <
                       1.03f
                   ? '#'
                   : '.';
      });
    }
  }
  if (drawn == drawn_.end()) throw std::runtime_error(JoinText("there is no shape called ", name));
  return drawn->second;
}

}  // namespace quillon
