#pragma once
#include <SDL.h>

#include <stdexcept>

#include "DrawnBoard.h"

namespace quillon {

/// A window as large as a phone's screen, closed with this object.
struct BenchWindow {
  BenchWindow() : Handle(SDL_CreateWindow("bench", 0, 0, DrawnBoard::Width, DrawnBoard::Height, 0)) {
    if (!Handle) throw std::runtime_error(SDL_GetError());
  }
  ~BenchWindow() { SDL_DestroyWindow(Handle); }
  BenchWindow(const BenchWindow&) = delete;
  BenchWindow& operator=(const BenchWindow&) = delete;

  SDL_Window* Handle;
};

}  // namespace quillon
