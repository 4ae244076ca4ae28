/*
 * Paints the two colours into a strip one pixel wide and 256 high, then stretches it over the
 * rectangle. Draw paints anew only when there are no pixels yet or a colour has changed.
 */
#include "engine/ui/GradientImage.h"

#include "engine/draw/ScaledPictures.h"
#include "engine/scene/Object.h"

namespace quillon {

void GradientImage::Paint() {
  constexpr int Steps = 256;
  pixels_ = Bitmap(1, Steps);
  for (int y = 0; y < Steps; ++y) {
    Color color = Lerp(Upper, Lower, float(y) / (Steps - 1));
    // Colours are multiplied by their alpha: full red at alpha 0.5 gives 128 for both.
    auto part = [](float value) { return std::uint32_t(AsShare(value) * 255 + 0.5f); };
    *pixels_.Row(y) =
        part(color.a) << 24 | part(color.r * color.a) << 16 | part(color.g * color.a) << 8 | part(color.b * color.a);
  }
  picture_.Size = {1, 1};
  picture_.Drawn = {0, 0, 1, 1};
  picture_.Pixels = pixels_.View();
  paintedUpper_ = Upper;
  paintedLower_ = Lower;
}

void GradientImage::Draw(Brush& brush) {
  if (!picture_.Pixels.Pixels || Upper != paintedUpper_ || Lower != paintedLower_) Paint();
  SpriteLook look;
  look.Tint = Tint.WithAlpha(Tint.a * brush.Alpha);
  look.Clip = brush.Clip;
  brush.Items.push_back(brush.Pictures.Draw(picture_, Place().LocalRect(), brush.ToPixels, look));
}

}  // namespace quillon
