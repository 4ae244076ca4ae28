// From the start of the program to its first frame and out again, and to home.
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdio>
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

struct TimeToPlay {
  double Game = 0;  ///< on the game's own clock
  double Real = 0;  ///< on the wall, from the start of the process
};

/// Runs the game until it says that it can be played.
TimeToPlay RunUntilPlayable(const std::string& command) {
  TimeToPlay time;
  std::FILE* output = nullptr;
  int numbers = 0;
  time.Real = TimeOf([&] {
    output = popen(("exec " + command + " --level 60 --size 720x1280 --until playable").c_str(), "r");
    if (output) numbers = std::fscanf(output, "Playable after %lf", &time.Game);
  });
  if (!output || pclose(output) != 0 || numbers != 1) throw std::runtime_error(command + " did not get home");
  return time;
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

/// Whether anything of ours adds to the waits that the start has by design.
Measure MeasureStartToHome() {
  setenv("SDL_AUDIODRIVER", "none", 1);
  auto data = std::make_shared<Folder>();
  setenv("QUILLON_GAME", (std::filesystem::read_symlink("/proc/self/exe").parent_path() / "quillon").c_str(), 1);
  setenv("QUILLON_DATA", data->Path.c_str(), 1);
  const std::string game = R"("$QUILLON_GAME" --data "$QUILLON_DATA")";
  return {1.1, [data, game] { return RunUntilPlayable(game).Real; },
          [data, game] { return RunUntilPlayable(game + " --headless").Game; }, 7};
}

}  // namespace quillon
