#pragma once
#include "engine/draw/DrawItem.h"

namespace quillon {

/// Pixels that are drawn into, kept by somebody else: a window's surface or a bitmap. Laid out as in PixelView.
struct PixelTarget {
  std::uint32_t* Pixels = nullptr;
  int Width = 0;
  int Height = 0;
  int Stride = 0;  ///< pixels from one row to the next

  std::uint32_t* Row(int y) const { return Pixels + std::ptrdiff_t(y) * Stride; }
  PixelRect Area() const { return {0, 0, Width, Height}; }
  bool operator==(const PixelTarget&) const = default;
};

inline PixelTarget TargetOf(Bitmap& bitmap) { return {bitmap.Row(0), bitmap.Width(), bitmap.Height(), bitmap.Width()}; }

/// Whether each of the picture's pixels falls on exactly one of the screen's, so that it can be taken over as it is.
bool IsPixelForPixel(const DrawItem& item);

/// The pixels that an item can touch.
PixelRect BoundsOf(const DrawItem& item);

/// Whether nothing of what lies below the item can be seen in the area.
bool Hides(const DrawItem& item, PixelRect area);

/// Draws an item as far as it lies in the area, which must lie in the target. Each pixel's result depends on nothing
/// but the item and the pixel, so a picture drawn in pieces is the same as one drawn at once.
///
/// Upright plain colours end on whole pixels, so that touching ones leave no seam; all else has smooth edges.
void Draw(const DrawItem& item, const PixelTarget& target, PixelRect area);

}  // namespace quillon
