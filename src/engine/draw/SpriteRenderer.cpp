/*
 * Draws a sprite centred on its object, by handing its rectangle and look to the brush's Pictures.
 */
#include "engine/draw/SpriteRenderer.h"

#include "engine/draw/ScaledPictures.h"
#include "engine/scene/Object.h"

namespace quillon {

Rect SpriteRenderer::LocalBounds() const {
  if (!Sprite) return {};
  // A picture of 200 by 100 units reaches from (-1, -0.5) to (1, 0.5).
  Vec2 size = SizeInPictureUnits() / UnitsToAWorldUnit;
  return {-size.x / 2, -size.y / 2, size.x, size.y};
}

void SpriteRenderer::Draw(Brush& brush) {
  if (!Sprite) return;
  SpriteLook look;
  look.Tint = Tint.WithAlpha(Tint.a * brush.Alpha);
  if (brush.Colors) look.Colors = *brush.Colors;
  look.Clip = brush.Clip;
  // In the picture's own units, which its borders are measured in.
  Vec2 size = SizeInPictureUnits();
  Rect over{-size.x / 2, -size.y / 2, size.x, size.y};
  Affine toPixels = brush.ToPixels * Affine::Stretch(Vec2{1, 1} / UnitsToAWorldUnit);
  brush.Items.push_back(brush.Pictures.Draw(*Sprite, over, toPixels, look));
}

// One rectangle among the object and its parents is enough: units are the picture's already there,
// so nothing is scaled.
Affine FromPictureUnits(const Object& object) {
  for (const Object* parent = &object; parent; parent = parent->Parent()) {
    if (parent->Place().HasRect()) return {};
  }
  return Affine::Stretch(Vec2{1, 1} / SpriteRenderer::UnitsToAWorldUnit);
}

}  // namespace quillon
