/*
 * Draws plain red or blue pages through a soft cut and reads back one pixel, to check how an old
 * picture gives way to a new one. After Begin, the frames drawn next still hold a shrinking share
 * of what was on the screen, so the order of Show and Begin calls matters.
 */
#include <gtest/gtest.h>

#include "engine/draw/SoftCut.h"
#include "engine/draw/pixels/Compositor.h"

namespace quillon {
namespace {

constexpr std::uint32_t Red = 0xffff0000, Blue = 0xff0000ff;

/// A screen that shows one colour, and cuts to another.
class SoftCutTest : public testing::Test {
 protected:
  SoftCutTest() { compositor_.SetTarget(TargetOf(screen_)); }

  std::uint32_t Show(std::uint32_t color, double seconds) {
    Bitmap page(8, 8);
    std::fill_n(page.Row(0), 64, color);
    std::vector<DrawItem> items{{.Picture = page.View()}};
    // The cut goes first, as it may add to the items that the compositor then puts on the screen.
    cut_.Draw(TargetOf(screen_), seconds, items);
    compositor_.Draw(items);
    return screen_.Row(4)[4];
  }
  static int RedOf(std::uint32_t pixel) { return int(pixel >> 16 & 255); }

  SoftCut cut_;

 private:
  Bitmap screen_{8, 8};
  Compositor compositor_;
};

TEST_F(SoftCutTest, TheLastFrameFadesAwayOverTheNext) {
  EXPECT_EQ(Show(Red, 0.02), Red);
  cut_.Begin();
  const int first = RedOf(Show(Blue, 0.02)), second = RedOf(Show(Blue, 0.04));
  EXPECT_LT(first, 255);
  EXPECT_LT(second, first);
  EXPECT_GT(second, 0);
  EXPECT_EQ(Show(Blue, 0.1), Blue);
}

TEST_F(SoftCutTest, ACutWithinACutGoesOnFromWhatIsSeen) {
  Show(Red, 0.02);
  cut_.Begin();
  const int seen = RedOf(Show(Blue, 0.05));
  cut_.Begin();
  const int next = RedOf(Show(Blue, 0.02));
  EXPECT_LT(next, seen);
  // Had the second cut begun from plain blue, no red would be left here.
  EXPECT_GT(next, seen / 2);
}

}  // namespace
}  // namespace quillon
