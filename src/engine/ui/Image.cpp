#include "engine/ui/Image.h"

#include "engine/scene/Object.h"

namespace quillon {

void Image::SetNativeSize() {
  if (Sprite) Place().SetSize(Sprite->Size);
}

LayoutSize Image::SizeAlong(Axis axis) const {
  if (!Sprite) return {};
  if (Sprite->Border.IsEmpty()) return {0, Along(axis, Sprite->Size), 0};
  const SpriteBorder& border = Sprite->Border;
  float ends = axis == Axis::Across ? border.Left + border.Right : border.Top + border.Bottom;
  return {ends, ends, 0};
}

void Image::Draw(Brush& brush) {
  Rect over = Place().LocalRect();
  if (over.IsEmpty()) return;
  if (!Sprite) return DrawColor(brush, over);
  if (KeepsAspect) {
    Vec2 size = Sprite->Size * std::min(over.width / Sprite->Size.x, over.height / Sprite->Size.y);
    Vec2 low = over.Center() - size / 2;
    over = {low.x, low.y, size.x, size.y};
  }
  SpriteLook look;
  look.Tint = Tint.WithAlpha(Tint.a * brush.Alpha);
  if (brush.Colors) look.Colors = *brush.Colors;
  look.Fill = Fill;
  look.FillShare = FillAmount;
  look.Clip = brush.Clip;
  look.Mode = Blending;
  brush.Items.push_back(brush.Pictures.Draw(*Sprite, over, brush.ToPixels, look));
}

void Image::DrawColor(Brush& brush, Rect over) const {
  float share = std::clamp(FillAmount, 0.f, 1.f);
  if (Fill == FillFrom::Right) over.x += over.width * (1 - share);
  if (Fill == FillFrom::Top) over.y += over.height * (1 - share);
  if (Fill == FillFrom::Left || Fill == FillFrom::Right) over.width *= share;
  if (Fill == FillFrom::Bottom || Fill == FillFrom::Top) over.height *= share;
  DrawItem item = ScaledPictures::Draw(Tint.WithAlpha(Tint.a * brush.Alpha), over, brush.ToPixels, brush.Clip);
  item.Mode = Blending;
  brush.Items.push_back(item);
}

}  // namespace quillon
