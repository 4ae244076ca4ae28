// Starts, opens a window as large as a phone's screen, shows a frame and ends.
#include <SDL.h>

int main(int, char*[]) {
  SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
  if (SDL_Init(SDL_INIT_VIDEO) != 0) return 1;
  SDL_Window* window = SDL_CreateWindow("plain", 0, 0, 720, 1280, 0);
  SDL_Surface* surface = window ? SDL_GetWindowSurface(window) : nullptr;
  if (!surface) return 1;
  SDL_FillRect(surface, nullptr, 0x5AB4BE);
  SDL_UpdateWindowSurface(window);
  SDL_Quit();
  return 0;
}
