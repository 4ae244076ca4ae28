// From the start of the program to its first frame, and out again.
#include <SDL.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <memory>
#include <stdexcept>
#include <vector>

#include "DrawnBoard.h"
#include "Measure.h"

namespace quillon {
namespace {

void RunProgram(std::vector<std::string> words) {
  std::vector<char*> arguments;
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  pid_t program;
  int status = -1;
  if (posix_spawn(&program, arguments[0], nullptr, nullptr, arguments.data(), environ) != 0 ||
      waitpid(program, &status, 0) < 0 || status != 0) {
    throw std::runtime_error(words[0] + " did not run");
  }
}

/// A folder for the player's data that ends with the measure.
struct Folder {
  Folder() : Path(std::filesystem::temp_directory_path() / ("quillon-bench-" + std::to_string(getpid()))) {}
  ~Folder() { std::filesystem::remove_all(Path); }
  std::filesystem::path Path;
};

}  // namespace

void ShowPlainWindow() {
  SDL_Window* window = SDL_CreateWindow("plain", 0, 0, DrawnBoard::Width, DrawnBoard::Height, 0);
  SDL_FillRect(SDL_GetWindowSurface(window), nullptr, 0x5AB4BE);
  SDL_UpdateWindowSurface(window);
  SDL_Quit();
}

Measure MeasureStart() {
  std::filesystem::path own = std::filesystem::read_symlink("/proc/self/exe"), game = own.parent_path() / "quillon";
  auto data = std::make_shared<Folder>();
  return {1.5,
          [=] {
            return TimeOf([&] { RunProgram({game, "--frames", "1", "--size", "720x1280", "--data", data->Path}); });
          },
          [=] { return TimeOf([&] {
                  RunProgram({own, "--plain-window"});
                }); }};
}

}  // namespace quillon
