// What a walk through the whole game costs at its worst, and what is left behind. The walk is a program of its own.
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <vector>

#include "Measure.h"

namespace quillon {
namespace {

struct Round {
  double LongestFrame = 0, Bytes = 0;
};

/// In a new process.
std::vector<Round> Tour(std::size_t count) {
  setenv("QUILLON_TOUR", (std::filesystem::read_symlink("/proc/self/exe").parent_path() / "tour").c_str(), 1);
  std::FILE* output = popen((R"(exec "$QUILLON_TOUR" )" + std::to_string(count)).c_str(), "r");
  std::vector<Round> rounds;
  for (Round round; output && std::fscanf(output, "%lf %lf %*[^\n]", &round.LongestFrame, &round.Bytes) == 2;) {
    rounds.push_back(round);
  }
  if (!output || pclose(output) != 0 || rounds.size() != count) throw std::runtime_error("the tour got stuck");
  return rounds;
}

const std::vector<Round>& TenRounds() {
  static const std::vector<Round> rounds = Tour(10);
  return rounds;
}

}  // namespace

/// Everything is opened for the first time. Beside the plain loop's frame of a full board.
Measure MeasureLongestFrame() {
  auto typicalFrame = [plain = MeasureBoardFrame().Plain] {
    std::vector<double> frames(61);
    std::ranges::generate(frames, plain);
    std::ranges::sort(frames);
    return frames[frames.size() / 2];
  };
  return {4, [] { return Tour(1).front().LongestFrame; }, typicalFrame, 5};
}

/// After the tenth round, beside what it was after the first.
Measure MeasureMemory() {
  return {1.05, [] { return TenRounds().back().Bytes; }, [] { return TenRounds().front().Bytes; }, 1, Megabytes};
}

/// The most after any round, beside what a small machine can spare.
Measure MeasureMemorySize() {
  return {1, [] { return std::ranges::max(TenRounds(), {}, &Round::Bytes).Bytes; }, [] { return 150e6; }, 1, Megabytes};
}

}  // namespace quillon
