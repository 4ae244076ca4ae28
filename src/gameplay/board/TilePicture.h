#pragma once
#include <optional>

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

  /// From now on the face shows only where a picture lies, which has its middle at that point of the tile. None for all
  /// of it.
  void SetFaceMask(SpriteRef mask, Vec2 middle = {});

  void Draw(Brush& brush) override;
  Rect LocalBounds() const override { return {-0.5f, -0.5f, 1, 1}; }

 private:
  /// What the mask leaves of a face.
  struct CutFace {
    SpriteRef Of;
    Bitmap Pixels;
    Sprite Picture;
  };
  const Sprite& ShownFace(const Rect& over);

  SpriteRef mask_;
  Vec2 maskMiddle_;
  std::optional<CutFace> cut_;
};

}  // namespace quillon
