// What the player owns: wallet, boosters, and time of unlimited ones.
#include "app/CombinedSceneController.h"
#include "config/models/VeskGeneralEconomyConfig.h"
#include "config/models/rewards/FeatureRewardModel.h"
#include "data/PlayerTest.h"
#include "events/FirebaseEvents.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {
namespace {

class OwnedTest : public PlayerTest {
 protected:
  // These references are bound once for a test. Were the controller given new records midway, they
  // would still refer to the old ones.
  CurrencyEntity& Wallet = *Controller->MainCurrencyEntity;
  BoosterEntity& Stock = *Controller->BoosterEntity;
  TimedBoosterEntity& Timed = *Controller->TimedBoosterEntity;
  Heard<FirebaseEvents::CurrencyGet> Got;
  Heard<FirebaseEvents::BoosterGet> GotBooster;
  Heard<FirebaseEvents::BoosterUsed> UsedBooster;
};

TEST_F(OwnedTest, AWalletIsNeverBelowNothingNorTurnsOver) {
  constexpr std::int32_t most = std::numeric_limits<std::int32_t>::max();
  using Change = void (CurrencyEntity::*)(std::int32_t, const CurrencyEntity::Change&);
  // Each pair joins a method with the field it changes, so the four currencies go through the same
  // cases.
  const std::pair<Change, std::int32_t CurrencyEntity::*> currencies[] = {
      {&CurrencyEntity::ChangeCoin, &CurrencyEntity::Coins},
      {&CurrencyEntity::ChangeStar, &CurrencyEntity::Stars},
      {&CurrencyEntity::ChangeLikes, &CurrencyEntity::Likes},
      {&CurrencyEntity::ChangeCosmeticCurrency, &CurrencyEntity::CosmeticCurrency},
  };
  for (const auto& [change, balance] : currencies) {
    // Balance, change and result: 30 - 50 stops at 0, and the largest value less one plus 5 stops
    // at the largest value instead of turning negative.
    for (const auto& [before, amount, after] :
         {std::array{30, 20, 50}, {30, -10, 20}, {30, -50, 0}, {most - 1, 5, most}}) {
      Wallet.*balance = before;
      // Saves() counts since its last call, so this one throws away what came before.
      Saves();
      (Wallet.*change)(amount, {});
      EXPECT_EQ(Wallet.*balance, after);
      EXPECT_EQ(Saves(), 1);
      (Wallet.*change)(0, {});
      // A change of 0 must not cost a save.
      EXPECT_EQ(Saves(), 0);
    }
  }
}

TEST_F(OwnedTest, CoinsTellWhatTheyAreFor) {
  Heard<FirebaseEvents::CoinSpend> spent;
  Heard<CommonEvents::CoinUpdated> shown;
  Wallet.Coins = 30;
  Wallet.ChangeCoin(20, {});
  // Without a trigger the gain is not reported, though the wallet grows to 50.
  EXPECT_TRUE(Got.Events.empty());
  Wallet.ChangeCoin(20, {.Trigger = "shop", .IsPurchase = true});
  ASSERT_EQ(Got.Events.size(), 1u);
  EXPECT_TRUE(Got.Events[0].IsPurchase);
  Wallet.ChangeCoin(-100, {.Trigger = "booster_1", .DuringLevel = true, .UpdateDisplay = false});
  ASSERT_EQ(spent.Events.size(), 1u);
  // The event carries the amount asked for, -100, although the wallet held only 70 to take.
  EXPECT_EQ(spent.Events[0].Amount, -100);
  // The spending turned the display off, so the last amount shown is still 30 + 20 + 20 = 70.
  ASSERT_EQ(shown.Events.size(), 2u);
  EXPECT_EQ(shown.Events[1].Coins, 70);
}

TEST_F(OwnedTest, AFeaturesRewardIsSavedOnce) {
  Heard<CommonEvents::SetDelayedLikes> delayed;
  Saves();
  Wallet.AddFeatureRewardCurrencies(
      {{CurrencyType::Coin, 50}, {CurrencyType::Like, 8}, {CurrencyType::Life, 3}, {CurrencyType::Star, 1}},
      {.Trigger = "streak", .Save = false, .UpdateDisplay = false, .IsDelayed = true});
  // Save is false for the single currencies, yet the set as a whole is stored, once for all four.
  EXPECT_EQ(Saves(), 1);
  EXPECT_EQ(Wallet.Coins, 150);
  EXPECT_EQ(Wallet.Stars, 4);
  // Lives are not paid into the wallet, so the 3 in the reward leave this at 0.
  EXPECT_EQ(Wallet.Lives, 0);
  // The display was not updated, so the 50 coins it lags behind are remembered here. The delayed
  // likes are announced by an event instead.
  EXPECT_EQ(Controller->RewardMechanicController->CoinDisplayMargin, 50);
  ASSERT_EQ(delayed.Events.size(), 1u);
  EXPECT_EQ(delayed.Events[0].Likes, 8);
}

TEST_F(OwnedTest, BoostersAreUsedOnlyIfTheyAreThere) {
  const struct {
    std::int32_t Stock, Quantity;
    bool IsForced, IsDone;
    std::int32_t Left;
    std::size_t Used;
  } cases[] = {
      {2, -1, false, true, 1, 1}, {0, -1, false, false, 0, 0}, {0, -1, true, true, 0, 1}, {2, 3, false, true, 5, 0}};
  for (const auto& [before, quantity, isForced, isDone, left, used] : cases) {
    Stock.GameplayBoosterEntities = {{GameplayBoosterType::Hint, before}};
    UsedBooster.Events.clear();
    EXPECT_EQ(Stock.ChangeGameplayBooster(GameplayBoosterType::Hint, quantity, {.ForceUpdate = isForced}), isDone);
    EXPECT_EQ(Stock.GetGameplayBoosterCount(GameplayBoosterType::Hint), left);
    EXPECT_EQ(UsedBooster.Events.size(), used);
  }
  EXPECT_FALSE(Stock.ChangeGameplayBooster(GameplayBoosterType::Undo, -1, {}));
  // Even a failed change leaves a row for its type, so Undo now stands beside Hint.
  EXPECT_EQ(Stock.GameplayBoosterEntities.size(), 2u);

  EXPECT_TRUE(Stock.ChangePreBooster(PreBoosterType::Joker, -1, {}));
  EXPECT_FALSE(Stock.ChangePreBooster(PreBoosterType::Joker, -1, {}));
  // While the unlimited joker runs, a use succeeds with nothing in stock and the count stays at 0.
  Timed.GetTimedBoosterEntity(TimedBoosterType::UnlimitedJoker)->Active = true;
  EXPECT_TRUE(Stock.ChangePreBooster(PreBoosterType::Joker, -1, {}));
  EXPECT_EQ(Stock.GetPreBoosterCount(PreBoosterType::Joker), 0);
}

TEST_F(OwnedTest, TheFirstStartsSetTheStockAndTakeNothingAway) {
  Configure<VeskGeneralEconomyConfig>(Features::KeyGeneralEconomyConfig,
                                      R"({"BoosterConfig": {"GameplayBoosterModels": [
      {"GameplayBoosterType": 4, "DefaultStartAmount": 1}, {"GameplayBoosterType": 2, "DefaultStartAmount": 4}]}})");
  Stock.GetDefaultStartValuesFromVesk();
  // The configured amount replaces the 2 at the start and is not added to it. Undo is not
  // configured and keeps its 2.
  EXPECT_EQ(Stock.GetGameplayBoosterCount(GameplayBoosterType::Hint), 4);
  EXPECT_EQ(Stock.GetGameplayBoosterCount(GameplayBoosterType::Undo), 2);
  EXPECT_EQ(Stock.GetGameplayBoosterCount(GameplayBoosterType::PlusOne), 1);
  Stock.ChangeGameplayBooster(GameplayBoosterType::PlusOne, 5, {});
  Stock.ChangeGameplayBooster(GameplayBoosterType::Hint, -4, {});
  Stock.GotPlusOneBoosterVeskDefaultStartCount = false;  // as in a record from before the extra slot
  // PlusOne is at 1 + 5 = 6 and Hint at 4 - 4 = 0. With the mark gone the next start looks at
  // PlusOne again, but must neither lower it to 1 nor refill the hints. The second round checks
  // that this stays so.
  for (int start = 2; start <= 3; start++) {
    Stock.GetDefaultStartValuesFromVesk();
    EXPECT_EQ(Stock.GetGameplayBoosterCount(GameplayBoosterType::PlusOne), 6) << start;
    EXPECT_EQ(Stock.GetGameplayBoosterCount(GameplayBoosterType::Hint), 0) << start;
  }
}

TEST_F(OwnedTest, TimeStacksAndWaitsForItsLevel) {
  auto lives = std::make_shared<TimedBoosterData>();
  lives->TimedBoosterType = TimedBoosterType::UnlimitedLife;
  Controller->BoosterController->TimedBoosterDataList = {lives};
  Configure<VeskGeneralEconomyConfig>(
      Features::KeyGeneralEconomyConfig,
      R"({"BoosterConfig": {"TimedBoosterModels": [{"TimedBoosterType": 3, "UnlockLevel": 5}]}})");
  TimedBoosterEntity::TimedBoosterData& row = *Timed.GetTimedBoosterEntity(TimedBoosterType::UnlimitedLife);

  Timed.AddTimeToBoosterEntity(TimedBoosterType::UnlimitedLife, 3'600'000, "gift");
  // The booster unlocks at level 5, which is not reached yet, so the hour is put aside instead of
  // running out unused.
  EXPECT_FALSE(row.Active);
  EXPECT_EQ(row.WaitingTimeMs, 3'600'000);
  Second();
  EXPECT_EQ(ToJson(*UtilsData::Load<TimedBoosterEntity>("TimedBoosterEntity")), ToJson(Timed)) << "it is kept";

  Controller->UserEntity->Level = 5;
  // At level 5 the waiting time turns into an end counted from now, and the waiting field is
  // emptied so that it cannot be granted twice.
  Timed.AddWaitingTimeToBoosterEntity(TimedBoosterType::UnlimitedLife);
  const std::int64_t now = Clock->UtcMilliseconds();
  EXPECT_TRUE(row.Active);
  EXPECT_EQ(row.WaitingTimeMs, 0);
  EXPECT_EQ(row.EndTimeStampMs, now + 3'600'000);
  Clock->Advance(60);
  Timed.AddTimeToBoosterEntity(TimedBoosterType::UnlimitedLife, 90'000, "gift");
  // The booster is still running, so 90,000 is added to its end and not to the clock: 3,600,000 +
  // 90,000. Counting from the clock would give now + 150,000 and take time away.
  EXPECT_EQ(row.EndTimeStampMs, now + 3'690'000);
  ASSERT_EQ(GotBooster.Events.size(), 2u);
  // Events count whole minutes: 3,600,000 ms are 60, and 90,000 ms are 1.5, told as 1. Starting
  // the waiting time raised no third event, since it was reported when it was given.
  EXPECT_EQ(GotBooster.Events[0].Amount, 60);
  EXPECT_EQ(GotBooster.Events[1].Amount, 1);
}

}  // namespace
}  // namespace quillon
