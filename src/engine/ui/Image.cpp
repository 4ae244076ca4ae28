/*
 * Draws a sprite, or a plain colour without one, into the rectangle. Straight gauges go one of two
 * ways: plain colours and sprites with borders get a shorter rectangle from Filled, while other
 * sprites keep theirs and hand the share to the brush. Clipping cuts off what sticks out of the
 * filled part.
 */
#include "engine/ui/Image.h"

#include "engine/scene/Object.h"

namespace quillon {

void Image::SetNativeSize() {
  if (Sprite) Place().SetSize(Sprite->Size);
}

// Pictures with borders ask for just their two ends along the axis, others for their whole size
// but with a least of 0.
LayoutSize Image::SizeAlong(Axis axis) const {
  if (!Sprite) return {};
  if (Sprite->Border.IsEmpty()) return {0, Along(axis, Sprite->Size), 0};
  const SpriteBorder& border = Sprite->Border;
  float ends = axis == Axis::Across ? border.Left + border.Right : border.Top + border.Bottom;
  return {ends, ends, 0};
}

Rect Image::Filled(Rect whole) const {
  float share = AsShare(FillAmount);
  // The start moves before the width shrinks: at 0.3 of a width of 100, x goes up by 70 and the
  // width becomes 30.
  if (Fill == FillFrom::Right) whole.x += whole.width * (1 - share);
  if (Fill == FillFrom::Top) whole.y += whole.height * (1 - share);
  if (Fill == FillFrom::Left || Fill == FillFrom::Right) whole.width *= share;
  if (Fill == FillFrom::Bottom || Fill == FillFrom::Top) whole.height *= share;
  return whole;
}

/// Where a gauge's picture lies. It has room for both of its round ends, which are small in a slim gauge: squeezed,
/// they would stick out.
static Rect RoomForEnds(const Image& gauge, const Rect& whole, const Rect& filled) {
  const Axis axis = gauge.Fill == FillFrom::Left || gauge.Fill == FillFrom::Right ? Axis::Across : Axis::Down;
  const Axis other = axis == Axis::Across ? Axis::Down : Axis::Across;
  Vec2 low = filled.Low(), size = filled.Size();
  // Borders that add up to 40 each way are halved in a gauge of 100 by 20, so the ends need 20.
  // Filled to 10, the rectangle grows by 10, away from the side it fills from.
  const float slimness = std::min(Along(other, whole.Size()) / std::max(gauge.SizeAlong(other).Least, 1.f), 1.f);
  const float room = std::min(gauge.SizeAlong(axis).Least * slimness, Along(axis, whole.Size()));
  const float more = std::max(0.f, room - Along(axis, size));
  Along(axis, size) += more;
  if (gauge.Fill == FillFrom::Right || gauge.Fill == FillFrom::Top) Along(axis, low) -= more;
  return {low.x, low.y, size.x, size.y};
}

void Image::Draw(Brush& brush) {
  Rect over = Place().LocalRect();
  Color tint = Tint.WithAlpha(Tint.a * brush.Alpha);
  const bool isStraightGauge = Fill != FillFrom::Whole && Fill != FillFrom::Clockwise;
  const bool getsShorter = isStraightGauge && (!Sprite || !Sprite->Border.IsEmpty());
  const Rect filled = getsShorter ? Filled(over) : over;
  if (filled.IsEmpty()) return;
  if (!Sprite) {
    brush.Items.push_back(ScaledPictures::Draw(tint, filled, brush.ToPixels, brush.Clip));
    brush.Items.back().Mode = Blending;
    return;
  }
  SpriteLook look{.Tint = tint, .Clip = brush.Clip, .Mode = Blending, .RestingScale = brush.RestingScale};
  if (getsShorter) over = RoomForEnds(*this, over, filled);
  if (Covers || over != filled) {
    look.Clip = look.Clip.Intersection(PixelRect::Nearest(brush.ToPixels.BoundsOf(filled)));
  }
  if (KeepsAspect || Covers) {
    float across = over.width / Sprite->Size.x, up = over.height / Sprite->Size.y;
    // In a rectangle of 200 by 100, a square picture of 100 keeps its size, or is doubled to cover
    // it; Covers wins if both are set.
    Vec2 size = Sprite->Size * (Covers ? std::max(across, up) : std::min(across, up));
    Vec2 low = over.Center() - size / 2;
    over = {low.x, low.y, size.x, size.y};
  }
  if (brush.Colors) look.Colors = *brush.Colors;
  if (!getsShorter) {
    look.Fill = Fill;
    look.FillShare = FillAmount;
  }
  brush.Items.push_back(brush.Pictures.Draw(*Sprite, over, brush.ToPixels, look));
}

}  // namespace quillon
