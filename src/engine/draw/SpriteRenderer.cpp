#include "engine/draw/SpriteRenderer.h"

#include "engine/draw/ScaledPictures.h"

namespace quillon {

Rect SpriteRenderer::LocalBounds() const {
  if (!Sprite) return {};
  Vec2 size = Sprite->Size / UnitsToAWorldUnit;
  return {-size.x / 2, -size.y / 2, size.x, size.y};
}

void SpriteRenderer::Draw(Brush& brush) {
  if (!Sprite) return;
  SpriteLook look;
  look.Tint = Tint.WithAlpha(Tint.a * brush.Alpha);
  look.Clip = brush.Clip;
  brush.Items.push_back(brush.Pictures.Draw(*Sprite, LocalBounds(), brush.ToPixels, look));
}

}  // namespace quillon
