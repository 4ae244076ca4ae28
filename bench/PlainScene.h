#pragma once
#include <map>
#include <memory>
#include <span>
#include <tuple>
#include <vector>

#include "BenchWindow.h"
#include "engine/draw/DrawItem.h"

namespace quillon {

/// The shortest program that shows frames of the game with SDL alone: every frame draws every picture that can be seen,
/// each made ready in its size and colour. What is turned or between two pixels stands upright on the nearest ones.
class PlainScene {
 public:
  /// One more frame, with the first item lowest.
  void AddFrame(std::span<const DrawItem> items);
  void Show(int frame);

 private:
  struct FreeSurface {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
  };
  struct Quad {
    SDL_Surface* Picture;
    SDL_Rect Place, Clip;
  };
  using Look = std::tuple<const std::uint32_t*, int, int, float, float, float, float, Blend>;

  SDL_Surface* PictureOf(const DrawItem& item, int width, int height);

  BenchWindow window_;
  std::map<Look, std::unique_ptr<SDL_Surface, FreeSurface>> pictures_;
  std::vector<std::vector<Quad>> frames_;
};

}  // namespace quillon
