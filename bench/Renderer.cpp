// The renderer by itself: what is between a list of pictures and the window, without objects, layouts or text.
#include <memory>

#include "Measure.h"
#include "PlainBoard.h"
#include "engine/draw/pixels/Compositor.h"

namespace quillon {
namespace {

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
    for (const DrawnBoard::Quad& quad : board_.Quads(frame)) {
      items_.push_back({views_[quad.Picture], Affine::Move({float(quad.Left), float(quad.Top)})});
    }
    rects_.clear();
    for (const PixelRect& rect : compositor_.Draw(items_)) {
      rects_.push_back({rect.Left, rect.Top, rect.Width(), rect.Height()});
    }
    if (!rects_.empty()) SDL_UpdateWindowSurfaceRects(window_.Handle, rects_.data(), int(rects_.size()));
  }

 private:
  BenchWindow window_;
  DrawnBoard board_;
  Compositor compositor_;
  std::vector<PixelView> views_;
  std::vector<DrawItem> items_;
  std::vector<SDL_Rect> rects_;
};

}  // namespace

Measure MeasureRenderer() {
  auto ours = std::make_shared<OurBoard>();
  auto plain = std::make_shared<PlainBoard>();
  return {1, [ours, frame = 0]() mutable { return TimeOf([&] { ours->Show(frame++); }); },
          [plain, frame = 0]() mutable { return TimeOf([&] { plain->Show(frame++); }); }};
}

}  // namespace quillon
