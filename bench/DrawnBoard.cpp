/*
 * Paints the pictures once and then works out, for any frame number, where copies of them lie.
 * Quads refer to pictures by index, so the constructor has to add them in the order of the enum,
 * with the faces last. Nothing changes after that, so the same frame number gives the same list to
 * whoever asks.
 */
#include "DrawnBoard.h"

#include <algorithm>
#include <cmath>

namespace quillon {
namespace {

constexpr int Faces = 20;

/// A round-cornered shape with smooth edges, brighter at the top.
Bitmap Shape(int width, int height, float corner, std::uint32_t red, std::uint32_t green, std::uint32_t blue) {
  Bitmap picture(width, height);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      float fromLeft = std::min(float(x), float(width - 1 - x)) + 0.5f,
            fromTop = std::min(float(y), float(height - 1 - y)) + 0.5f;
      // Zero except in the corner squares, where it is the distance to the centre of the rounding.
      // With a corner of 16, the outermost pixel is about 21.9 away and stays clear.
      float distance = std::hypot(std::max(0.f, corner - fromLeft), std::max(0.f, corner - fromTop));
      auto opacity = std::uint32_t(std::clamp(corner - distance + 0.5f, 0.f, 1.f) * 255);
      // Colours are multiplied with the opacity, and darken to about three quarters at the bottom.
      auto part = [&](std::uint32_t value) {
        return value * opacity / 255 * std::uint32_t(4 * height - y) / std::uint32_t(4 * height);
      };
      picture.Row(y)[x] = opacity << 24 | part(red) << 16 | part(green) << 8 | part(blue);
    }
  }
  return picture;
}

}  // namespace

DrawnBoard::DrawnBoard() {
  pictures_.push_back(Shape(Width, Height, 0.5f, 90, 180, 190));
  pictures_.push_back(Shape(80, 96, 16, 255, 250, 235));
  pictures_.push_back(Shape(120, 110, 24, 130, 90, 220));
  pictures_.push_back(Shape(18, 28, 6, 255, 255, 255));
  for (std::uint32_t face = 0; face < Faces; ++face) {
    pictures_.push_back(Shape(60, 58, 29, 255 - face * 9, 80 + face * 7, face * 12));
  }
}

std::vector<DrawnBoard::Quad> DrawnBoard::Quads(int frame) const {
  std::vector<Quad> quads{{Background, 0, 0}};
  for (int i = 0; i < Tiles; ++i) {
    // Tile 100 is in layer 1, column 4 and row 3, so it lies at left 380 and top 354.
    int layer = i / 75, column = i % 75 % 7, row = i % 75 / 7;
    int left = 40 + column * 80 + layer * 20, top = 150 + row * 72 - layer * 12;
    if (i >= Tiles - MovingTiles) {
      left += int(std::lround(30 * std::sin(float(frame + i) * 0.1f)));
      top += int(std::lround(20 * std::cos(float(frame + i) * 0.1f)));
    }
    quads.push_back({Tile, left, top});
    // The face follows its tile directly, so it is drawn over it and under later tiles.
    quads.push_back({FirstFace + std::size_t(i) % Faces, left + 10, top + 12});
  }
  for (int i = 0; i < 4; ++i) quads.push_back({Button, 40 + i * 175, 1140});
  for (int i = 0; i < 24; ++i) quads.push_back({Letter, 100 + i * 21, 40});
  return quads;
}

}  // namespace quillon
