/*
 * Crops a picture to its visible pixels and notes where they lie in its rectangle.
 */
#include "Picture.h"

#include <algorithm>

namespace quillon::art {
namespace {

Area VisiblePart(const Bitmap& pixels, Area area) {
  // Starts inside out, so that the first visible pixel sets all four sides. If there is none,
  // Right stays at or below Left.
  Area seen{area.Right, area.Bottom, area.Left, area.Top};
  for (int y = area.Top; y < area.Bottom; ++y) {
    for (int x = area.Left; x < area.Right; ++x) {
      if (pixels.Row(y)[x] >> 24 == 0) continue;
      seen = {std::min(seen.Left, x), std::min(seen.Top, y), std::max(seen.Right, x + 1), std::max(seen.Bottom, y + 1)};
    }
  }
  return seen;
}

}  // namespace

void TakePixels(Picture& picture, const Bitmap& from, Area area, Rect window) {
  Area seen = VisiblePart(from, area);
  if (seen.Right <= seen.Left) return;

  picture.Pixels = Bitmap(seen.Right - seen.Left, seen.Bottom - seen.Top);
  for (int y = seen.Top; y < seen.Bottom; ++y)
    std::copy_n(from.Row(y) + seen.Left, picture.Pixels.Width(), picture.Pixels.Row(y - seen.Top));
  picture.Size = window.Size();
  // Turns y upwards: in a window 100 units high that starts at 0, pixels ending at row 160 with a
  // density of 2 begin 20 units above the bottom.
  picture.DrawnFrom = {float(seen.Left) / picture.PixelsPerUnit - window.x,
                       window.y + window.height - float(seen.Bottom) / picture.PixelsPerUnit};
}

}  // namespace quillon::art
