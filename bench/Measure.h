#pragma once
#include <functional>

namespace quillon {

struct Unit {
  const char* Name;
  double Size;
};
inline constexpr Unit Milliseconds{"ms", 0.001}, Megabytes{"MB", 1e6};

/// One thing that must be fast, beside the shortest plain program that shows or does the same. Both sides run one round
/// and give back what it cost, in seconds or in bytes.
struct Measure {
  double Goal = 1;  ///< the most that ours may cost, as a share of the plain one
  std::function<double()> Ours;
  std::function<double()> Plain;
  int Rounds = 100;
  Unit In = Milliseconds;
};

/// Seconds that pass on the wall.
double TimeOf(const std::function<void()>& work);
/// Processor time of all threads for a few frames at their usual pace: between them, the caches forget.
double ProcessorTimeOf(const std::function<void()>& showFrame);

// The measures, each in a file of its own beside its plain program.
Measure MeasureRenderer();
Measure MeasureFrame();
Measure MeasureStart();
Measure MeasureStartToHome();
Measure MeasureIdle();
Measure MeasureEvents();
Measure MeasureJsonRecords();
Measure MeasureRulesTaps();
Measure MeasureSaving();
Measure MeasureBoardFrame();
Measure MeasureHomeFrame();
Measure MeasureHomeIdle();
Measure MeasureLevelStart();
Measure MeasureLongestFrame();
Measure MeasureMemory();
Measure MeasureMemorySize();

}  // namespace quillon
