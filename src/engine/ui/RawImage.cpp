/*
 * Covers a rectangle with copies of a sprite. It finds the size of one whole copy and where the
 * first one starts, adds a draw item for each, and leaves it to the clip to cut what sticks out.
 */
#include "engine/ui/RawImage.h"

#include "engine/draw/ScaledPictures.h"
#include "engine/scene/Object.h"

namespace quillon {

void RawImage::Draw(Brush& brush) {
  constexpr float MostRepeats = 100;  // in each direction; more can't be told apart
  Rect over = Place().LocalRect();
  if (!Sprite || over.IsEmpty() || Part.IsEmpty() || Part.width > MostRepeats || Part.height > MostRepeats) return;
  SpriteLook look;
  look.Tint = Tint.WithAlpha(Tint.a * brush.Alpha);
  if (brush.Colors) look.Colors = *brush.Colors;
  look.Clip = brush.Clip.Intersection(PixelRect::Nearest(brush.ToPixels.BoundsOf(over)));

  // With `Part` {0.25, 0, 2, 1} over a width of 200 a copy is 100 wide, and three of them start at
  // -25, 75 and 175.
  Vec2 size = {over.width / Part.width, over.height / Part.height};
  // `floor` keeps this from 0 up to 1 for negative parts too: -0.25 becomes 0.75.
  Vec2 start{Part.x - std::floor(Part.x), Part.y - std::floor(Part.y)};
  for (float row = 0; row < start.y + Part.height; ++row) {
    for (float column = 0; column < start.x + Part.width; ++column) {
      Vec2 corner = over.Low() + (Vec2{column, row} - start) * size;
      brush.Items.push_back(brush.Pictures.Draw(*Sprite, {corner.x, corner.y, size.x, size.y}, brush.ToPixels, look));
    }
  }
}

}  // namespace quillon
