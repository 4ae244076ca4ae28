#pragma once
#include <string>

#include "engine/draw/Sprite.h"
#include "engine/draw/pixels/Bitmap.h"

namespace quillon::art {

/// A finished picture on its way into the atlas: as a Sprite, but with pixels of its own.
struct Picture {
  std::string Name;
  Vec2 Size{};
  Vec2 DrawnFrom{};  ///< lower left corner of the pixels, from the lower left corner of the picture
  SpriteBorder Border{};
  float PixelsPerUnit = 1;
  Bitmap Pixels{};
  std::uint32_t Source = 0;  ///< the stamp of its drawing, if it has one
};

/// Whole pixels of a picture, from the top left corner.
struct Area {
  int Left = 0, Top = 0, Right = 0, Bottom = 0;
};

/// Copies the part of the area that is not fully transparent into the picture. `window` is the place of the picture's
/// rectangle in units from the top left corner of the pixels. A picture without any visible pixel stays empty.
void TakePixels(Picture& picture, const Bitmap& from, Area area, Rect window);

}  // namespace quillon::art
