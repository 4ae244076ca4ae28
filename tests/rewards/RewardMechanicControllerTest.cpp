/*
 * Checks what is carried between levels, namely a win or loss and the points of a streak, and how
 * an offer is granted. PlayerTest supplies the Controller with its wallet. The last test adds a
 * RewardAnimationController to it first, because a claim for later puts its rewards into that
 * controller's waiting list.
 */
#include "config/models/events/VeskStreakConfig.h"
#include "config/models/rewards/RewardOfferData.h"
#include "data/PlayerTest.h"
#include "features/FeatureHandler.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {
namespace {

// Timed boosters carry Seconds and the others a Quantity, so Seconds other than 0 decide which of
// the two is printed.
std::string Listed(const RewardAnimationController& rewards) {
  std::string list;
  for (const AnimatedRewardParameters& reward : rewards.Waiting().List()) {
    const std::string_view name = std::visit([](auto type) { return EnumName(type); }, reward.Type);
    list += reward.Seconds ? JoinText(reward.Seconds, " s ", name, ", ") : JoinText(reward.Quantity, " ", name, ", ");
  }
  return list;
}

class RewardMechanicControllerTest : public PlayerTest {
 protected:
  RewardMechanicController& Carried = *Controller->RewardMechanicController;
};

TEST_F(RewardMechanicControllerTest, AWinTakesBackALoss) {
  Carried.SetLevelLost(true);
  Carried.SetLevelWon(false);
  EXPECT_TRUE(Carried.LevelLost()) << "the next level has only begun";
  Carried.SetLevelWon(true);
  EXPECT_TRUE(Carried.LevelWon() && !Carried.LevelLost());
}

TEST_F(RewardMechanicControllerTest, HoldsTheWinsInARowAsideWhileALevelRuns) {
  EXPECT_EQ(Carried.StreakPoints(), 0);
  auto config = std::make_shared<VeskStreakConfig>();
  config->ID = std::int32_t(FeatureID::Streak);
  Controller->FeatureHandlers = {std::make_shared<FeatureHandler>(config, FeatureEndType::WaitForClaimDoNotCompensate)};
  FeatureRuntimeData& streak = Controller->FeatureHandlers[0]->FeatureRuntimeData;
  streak.FeatureEntity->Points = 4;
  EXPECT_EQ(Carried.StreakPoints(), 0) << "no round runs";
  streak.State = FeatureState::Active;
  EXPECT_EQ(Carried.StreakPoints(), 4);
  // The saved 3 hides the 4 points of the entity until the level is won; then the entity counts
  // again.
  Carried.SavedStreakAmount = 3;
  EXPECT_EQ(Carried.StreakPoints(), 3);
  Carried.SetLevelWon(true);
  EXPECT_EQ(Carried.StreakPoints(), 4);
}

TEST_F(RewardMechanicControllerTest, GrantsAnOfferNowOrLetsItFlyLater) {
  const RewardOfferData offer{.Currencies = {{CurrencyType::Coin, 50}, {CurrencyType::Star, 9}},
                              .GameplayBoosters = {{GameplayBoosterType::Hint, 2}},
                              .PreBoosters = {{PreBoosterType::Joker, 1}},
                              .TimedBoosters = {{TimedBoosterType::FeverX2, 30}}};
  auto& waiting = Controller->Owner().Add<RewardAnimationController>();
  Controller->RewardAnimationController = waiting;
  const std::int32_t coins = Controller->MainCurrencyEntity->Coins, stars = Controller->MainCurrencyEntity->Stars;

  RewardMechanicController::AddSeasonRewardsToEntity(offer, RewardMechanicController::Claim::Later, "season_pass");
  // The nine stars are left out, and the 30 minutes become 1800 s. The order is that of the
  // waiting list, not of the offer, which names the joker before the timed booster.
  EXPECT_EQ(Listed(waiting), "50 Coin, 2 Hint, 1800 s FeverX2, 1 Joker, ");
  RewardMechanicController::AddSeasonRewardsToEntity(offer, RewardMechanicController::Claim::Now, "season_pass");
  EXPECT_EQ(Listed(waiting), "50 Coin, 2 Hint, 1800 s FeverX2, 1 Joker, ") << "a popup shows them";
  // Both claims book their 50 coins at once, so Later puts off the flight and not the payment.
  EXPECT_EQ(Controller->MainCurrencyEntity->Coins, coins + 100);
  EXPECT_EQ(Controller->MainCurrencyEntity->Stars, stars) << "stars are earned in levels only";
}

}  // namespace
}  // namespace quillon
