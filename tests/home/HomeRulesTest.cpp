/*
 * Checks three rules of the home screen on plain values, without a running player: how likes are
 * split into counting steps, which levels bound the way to the next chest, and which background a
 * chest brings.
 */
#include <gtest/gtest.h>

#include "home/BackgroundUI.h"
#include "home/frame/LikeUI.h"
#include "home/icons/LevelChestDataContainer.h"

namespace quillon {

namespace {

TEST(LikeStepsTest, CountsUpInTenStepsAtMostAndNeverPastTheEnd) {
  using Steps = std::vector<std::int32_t>;
  EXPECT_EQ(LikeSteps(-3), Steps());
  EXPECT_EQ(LikeSteps(7), Steps(7, 1));
  // 18 over ten steps is 1 each with 8 left over, so two steps of 1 come first and eight of 2
  // follow: 2 + 16 = 18.
  EXPECT_EQ(LikeSteps(18), Steps({1, 1, 2, 2, 2, 2, 2, 2, 2, 2}));
  EXPECT_EQ(LikeSteps(25), Steps({2, 2, 2, 2, 2, 3, 3, 3, 3, 3}));
  EXPECT_EQ(LikeSteps(1000), Steps(10, 100));
}

TEST(ChestStretchTest, LeadsFromChestToChest) {
  // After 25 a chest comes every 10 levels: 25 to 35, then 35 to 45. A level with a chest already
  // begins the next stretch.
  const VeskLevelChestConfig repeating{.ShowLevel = 5,
                                       .LevelChestList = {{.Level = 10}, {.Level = 25, .Interval = 10}}};
  const VeskLevelChestConfig ending{.ShowLevel = 5, .LevelChestList = {{.Level = 10}, {.Level = 25}}};
  const struct {
    const VeskLevelChestConfig& Config;
    std::int32_t Level, Start, End;
  } cases[] = {
      {repeating, 7, 5, 10},   {repeating, 9, 5, 10},   {repeating, 10, 10, 25}, {repeating, 25, 25, 35},
      {repeating, 30, 25, 35}, {repeating, 35, 35, 45}, {ending, 25, 10, 25},    {ending, 900, 10, 25},
  };
  for (const auto& c : cases) {
    const ChestStretch stretch = FindChestStretch(c.Config, c.Level);
    EXPECT_EQ(std::pair(stretch.Start, stretch.End), std::pair(c.Start, c.End)) << c.Level;
  }
}

TEST(BackgroundOfChestTest, ARepeatingChestBringsTheNextEachTime) {
  EXPECT_EQ(BackgroundOfChest({.Level = 10, .UnlockedBackgroundIndex = 2}, 22, 4), 1);
  // Level 20 is two intervals past 10, which moves the 1 of the line above to 3.
  EXPECT_EQ(BackgroundOfChest({.Level = 10, .Interval = 5, .UnlockedBackgroundIndex = 2}, 20, 4), 3);
  EXPECT_EQ(BackgroundOfChest({.Level = 10, .Interval = 5, .UnlockedBackgroundIndex = 2}, 22, 4), 0);
}

}  // namespace

}  // namespace quillon
