#include "gameplay/board/TilePicture.h"

#include "engine/draw/ScaledPictures.h"

namespace quillon {

void TilePicture::Draw(Brush& brush) {
  SpriteLook look{.Tint = Tint.WithAlpha(Tint.a * brush.Alpha), .Clip = brush.Clip};
  if (Body) brush.Items.push_back(brush.Pictures.Draw(*Body, LocalBounds(), brush.ToPixels, look));
  if (!Face) return;
  Vec2 size = Face->Size * (FaceSize / std::max(Face->Size.x, Face->Size.y));
  brush.Items.push_back(brush.Pictures.Draw(*Face, {-size.x / 2, -size.y / 2, size.x, size.y}, brush.ToPixels, look));
}

}  // namespace quillon
