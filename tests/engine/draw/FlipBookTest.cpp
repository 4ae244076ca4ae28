/*
 * Checks on a hand-set clock which frame a flip book shows after a stretch of time, looping or
 * not, and that random starts stay within its frames.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/core/Time.h"
#include "engine/draw/animation/FlipBook.h"
#include "engine/scene/Object.h"
#include "engine/scene/World.h"

namespace quillon {
namespace {

class FlipBookTest : public testing::Test {
 protected:
  FlipBookTest() { Time::Begin(std::make_shared<HandClock>()); }
  ~FlipBookTest() override { World::Clear(); }

  static void Step(FlipBook& coin, double seconds) {
    Time::NextFrame(seconds);
    coin.Animate();
  }

  FlipBook& coin_ = Object::Make("coin").Add<FlipBook>();
};

}  // namespace

TEST_F(FlipBookTest, TurnsRoundOrStaysAtTheEnd) {
  coin_.Frames.resize(4);
  coin_.FramesPerSecond = 10;
  for (bool loops : {true, false}) {
    coin_.Loops = loops;
    coin_.Play();
    // At ten frames a second, 0.25 seconds are 2.5 frames, so frame 2 shows.
    Step(coin_, 0.25);
    EXPECT_EQ(coin_.Frame(), 2u);
    coin_.SetEnabled(false);
    Step(coin_, 0.25);
    EXPECT_EQ(coin_.Frame(), 2u);
    coin_.SetEnabled(true);
    // Time spent disabled does not count: 0.25 + 0.3 seconds make 5.5 frames, which is 5 - 4 = 1
    // in a loop and the last of the four, 3, otherwise.
    Step(coin_, 0.3);
    EXPECT_EQ(coin_.Frame(), loops ? 1u : 3u);
  }
}

TEST_F(FlipBookTest, CanStartAnywhere) {
  coin_.Frames.resize(100);
  std::set<std::size_t> starts;
  for (int i = 0; i < 20; ++i) {
    coin_.PlayFromAnywhere();
    starts.insert(coin_.Frame());
    EXPECT_LT(coin_.Frame(), 100u);
  }
  // Twenty even draws out of a hundred give about 18 different frames, so 10 leaves room for
  // chance.
  EXPECT_GT(starts.size(), 10u);
}

}  // namespace quillon
