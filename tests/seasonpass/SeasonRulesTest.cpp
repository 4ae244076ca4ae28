/*
 * Pins down the arithmetic of a season: how a running point total maps to a phase, what can be
 * claimed at that total, and how rewards are merged. The phase and claim tests share one season of
 * 10, 20 and 30 points, so everything is complete at 60.
 */
#include <gtest/gtest.h>

#include "config/models/events/VeskSeasonPassConfig.h"
#include "data/records/shop/ActiveSeason.h"
#include "seasonpass/SeasonRewards.h"

namespace quillon {
namespace {

SeasonPassJsonData ThreePhases() { return {.ID = 1, .Phases = {{1, 10}, {2, 20}, {3, 30}}}; }

TEST(SeasonPhases, ThePointThatCompletesOneBelongsToTheNext) {
  const SeasonPassJsonData season = ThreePhases();
  // At 29 points, the first phase takes 10 and leaves 19 inside phase 2. At 65, all 60 are used
  // up, so the phase is one past the last and the surplus of 5 is banked.
  const struct {
    std::int32_t Points, Phase, Inside, Bank;
  } cases[] = {{0, 1, 0, 0}, {9, 1, 9, 0}, {10, 2, 0, 0}, {29, 2, 19, 0}, {59, 3, 29, 0}, {60, 4, 0, 0}, {65, 4, 5, 5}};
  for (const auto& one : cases) {
    SCOPED_TRACE(one.Points);
    EXPECT_EQ(season.FindPhaseFromPoints(one.Points), one.Phase);
    EXPECT_EQ(season.FindPhasePoints(one.Points), one.Inside);
    EXPECT_EQ(season.FindTotalBankPoints(one.Points), one.Bank);
    EXPECT_EQ(season.IsAllPhasesCompleted(one.Points), one.Phase == 4);
  }
  EXPECT_EQ(season.FindPointsFromPhase(3), 30);
  EXPECT_EQ(season.GetPhaseData(0), nullptr);
  EXPECT_EQ((SeasonPassJsonData{.Phases = {{1, 0}}}).FindPhaseFromPoints(0), 1);
  EXPECT_EQ(SeasonPassJsonData().FindTotalBankPoints(7), 7);
}

TEST(SeasonClaims, RewardsWaitFromTheEndOfTheirPhaseUntilTheyAreClaimed) {
  const SeasonPassJsonData season = ThreePhases();
  // 9 points leave phase 1 open, and the waiting point makes it 10, which completes it.
  SeasonPassItemEntity saved{.Point = 9, .WaitingPoint = 1};
  EXPECT_EQ(saved.CountUnclaimedRewards(&season, WaitingPoints::LeftOut), 0);
  EXPECT_EQ(saved.GetUnclaimedRewardsFinishPhases(&season, SeasonTrack::Free), (std::vector{1, 0}));
  EXPECT_TRUE(saved.GetUnclaimedRewardsFinish(&season, SeasonTrack::Paid).empty());

  saved.IsPaid = true;
  EXPECT_TRUE(saved.PerformClaim(1, SeasonTrack::Paid));
  EXPECT_FALSE(saved.PerformClaim(1, SeasonTrack::Paid));
  EXPECT_EQ(saved.GetUnclaimedRewards(&season, WaitingPoints::Counted).size(), 3u);
}

TEST(SeasonRewards, AreSummedUpByKind) {
  // Amounts of one kind merge across rewards, 100 + 50 coins into 150, and each kind gets a reward
  // of its own.
  const auto sums = SingularizeRewards(
      {{.Currencies = {{CurrencyType::Coin, 100}}, .GameplayBoosters = {{GameplayBoosterType::Undo, 1}}},
       {.Currencies = {{CurrencyType::Coin, 50}}, .PreBoosters = {{PreBoosterType::Vacuum, 4}}},
       {.GameplayBoosters = {{GameplayBoosterType::Undo, 2}}}});
  ASSERT_EQ(sums.size(), 3u);
  EXPECT_EQ(sums[0].Currencies.at(0).Quantity, 150);
  EXPECT_EQ(sums[1].GameplayBoosters.at(0).Quantity, 3);
  EXPECT_EQ(sums[2].PreBoosters.at(0).Quantity, 4);
}

}  // namespace
}  // namespace quillon
