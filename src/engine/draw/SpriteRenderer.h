#pragma once
#include "engine/draw/Art.h"
#include "engine/draw/Drawable.h"

namespace quillon {

/// A picture that stands in the world, centred on its object. A hundred of a picture's units are one of the world's.
class SpriteRenderer : public Drawable {
 public:
  static constexpr float UnitsToAWorldUnit = 100;

  SpriteRef Sprite;
  Vec2 Size;  ///< in units of the world; none for the picture's own size
  using Members = Fields<Drawable::Members, Field<&SpriteRenderer::Sprite>, Field<&SpriteRenderer::Size>>;

  void Draw(Brush& brush) override;
  Rect LocalBounds() const override;

 private:
  Vec2 SizeInPictureUnits() const { return Size == Vec2{} ? Sprite->Size : Size * UnitsToAWorldUnit; }
};

/// From the units of pictures to an object's own. Canvases count in the same ones.
Affine FromPictureUnits(const Object& object);

}  // namespace quillon
