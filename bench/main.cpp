// Measures the game against plain programs that show or do the same, and prints a line for each:
// NAME ratio R goal G, where R is our time as a share of the plain program's. Names on the command line choose some.
#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <stdexcept>
#include <string>
#include <string_view>
#include <thread>
#include <utility>
#include <vector>

#include "Display.h"
#include "Measure.h"

namespace quillon {

// The steady clock doesn't follow changes of the system's time, so the difference can't be
// negative.
double TimeOf(const std::function<void()>& work) {
  auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// Sums the processor seconds of six frames, not their average. The clock counts the whole process,
// so work that other threads do during the pauses is included, while sleeping itself costs next to
// nothing. Each pause is at least 16,666 microseconds, however long the frame took.
double ProcessorTimeOf(const std::function<void()>& showFrame) {
  std::clock_t start = std::clock();
  for (int frame = 0; frame < 6; ++frame) {
    showFrame();
    std::this_thread::sleep_for(std::chrono::microseconds(1'000'000 / 60));
  }
  return double(std::clock() - start) / CLOCKS_PER_SEC;
}

namespace {

// Measures run in this order, whatever the order of the names on the command line. The entries are
// function pointers, so a measure that isn't chosen is never set up.
constexpr std::pair<std::string_view, Measure (*)()> measures[] = {{"frame_300_tiles", MeasureFrame},
                                                                   {"start", MeasureStart},
                                                                   {"idle", MeasureIdle},
                                                                   {"renderer", MeasureRenderer},
                                                                   {"event_raise", MeasureEvents},
                                                                   {"json_records", MeasureJsonRecords},
                                                                   {"rules_taps", MeasureRulesTaps},
                                                                   {"save_board", MeasureSaving},
                                                                   {"board_frame", MeasureBoardFrame},
                                                                   {"home_frame", MeasureHomeFrame},
                                                                   {"level_start", MeasureLevelStart},
                                                                   {"start_to_home", MeasureStartToHome},
                                                                   {"longest_frame", MeasureLongestFrame},
                                                                   {"home_idle", MeasureHomeIdle},
                                                                   {"memory", MeasureMemory},
                                                                   {"memory_size", MeasureMemorySize}};

// Needs at least one value and leaves the vector reordered. An even count gives the upper of the
// two middle values: 4, 1, 3, 2 gives 3.
double Median(std::vector<double>& values) {
  auto middle = values.begin() + std::ptrdiff_t(values.size() / 2);
  std::ranges::nth_element(values, middle);
  return *middle;
}

void Report(std::string_view name, const Measure& measure) {
  std::vector<double> ours, plain, ratios;
  measure.Ours(), measure.Plain();  // what is only done once doesn't count
  // Both sides take turns, so a slow spell of the machine tends to hit both halves of a ratio.
  for (int round = 0; round < measure.Rounds; ++round) {
    ours.push_back(measure.Ours());
    plain.push_back(measure.Plain());
    ratios.push_back(ours.back() / plain.back());
  }
  // This is the median of the ratios, not the ratio of the medians: ours 2, 4, 9 beside plain 1,
  // 4, 3 gives ratios 2, 1, 3 and prints 2.00, where the medians 4 and 3 would give 1.33. The goal
  // is printed, not enforced.
  std::printf("%s ratio %.2f goal %.2f\n", std::string(name).c_str(), Median(ratios), measure.Goal);
  std::fprintf(stderr, "  ours %.3f %s, plain %.3f %s\n", Median(ours) / measure.In.Size, measure.In.Name,
               Median(plain) / measure.In.Size, measure.In.Name);
}

}  // namespace
}  // namespace quillon

int main(int count, char* words[]) {
  using namespace quillon;
  std::vector<std::string_view> chosen(words + 1, words + count);
  try {
    Display display;
    // Without a GPU, SDL would send each frame through a computed OpenGL, which takes longer than drawing it.
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    if (SDL_Init(SDL_INIT_VIDEO) != 0) throw std::runtime_error(SDL_GetError());
    for (const auto& [name, make] : measures) {
      // The measure is a temporary, destroyed before the next one is made. A name that matches no
      // entry is passed over silently.
      if (chosen.empty() || std::ranges::find(chosen, name) != chosen.end()) Report(name, make());
    }
  } catch (const std::exception& error) {
    // An exception from one measure also ends those after it.
    std::fprintf(stderr, "bench: %s\n", error.what());
    return 1;
  }
  return 0;
}
