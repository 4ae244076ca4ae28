#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace quillon {

/// A drawing that a level is made of, one letter a tile: '#' the shape itself, '+' a tile higher, 'o' lower, '.'
/// nothing.
struct Shape {
  std::vector<std::string> Rows;

  int Width() const { return static_cast<int>(Rows.front().size()); }
  int Height() const { return static_cast<int>(Rows.size()); }
  /// Nothing outside of the drawing.
  char At(int column, int row) const;
  Shape Mirrored() const;
};

/// The shapes of a file, and others that come from a formula: "box-5x9", "disc-7x8", "diamond-7x9", "frame-8x10",
/// "hoop-6x7" and "ornament-7".
class Shapes {
 public:
  /// Throws std::runtime_error that names the line if a drawing is damaged.
  explicit Shapes(std::string_view text);

  const std::map<std::string, Shape, std::less<>>& Drawn() const { return drawn_; }
  /// Throws std::runtime_error if there is no such shape.
  Shape Find(std::string_view name) const;

 private:
  std::map<std::string, Shape, std::less<>> drawn_;
};

}  // namespace quillon
