// From the start of the program to its first frame, and out again.
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <memory>
#include <stdexcept>
#include <vector>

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

Measure MeasureStart() {
  // The first frame does not wait for sounds to be read, but the end of the program would.
  setenv("SDL_AUDIODRIVER", "none", 1);
  const std::filesystem::path programs = std::filesystem::read_symlink("/proc/self/exe").parent_path();
  auto data = std::make_shared<Folder>();
  return {1.5,
          [=] {
            return TimeOf([&] {
              RunProgram({programs / "quillon", "--frames", "1", "--size", "720x1280", "--data", data->Path});
            });
          },
          [=] { return TimeOf([&] { RunProgram({programs / "plain_window"}); }); }};
}

}  // namespace quillon
