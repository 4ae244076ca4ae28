#pragma once
#include "engine/draw/Art.h"
#include "engine/draw/Drawable.h"

namespace quillon {

/// A picture that stands in the world, centred on its object. A hundred of a picture's units are one of the world's.
class SpriteRenderer : public Drawable {
 public:
  static constexpr float UnitsToAWorldUnit = 100;

  SpriteRef Sprite;
  using Members = Fields<Drawable::Members, Field<&SpriteRenderer::Sprite>>;

  void Draw(Brush& brush) override;
  Rect LocalBounds() const override;
};

/// From the units of pictures to an object's own. Canvases count in the same ones.
Affine FromPictureUnits(const Object& object);

}  // namespace quillon
