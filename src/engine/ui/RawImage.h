#pragma once
#include "engine/draw/Art.h"
#include "engine/draw/Drawable.h"

namespace quillon {

/// Shows a part of a picture, which can be moved: past its edges the picture begins anew, so that a small one covers a
/// whole wall, or runs by for ever.
class RawImage : public Drawable {
 public:
  SpriteRef Sprite;
  Rect Part{0, 0, 1, 1};  ///< in widths and heights of the picture, from its lower left corner
  using Members = Fields<Drawable::Members, Field<&RawImage::Sprite>, Field<&RawImage::Part>>;

  RawImage() { TakesTaps = true; }

  void Draw(Brush& brush) override;
};

}  // namespace quillon
