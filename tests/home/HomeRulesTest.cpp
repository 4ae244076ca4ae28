#include <gtest/gtest.h>

#include <numeric>

#include "home/BackgroundUI.h"
#include "home/frame/LikeUI.h"
#include "home/icons/LevelChestDataContainer.h"

namespace quillon {

namespace {

TEST(LikeStepsTest, CountsUpInTenStepsAtMost) {
  const struct {
    std::int32_t Likes;
    std::size_t Count;
    std::int32_t Step, Last;
  } cases[] = {{1, 1, 1, 1},    {7, 7, 1, 1},      {12, 10, 1, 3},      {13, 10, 2, -5},
               {25, 10, 3, -2}, {102, 10, 10, 12}, {1000, 10, 100, 100}};
  for (const auto& c : cases) {
    std::vector<std::int32_t> expected(c.Count, c.Step);
    expected.back() = c.Last;
    EXPECT_EQ(LikeSteps(c.Likes), expected) << c.Likes;
  }
  EXPECT_TRUE(LikeSteps(-3).empty());
}

TEST(ChestStretchTest, LeadsFromChestToChest) {
  using enum ChestClaim;
  const VeskLevelChestConfig repeating{.ShowLevel = 5,
                                       .LevelChestList = {{.Level = 10}, {.Level = 25, .Interval = 10}}};
  const VeskLevelChestConfig ending{.ShowLevel = 5, .LevelChestList = {{.Level = 10}, {.Level = 25}}};
  const struct {
    const VeskLevelChestConfig& Config;
    std::int32_t Level;
    ChestClaim Claim;
    std::int32_t Start, End;
  } cases[] = {
      {repeating, 7, Open, 5, 10},    {repeating, 9, Claimed, 5, 10},   {repeating, 10, Open, 10, 25},
      {repeating, 25, Open, 10, 25},  {repeating, 25, Claimed, 25, 35}, {repeating, 30, Open, 25, 35},
      {repeating, 35, Open, 25, 35},  {repeating, 35, Claimed, 35, 45}, {ending, 25, Claimed, 10, 25},
      {ending, 900, Claimed, 10, 25},
  };
  for (const auto& c : cases) {
    const ChestStretch stretch = FindChestStretch(c.Config, c.Level, c.Claim);
    EXPECT_EQ(std::pair(stretch.Start, stretch.End), std::pair(c.Start, c.End)) << c.Level;
  }
}

TEST(BackgroundOfChestTest, ARepeatingChestBringsTheNextEachTime) {
  EXPECT_EQ(BackgroundOfChest({.Level = 10, .UnlockedBackgroundIndex = 2}, 22, 4), 1);
  EXPECT_EQ(BackgroundOfChest({.Level = 10, .Interval = 5, .UnlockedBackgroundIndex = 2}, 20, 4), 3);
  EXPECT_EQ(BackgroundOfChest({.Level = 10, .Interval = 5, .UnlockedBackgroundIndex = 2}, 22, 4), 0);
}

}  // namespace

}  // namespace quillon
