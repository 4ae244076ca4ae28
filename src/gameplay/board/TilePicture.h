#pragma once
#include "engine/draw/Art.h"
#include "engine/draw/Drawable.h"
#include "gameplay/board/TileLook.h"

namespace quillon {

/// A tile as one sees it: its face on its body. It is one unit of the world wide; its lower edge hangs out below.
class TilePicture : public Drawable {
 public:
  SpriteRef Body;
  SpriteRef Face;
  float FaceSize = TileFaceSize;
  using Members =
      Fields<Drawable::Members, Field<&TilePicture::Body>, Field<&TilePicture::Face>, Field<&TilePicture::FaceSize>>;

  void Draw(Brush& brush) override;
  Rect LocalBounds() const override { return {-0.5f, -0.5f, 1, 1}; }
};

}  // namespace quillon
