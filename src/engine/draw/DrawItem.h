#pragma once
#include "engine/core/Math.h"
#include "engine/draw/pixels/Bitmap.h"

namespace quillon {

/// Whole screen pixels, from the top left corner.
struct PixelRect {
  int Left = 0, Top = 0, Right = 0, Bottom = 0;

  /// The nearest whole pixels to a place on the screen, or to what can be on one.
  static PixelRect Nearest(const Rect& place) {
    // In this order, what is no number becomes 32768.
    auto whole = [](float pixel) { return int(std::round(std::max(-32768.f, std::min(32768.f, pixel)))); };
    return {whole(place.x), whole(place.y), whole(place.x + place.width), whole(place.y + place.height)};
  }

  constexpr int Width() const { return Right - Left; }
  constexpr int Height() const { return Bottom - Top; }
  constexpr bool IsEmpty() const { return Right <= Left || Bottom <= Top; }
  constexpr bool Contains(const PixelRect& other) const {
    return Left <= other.Left && Top <= other.Top && Right >= other.Right && Bottom >= other.Bottom;
  }
  constexpr PixelRect Intersection(const PixelRect& other) const {
    return {std::max(Left, other.Left), std::max(Top, other.Top), std::min(Right, other.Right),
            std::min(Bottom, other.Bottom)};
  }
  bool operator==(const PixelRect&) const = default;
};

/// Larger than any screen: the clip of what isn't clipped.
inline constexpr PixelRect Everywhere{-32768, -32768, 32768, 32768};

enum class Blend : std::uint8_t {
  Over,  ///< covers what lies below as far as it is opaque
  Add,   ///< adds its light: glows, sparks
};

/// One picture on the screen, the only thing that the renderer draws: sprites, letters, panels, particles and plain
/// colours (a picture of one white pixel) all come down to it. Items are drawn in the order of their list.
struct DrawItem {
  PixelView Picture;
  Affine Place;                 ///< from the picture's pixels to the screen's, both from the top left with y down
  Color Tint = White;           ///< multiplied with each pixel
  PixelRect Clip = Everywhere;  ///< nothing is drawn outside
  Blend Mode = Blend::Over;
};

}  // namespace quillon
