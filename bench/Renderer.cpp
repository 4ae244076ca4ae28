// The renderer by itself: what is between a list of pictures and the window, without objects, layouts or text.
#include <SDL.h>

#include <memory>
#include <stdexcept>

#include "Board.h"
#include "Measure.h"
#include "engine/draw/Compositor.h"

namespace quillon {
namespace {

struct Window {
  Window() : Handle(SDL_CreateWindow("bench", 0, 0, Board::Width, Board::Height, 0)) {
    if (!Handle) throw std::runtime_error(SDL_GetError());
  }
  ~Window() { SDL_DestroyWindow(Handle); }
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;

  SDL_Window* Handle;
};

/// Our own way: the list goes to the compositor, and the window shows what changed.
class OurBoard {
 public:
  OurBoard() {
    SDL_Surface* surface = SDL_GetWindowSurface(window_.Handle);
    compositor_.SetTarget({static_cast<std::uint32_t*>(surface->pixels), surface->w, surface->h, surface->pitch / 4});
    for (const Bitmap& picture : board_.Pictures()) views_.push_back(picture.View());
  }

  void Show(int frame) {
    items_.clear();
    for (const Board::Quad& quad : board_.Quads(frame)) {
      items_.push_back({views_[quad.Picture], Affine::Move({float(quad.Left), float(quad.Top)})});
    }
    rects_.clear();
    for (const PixelRect& rect : compositor_.Draw(items_)) {
      rects_.push_back({rect.Left, rect.Top, rect.Width(), rect.Height()});
    }
    if (!rects_.empty()) SDL_UpdateWindowSurfaceRects(window_.Handle, rects_.data(), int(rects_.size()));
  }

 private:
  Window window_;
  Board board_;
  Compositor compositor_;
  std::vector<PixelView> views_;
  std::vector<DrawItem> items_;
  std::vector<SDL_Rect> rects_;
};

/// The plain way: every frame draws everything. Of what SDL offers, the window's surface is the fastest without a GPU
/// (its software renderer ends in the same functions, and OpenGL has to be computed too), most of all with run-length
/// encoded pictures, which skip what is clear and copy what is opaque.
class PlainBoard {
 public:
  PlainBoard() {
    for (const Bitmap& picture : board_.Pictures()) {
      SDL_Surface* surface =
          SDL_CreateRGBSurfaceWithFormat(0, picture.Width(), picture.Height(), 32, SDL_PIXELFORMAT_ARGB8888);
      for (int y = 0; y < picture.Height(); ++y) {
        auto* row = reinterpret_cast<std::uint32_t*>(static_cast<char*>(surface->pixels) + y * surface->pitch);
        for (int x = 0; x < picture.Width(); ++x) row[x] = Straight(picture.Row(y)[x]);
      }
      SDL_SetSurfaceRLE(surface, SDL_TRUE);
      surfaces_.push_back(surface);
    }
    SDL_SetSurfaceRLE(surfaces_[0], SDL_FALSE);
    SDL_SetSurfaceBlendMode(surfaces_[0], SDL_BLENDMODE_NONE);
  }
  ~PlainBoard() {
    for (SDL_Surface* surface : surfaces_) SDL_FreeSurface(surface);
  }

  void Show(int frame) {
    SDL_Surface* screen = SDL_GetWindowSurface(window_.Handle);
    for (const Board::Quad& quad : board_.Quads(frame)) {
      SDL_Rect place{quad.Left, quad.Top, 0, 0};
      SDL_BlitSurface(surfaces_[quad.Picture], nullptr, screen, &place);
    }
    SDL_UpdateWindowSurface(window_.Handle);
  }

 private:
  /// SDL wants colours that are not multiplied with their opacity.
  static std::uint32_t Straight(std::uint32_t pixel) {
    std::uint32_t opacity = pixel >> 24, result = opacity << 24;
    for (int shift = 0; opacity > 0 && shift < 24; shift += 8) {
      result |= std::min(255u, (pixel >> shift & 255) * 255 / opacity) << shift;
    }
    return result;
  }

  Window window_;
  Board board_;
  std::vector<SDL_Surface*> surfaces_;
};

}  // namespace

Measure MeasureRenderer() {
  auto ours = std::make_shared<OurBoard>();
  auto plain = std::make_shared<PlainBoard>();
  return {"renderer", 1, [ours, frame = 0]() mutable { return TimeOf([&] { ours->Show(frame++); }); },
          [plain, frame = 0]() mutable { return TimeOf([&] { plain->Show(frame++); }); }};
}

}  // namespace quillon
