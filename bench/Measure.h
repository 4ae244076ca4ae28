#pragma once
#include <functional>

namespace quillon {

/// One thing that must be fast, beside the shortest plain program that shows or does the same. Both sides run one round
/// and give back what it cost, in seconds.
struct Measure {
  double Goal = 1;  ///< the most that ours may cost, as a share of the plain one
  std::function<double()> Ours;
  std::function<double()> Plain;
  int Rounds = 100;
};

/// Seconds that pass on the wall.
double TimeOf(const std::function<void()>& work);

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
Measure MeasureLevelStart();

}  // namespace quillon
