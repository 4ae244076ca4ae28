/*
 * Shows the board by copying surfaces onto the window's own surface. The constructor converts the
 * pictures once and in their order, so a quad's index finds its surface. Show draws all quads,
 * lowest first, and leaves it to ShowAgain to empty the event queue and present the result.
 */
#include "PlainBoard.h"

#include <algorithm>

namespace quillon {
namespace {

/// SDL wants colours that are not multiplied with their opacity.
std::uint32_t Straight(std::uint32_t pixel) {
  std::uint32_t opacity = pixel >> 24, result = opacity << 24;
  // Divides the opacity out again: a value of 64 at opacity 128 becomes 127. Clear pixels skip the
  // loop, which would divide by zero, and the limit of 255 keeps a colour from spilling into the
  // next one.
  for (int shift = 0; opacity > 0 && shift < 24; shift += 8) {
    result |= std::min(255u, (pixel >> shift & 255) * 255 / opacity) << shift;
  }
  return result;
}

}  // namespace

SDL_Surface* SurfaceOf(const Bitmap& picture) {
  SDL_Surface* surface =
      SDL_CreateRGBSurfaceWithFormat(0, picture.Width(), picture.Height(), 32, SDL_PIXELFORMAT_ARGB8888);
  if (!surface) throw std::runtime_error(SDL_GetError());
  for (int y = 0; y < picture.Height(); ++y) {
    // The pitch counts bytes and may be larger than the row's pixels need.
    auto* row = reinterpret_cast<std::uint32_t*>(static_cast<char*>(surface->pixels) + y * surface->pitch);
    std::transform(picture.Row(y), picture.Row(y) + picture.Width(), row, Straight);
  }
  return surface;
}

PlainBoard::PlainBoard() {
  for (const Bitmap& picture : board_.Pictures()) {
    surfaces_.push_back(SurfaceOf(picture));
    bool isBackground = surfaces_.size() == 1;
    SDL_SetSurfaceRLE(surfaces_.back(), !isBackground);
    // The background is opaque and covers the screen, so it simply overwrites the last frame.
    if (isBackground) SDL_SetSurfaceBlendMode(surfaces_.back(), SDL_BLENDMODE_NONE);
  }
}

PlainBoard::~PlainBoard() {
  for (SDL_Surface* surface : surfaces_) SDL_FreeSurface(surface);
}

void PlainBoard::Show(int frame) {
  SDL_Surface* screen = SDL_GetWindowSurface(window_.Handle);
  for (const DrawnBoard::Quad& quad : board_.Quads(frame)) {
    SDL_Rect place{quad.Left, quad.Top, 0, 0};
    SDL_BlitSurface(surfaces_[quad.Picture], nullptr, screen, &place);
  }
  ShowAgain();
}

void PlainBoard::ShowAgain() {
  for (SDL_Event event; SDL_PollEvent(&event);) continue;
  SDL_UpdateWindowSurface(window_.Handle);
}

}  // namespace quillon
