#include <gtest/gtest.h>

#include "engine/system/FrameBeat.h"

namespace quillon {
namespace {

using namespace std::chrono_literals;

/// How many frames begin within ten seconds if each begins so much late and takes so long, and one may hang.
int FramesInTenSeconds(FrameBeat::Clock::duration late, FrameBeat::Clock::duration length,
                       FrameBeat::Clock::duration hangs = 0s) {
  FrameBeat beat;
  FrameBeat::Clock::time_point now{1h};
  const FrameBeat::Clock::time_point end = now + 10s + hangs;
  int frames = 0;
  for (; now < end; ++frames) {
    now = std::max(now, beat.Next(now, 60) + late);
    now += length + (frames == 100 ? hangs : 0s);
  }
  return frames;
}

TEST(FrameBeat, MakesUpForLateFrames) {
  EXPECT_NEAR(FramesInTenSeconds(0ms, 3ms), 600, 1);
  EXPECT_NEAR(FramesInTenSeconds(2ms, 3ms), 600, 1) << "as on a busy machine";
  EXPECT_NEAR(FramesInTenSeconds(0ms, 20ms), 500, 1) << "as many as it can";
  EXPECT_NEAR(FramesInTenSeconds(0ms, 3ms, 5s), 600, 2) << "but none for a time in which the machine slept";
}

}  // namespace
}  // namespace quillon
