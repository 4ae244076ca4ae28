#pragma once
#include "engine/core/Math.h"
#include "engine/draw/Bitmap.h"

namespace quillon {

/// Whole screen pixels, from the top left corner.
struct PixelRect {
  int Left = 0, Top = 0, Right = 0, Bottom = 0;

  bool IsEmpty() const { return Right <= Left || Bottom <= Top; }
  bool operator==(const PixelRect&) const = default;
};

enum class Blend : std::uint8_t {
  Over,  ///< covers what lies below as far as it is opaque
  Add,   ///< adds its light: glows, sparks
};

/// One picture on the screen, the only thing that the renderer draws: sprites, letters, panels, particles and plain
/// colours (a picture of one white pixel) all come down to it. Items are drawn in the order of their list.
struct DrawItem {
  PixelView Picture;
  Affine Place;        ///< from the picture's pixels to the screen's, both from the top left with y down
  Color Tint = White;  ///< multiplied with each pixel
  PixelRect Clip;      ///< nothing is drawn outside
  Blend Mode = Blend::Over;
};

}  // namespace quillon
