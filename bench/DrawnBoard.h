#pragma once
#include <vector>

#include "engine/draw/DrawItem.h"
#include "engine/draw/pixels/Bitmap.h"

namespace quillon {

/// A board like the game's, for programs that only draw: 300 tiles of two parts under a heads-up display, 50 of them on
/// the move. All pictures have the size at which they are drawn.
class DrawnBoard {
 public:
  static constexpr int Width = 720, Height = 1280;
  static constexpr int Tiles = 300, MovingTiles = 50;
  /// The pictures, of which the last ones are faces.
  enum : std::size_t { Background, Tile, Button, Letter, FirstFace };

  struct Quad {
    std::size_t Picture;
    int Left, Top;
  };

  DrawnBoard();

  const std::vector<Bitmap>& Pictures() const { return pictures_; }
  /// What is seen in a frame, the first one lowest. It fills the screen.
  std::vector<Quad> Quads(int frame) const;

 private:
  std::vector<Bitmap> pictures_;
};

}  // namespace quillon
