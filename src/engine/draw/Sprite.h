#pragma once
#include <string>

#include "engine/core/Math.h"
#include "engine/draw/pixels/Bitmap.h"

namespace quillon {

/// The outer strips of a picture that keep their size when it is stretched, in units.
struct SpriteBorder {
  float Left = 0, Bottom = 0, Right = 0, Top = 0;

  bool IsEmpty() const { return Left <= 0 && Bottom <= 0 && Right <= 0 && Top <= 0; }
  bool operator==(const SpriteBorder&) const = default;
};

/// A picture that can be placed in the world: a rectangle that layouts count with, and pixels that lie in and around
/// it. Empty margins have no pixels; a shadow reaches out past the rectangle, so that a button with one is as large as
/// the finger's target.
struct Sprite {
  std::string Name;
  Vec2 Size;            ///< in units
  Rect Drawn;           ///< where the pixels lie, in units from the lower left corner of the rectangle
  SpriteBorder Border;  ///< measured from the edges of the rectangle, not of the pixels
  PixelView Pixels;
  float PixelsPerUnit = 1;
};

}  // namespace quillon
