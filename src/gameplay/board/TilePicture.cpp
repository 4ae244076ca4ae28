/*
 * Draws a tile as a body with a face centred on it, and can cut the face to the shape of a mask.
 * The cut is made on the processor at the first drawing that needs it, and is kept until the face
 * or the mask changes.
 */
#include "gameplay/board/TilePicture.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/ScaledPictures.h"
#include "engine/draw/SpriteRenderer.h"

namespace quillon {
namespace {

/// Where the pixels of a picture lie when it is laid over a rectangle.
Rect PixelsOver(const Sprite& picture, const Rect& over) {
  // Drawn is measured in the picture's own units and scaled along with it: if it spans 10 to 60 of
  // a width of 100, it covers 0.1 to 0.6 of a rectangle one unit wide.
  const Vec2 scale{over.width / picture.Size.x, over.height / picture.Size.y};
  return Rect::FromCorners(over.Low() + picture.Drawn.Low() * scale, over.Low() + picture.Drawn.High() * scale);
}

/// How much shows at a point, from 0 to 256. A mask is a shape: glass lets as much through as wood, and only its
/// faintest rim less.
std::uint32_t ShareAt(const PixelView& mask, const Rect& place, Vec2 point) {
  const int x = int(std::floor((point.x - place.x) / place.width * float(mask.Width)));
  const int y = int(std::floor((place.High().y - point.y) / place.height * float(mask.Height)));
  if (x < 0 || y < 0 || x >= mask.Width || y >= mask.Height) return 0;
  // An alpha of 64 or more counts as full, 256; an alpha of 20 gives 80. CutToShape relies on the
  // limit, as a larger share would overflow its products.
  return std::min((mask.Row(y)[x] >> 24) * 4, 256u);
}

Bitmap CutToShape(const PixelView& picture, const Rect& place, const PixelView& mask, const Rect& maskPlace) {
  Bitmap cut(picture.Width, picture.Height);
  for (int y = 0; y < picture.Height; y++) {
    for (int x = 0; x < picture.Width; x++) {
      // Takes the middle of each pixel. Rows run downwards while y of the world grows upwards,
      // hence the subtraction from the upper edge.
      const Vec2 point{place.x + (float(x) + 0.5f) / float(picture.Width) * place.width,
                       place.High().y - (float(y) + 0.5f) / float(picture.Height) * place.height};
      const std::uint32_t share = ShareAt(mask, maskPlace, point), pixel = picture.Row(y)[x];
      // Scales two channels per multiplication, with a gap of eight bits between them for the
      // product. A share of 256 leaves the pixel as it was, 128 halves all four channels, alpha
      // included.
      cut.Row(y)[x] = ((pixel & 0xFF00FF) * share >> 8 & 0xFF00FF) | ((pixel >> 8 & 0xFF00FF) * share & 0xFF00FF00);
    }
  }
  return cut;
}

}  // namespace

void TilePicture::SetFaceMask(SpriteRef mask, Vec2 middle) {
  mask_ = mask;
  maskMiddle_ = middle;
  // ShownFace compares only the face, so a new mask has to discard the old cut here.
  cut_.reset();
}

const Sprite& TilePicture::ShownFace(const Rect& over) {
  if (!mask_) return *Face;
  if (cut_ && cut_->Of == Face) return cut_->Picture;
  const Vec2 reach = mask_->Size / SpriteRenderer::UnitsToAWorldUnit / 2;
  const Rect maskPlace = PixelsOver(*mask_, Rect::FromCorners(maskMiddle_ - reach, maskMiddle_ + reach));
  cut_ = {Face, CutToShape(Face->Pixels, PixelsOver(*Face, over), mask_->Pixels, maskPlace), *Face};
  // The copied sprite still points to the uncut pixels. It is redirected only now, when the bitmap
  // has reached its final place inside cut_.
  cut_->Picture.Pixels = cut_->Pixels.View();
  return cut_->Picture;
}

void TilePicture::Draw(Brush& brush) {
  SpriteLook look{.Tint = Tint.WithAlpha(Tint.a * brush.Alpha), .Clip = brush.Clip};
  if (Body) brush.Items.push_back(brush.Pictures.Draw(*Body, LocalBounds(), brush.ToPixels, look));
  if (!Face) return;
  // The longer side becomes FaceSize and the other keeps its proportion: 200 by 100 gives 0.82 by
  // 0.41.
  const Vec2 size = Face->Size * (FaceSize / std::max(Face->Size.x, Face->Size.y));
  const Rect over{-size.x / 2, -size.y / 2, size.x, size.y};
  brush.Items.push_back(brush.Pictures.Draw(ShownFace(over), over, brush.ToPixels, look));
}

}  // namespace quillon
