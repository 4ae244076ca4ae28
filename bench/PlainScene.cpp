/*
 * Turns recorded draw lists into surfaces that only need copying, and plays them in a circle.
 * AddFrame keeps what can be seen of each list and gets its surfaces from PictureOf, which makes
 * each look once. The quads point to surfaces that pictures_ owns, so nothing may be removed from
 * there while frames exist. At least one frame must be added before Show, which divides by their
 * number.
 */
#include "PlainScene.h"

#include <algorithm>

#include "PlainBoard.h"
#include "engine/draw/pixels/Raster.h"

namespace quillon {

SDL_Surface* PlainScene::PictureOf(const DrawItem& item, int width, int height) {
  const Color& tint = item.Tint;
  // A new look gets an empty entry here, and the reference lets the code below fill it.
  auto& surface = pictures_[{item.Picture.Pixels, width, height, tint.r, tint.g, tint.b, tint.a, item.Mode}];
  if (surface) return surface.get();
  Bitmap picture(width, height);
  const Affine stretch =
      Affine::Stretch({float(width) / float(item.Picture.Width), float(height) / float(item.Picture.Height)});
  Draw({item.Picture, stretch, tint}, TargetOf(picture), {0, 0, width, height});
  surface.reset(SurfaceOf(picture));
  const std::uint32_t* pixels = picture.Row(0);
  if (item.Mode == Blend::Add) {
    SDL_SetSurfaceBlendMode(surface.get(), SDL_BLENDMODE_ADD);
  } else if (std::all_of(pixels, pixels + width * height, [](std::uint32_t pixel) { return pixel >> 24 == 255; })) {
    SDL_SetSurfaceBlendMode(surface.get(), SDL_BLENDMODE_NONE);
  } else {
    SDL_SetSurfaceRLE(surface.get(), true);
  }
  return surface.get();
}

void PlainScene::AddFrame(std::span<const DrawItem> items) {
  const PixelRect screen{0, 0, DrawnBoard::Width, DrawnBoard::Height};
  std::vector<Quad>& quads = frames_.emplace_back();
  for (const DrawItem& item : items) {
    const PixelRect shown = BoundsOf(item).Intersection(screen);
    if (shown.IsEmpty()) continue;
    // What covers the whole screen makes everything recorded below it needless.
    if (Hides(item, screen)) quads.clear();
    const Affine& place = item.Place;
    const Vec2 size{float(item.Picture.Width), float(item.Picture.Height)}, middle = place * (size / 2);
    // What grows for a moment keeps its size; only what is much larger than its picture is stretched.
    const Vec2 drawn{size.x * Vec2{place.a, place.b}.Length(), size.y * Vec2{place.c, place.d}.Length()};
    // A picture 100 wide and drawn at 140 stays at 100, but at 160 it is made anew in that size.
    // One direction is enough to have both taken as drawn.
    const bool isStretched = std::abs(drawn.x / size.x - 1) > 0.5f || std::abs(drawn.y / size.y - 1) > 0.5f;
    const int width = std::max(1, int(std::lround(isStretched ? drawn.x : size.x)));
    const int height = std::max(1, int(std::lround(isStretched ? drawn.y : size.y)));
    quads.push_back(
        {PictureOf(item, width, height),
         {int(std::lround(middle.x - float(width) / 2)), int(std::lround(middle.y - float(height) / 2)), 0, 0},
         {shown.Left, shown.Top, shown.Width(), shown.Height()}});
  }
}

void PlainScene::Show(int frame) {
  for (SDL_Event event; SDL_PollEvent(&event);) continue;
  SDL_Surface* screen = SDL_GetWindowSurface(window_.Handle);
  // Each quad is copied because SDL writes the clipped rectangle back into the place it is given,
  // which would alter the recording.
  for (Quad quad : frames_[std::size_t(frame) % frames_.size()]) {
    SDL_SetClipRect(screen, &quad.Clip);
    SDL_BlitSurface(quad.Picture, nullptr, screen, &quad.Place);
  }
  SDL_UpdateWindowSurface(window_.Handle);
}

}  // namespace quillon
