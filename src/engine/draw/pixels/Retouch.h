#pragma once
#include "engine/draw/pixels/Bitmap.h"

namespace quillon {

/// How one direction of a picture is stretched: its ends from their length in the picture to one of their own, the
/// middle to what remains. Without ends all of it is stretched evenly. All in pixels.
struct Stretching {
  int Size = 0;              ///< of the new picture
  float Start = 0, End = 0;  ///< lengths of the ends in the old picture
  float NewStart = 0, NewEnd = 0;
};

/// A smaller or larger picture, smooth and sharp.
Bitmap Resized(const PixelView& picture, const Stretching& across, const Stretching& down);
/// The same a few rows at a time, into a picture of the new size.
void ResizeRows(const PixelView& picture, const Stretching& across, const Stretching& down, int top, int bottom,
                Bitmap& result);
inline Bitmap Resized(const PixelView& picture, int width, int height) {
  return Resized(picture, {.Size = width}, {.Size = height});
}

/// Other colours for a picture: all hues turned, then paler or greyer, then brighter or darker.
struct Recoloring {
  float HueDegrees = 0;
  float Saturation = 1;  ///< 0 is grey
  float Value = 1;       ///< 0 is black

  bool operator==(const Recoloring&) const = default;
};

void RecolorRows(Bitmap& picture, const Recoloring& recoloring, int top, int bottom);

/// Leaves of a picture what a clock's hand has passed, which starts at the top and goes round once: share 0 to 1.
void CutSector(Bitmap& picture, float share);

}  // namespace quillon
