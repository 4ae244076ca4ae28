#pragma once
#include <vector>

#include "BenchWindow.h"

namespace quillon {

/// A copy of a picture for SDL.
SDL_Surface* SurfaceOf(const Bitmap& picture);

/// The shortest program that shows the board with SDL alone: every frame draws everything.
///
/// Of what SDL offers, the window's surface is the fastest without a GPU: its software renderer ends in the same
/// functions, and OpenGL has to be computed too. Run-length encoded pictures skip what is clear and copy what is
/// opaque.
class PlainBoard {
 public:
  PlainBoard();
  ~PlainBoard();
  PlainBoard(const PlainBoard&) = delete;
  PlainBoard& operator=(const PlainBoard&) = delete;

  void Show(int frame);
  /// The same picture once more.
  void ShowAgain();

 private:
  BenchWindow window_;
  DrawnBoard board_;
  std::vector<SDL_Surface*> surfaces_;
};

}  // namespace quillon
