/*
 * Checks the rules behind rewards without playing a whole game: the order of the waiting list, the
 * spots where rewards are laid out, the merging and drawing of chest contents, and the small panel
 * animations. Both Named functions turn rewards into one line of text, so a test can compare
 * amounts, kinds and order at once. RewardsTest sets up the prices, the one timed booster and the
 * controller that the draws and chests need. Tests that draw at random seed or script
 * Random::Shared() first, so that their results can be repeated.
 */
#include <map>
#include <set>

#include "config/models/VeskGeneralEconomyConfig.h"
#include "data/PlayerTest.h"
#include "data/assets/AnimationData.h"
#include "data/assets/RewardProbability.h"
#include "engine/core/Random.h"
#include "engine/tween/Tweens.h"
#include "rewards/AnimationHelper.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/RewardLists.h"
#include "rewards/chests/FeatureChests.h"
#include "rewards/flights/RewardSpots.h"

namespace quillon {
namespace {

using enum CurrencyType;
using enum GameplayBoosterType;
using enum PreBoosterType;
using enum TimedBoosterType;

template <class T>
T Parsed(std::string_view json) {
  return FromJson<T>(json).value();
}

// Adding Quantity and Seconds works because the rewards listed here set one of them and leave the
// other at 0, so a timed booster prints its seconds.
std::string Named(const std::vector<AnimatedRewardParameters>& rewards) {
  std::string list;
  for (const AnimatedRewardParameters& reward : rewards) {
    const std::string_view name = std::visit([](auto type) { return EnumName(type); }, reward.Type);
    list += JoinText(list.empty() ? "" : ", ", reward.Quantity + reward.Seconds, " ", name);
  }
  return list;
}

// Lists the kinds in a fixed order: currencies, gameplay boosters, pre boosters, timed boosters.
// The amount of a timed booster goes into Seconds, with a Quantity of 0.
std::string Named(const RewardLists& lists) {
  std::vector<AnimatedRewardParameters> all;
  for (const auto& [type, quantity] : lists.Currencies) all.push_back({type, quantity});
  for (const auto& [type, quantity] : lists.GameplayBoosters) all.push_back({type, quantity});
  for (const auto& [type, quantity] : lists.PreBoosters) all.push_back({type, quantity});
  for (const auto& [type, seconds] : lists.TimedBoosters) all.push_back({type, 0, seconds});
  return Named(all);
}

TEST(WaitingRewardsTest, CoinsAndLivesFlyFirstAndEachKindOnce) {
  WaitingRewards waiting;
  waiting.Add({Star, 3});
  waiting.Add({Hint, 1});
  waiting.Add({Vacuum, 1});
  waiting.Add({Like, 4});
  waiting.Add({UnlimitedJoker, 0, 600});
  // Added sixth and yet first in the list below. The ten coins that follow later lack LevelWin,
  // and merging them must not clear the flag.
  waiting.Add({.Type = Coin, .Quantity = 10, .LevelWin = true});
  waiting.Add({UnlimitedLife, 0, 3600});
  waiting.Add({Coin, 10});
  waiting.Add({UnlimitedJoker, 0, 300});
  waiting.Add({Undo, 2});

  EXPECT_TRUE(waiting.List().front().LevelWin) << "more of a kind changes only its amount";
  // TakeTier removes what it returns, so the second call gets the rest and leaves the list empty.
  // The two lots of 10 coins have become one entry of 20, and the joker's 600 and 300 seconds one
  // of 900.
  EXPECT_EQ(Named(waiting.TakeTier()), "20 Coin, 3600 UnlimitedLife, 4 Like");
  EXPECT_EQ(Named(waiting.TakeTier()), "2 Undo, 1 Hint, 900 UnlimitedJoker, 3 Star, 1 Vacuum");
  EXPECT_TRUE(waiting.IsEmpty());
}

TEST(RewardSpotsTest, NoTwoRewardsShareASpot) {
  using Pattern = Vec2 (*)(std::int32_t, std::int32_t);
  // A function pointer can't carry the default of the third parameter, so a lambda wraps the call
  // with two arguments. It captures nothing and therefore converts to Pattern, which gives the
  // entries of the loop below a common type.
  const Pattern regular = [](auto count, auto index) { return RewardSpots::GetRegularAnimationPosition(count, index); };
  for (Pattern pattern : {regular, Pattern(RewardSpots::GetEpisodeChestRewardPositionByTier),
                          Pattern(RewardSpots::GetClaimAllRewardPosition)}) {
    for (std::int32_t count = 1; count <= 11; ++count) {
      float balance = 0;
      // Spots are numbered from 1. Comparing each with those before it covers every pair once, and
      // x values that add up to about 0 mean that the group is centred.
      for (std::int32_t one = 1; one <= count; ++one) {
        balance += pattern(count, one).x;
        for (std::int32_t other = 1; other < one; ++other) {
          EXPECT_GE((pattern(count, one) - pattern(count, other)).Length(), 1.2f) << one << " of " << count;
        }
      }
      EXPECT_NEAR(balance, 0, 1e-4) << count << " lean to one side";
    }
  }
}

TEST(RewardSpotsTest, KnowsWhatToDoWithOddCounts) {
  EXPECT_EQ(RewardSpots::GetPositionByTier(5, 3, true), (Vec2{0, -1.5f}));
  EXPECT_EQ(RewardSpots::GetPositionByTier(2, 0, false, 4), (Vec2{0, 1}));
  EXPECT_EQ(RewardSpots::GetPositionByTier(12, 7, false), (Vec2{0, -1.5f}));
  EXPECT_EQ(RewardSpots::GetRegularAnimationPosition(11, 1), (Vec2{0, 6.25f}));
  EXPECT_EQ(RewardSpots::GetRegularAnimationPosition(11, 10, 8), (Vec2{1.25f, -1.25f}));
  EXPECT_EQ(RewardSpots::GetEpisodeChestRewardPositionByTier(9, 10), (Vec2{2.7f, 3}));
  EXPECT_EQ(RewardSpots::GetClaimAllRewardPosition(5, 4), (Vec2{-1.75f, -1}));
  // Two equal points give no direction, so the point comes back unmoved. From {1, 1} to {1, 3} the
  // offset of 2 is added beyond the second point: 3 + 2 = 5.
  EXPECT_EQ(RewardSpots::GetDirectionalOffsetVector({1, 1}, {1, 1}, 2), (Vec2{1, 1}));
  EXPECT_EQ(RewardSpots::GetDirectionalOffsetVector({1, 1}, {1, 3}, 2), (Vec2{1, 5}));

  const auto animations =
      Parsed<AnimationData>(R"({"AnimatedCurrencyCountByRewardThreshold": {"10": 3, "100": 6, "500": 0, "1000": 10}})");
  // A threshold includes its own quantity, so 100 gets 6 icons. 101 falls under 500, whose count
  // is 0, and still gets 10, as does 5000, which lies above the last threshold.
  for (const auto& [quantity, icons] : std::map<int, int>{{5, 3}, {100, 6}, {101, 10}, {5000, 10}}) {
    EXPECT_EQ(RewardSpots::GetThresholdAnimatedCount(animations, quantity), icons) << quantity;
  }
}

TEST(FeatureChestsTest, SeveralCheckpointsOfAFeverMakeOneChest) {
  const FeverCheckpoint merged = FeatureChests::Merge({
      {.RewardType = RewardType::CHEST,
       .CurrencyRewards = {{Coin, 100}},
       .GameplayBoosterRewards = {{Hint, 1}},
       .TimedBoosterRewards = {{UnlimitedJoker, 30}}},
      {.RewardType = RewardType::CHEST,
       .CurrencyRewards = {{Like, 50}, {Coin, 7}},
       .GameplayBoosterRewards = {{Hint, 2}},
       .TimedBoosterRewards = {{UnlimitedJoker, 60}}},
      {.RewardType = RewardType::COIN, .CurrencyRewards = {{Coin, 5}}, .GameplayBoosterRewards = {{Undo, 9}}},
  });
  // The first currency of a checkpoint counts as coins whatever its type: 100 + 50 + 5 = 155,
  // without the 7 in second place. The hints add up to 3, the joker lasts 60 and not 90, and the
  // boosters of the COIN checkpoint are left out.
  EXPECT_EQ(ToJson(merged), ToJson(FeverCheckpoint{.CurrencyRewards = {{Coin, 155}},
                                                   .GameplayBoosterRewards = {{Hint, 3}},
                                                   .TimedBoosterRewards = {{UnlimitedJoker, 60}}}));
}

class RewardsTest : public PlayerTest {
 protected:
  // The prices set here decide how likely a reward is to be drawn, so changing one also changes
  // the numbers expected in the tests below.
  RewardsTest() {
    Controller->RewardAnimationController = Controller->Owner().Add<RewardAnimationController>();
    auto joker = std::make_shared<TimedBoosterData>();
    joker->TimedBoosterType = UnlimitedJoker;
    Controller->BoosterController->TimedBoosterDataList = {joker};
    Configure<VeskGeneralEconomyConfig>(Features::KeyGeneralEconomyConfig, R"({"LikeCoinValue": 10,
        "CosmeticCurrencyCoinValue": 1, "BoosterConfig": {"GameplayBoosterModels": [
        {"GameplayBoosterType": "Shuffle", "CoinPrice": 400}, {"GameplayBoosterType": "Revert", "CoinPrice": 300},
        {"GameplayBoosterType": "Hint", "CoinPrice": 200}, {"GameplayBoosterType": "Undo", "CoinPrice": 100},
        {"GameplayBoosterType": "PlusOne", "CoinPrice": 0}]}})");
  }

  static FeatureRewardModel Drawn(const std::string& draw) {
    return Parsed<FeatureRewardModel>(R"({"IsProbabilistic": true, "ProbabilisticReward": )" + draw + "}");
  }
  RewardAnimationController& Rewards() const { return *Controller->RewardAnimationController; }
  CurrencyEntity& Wallet() const { return *Controller->MainCurrencyEntity; }
  std::int32_t Stock(GameplayBoosterType type) const {
    return Controller->BoosterEntity->GetGameplayBoosterCount(type);
  }
};

TEST_F(RewardsTest, CheaperBoostersAreDrawnMoreOftenAndNoneTwice) {
  const FeatureRewardModel reward =
      Drawn(R"({"GameplayBoosterTypeCount": 2, "GameplayBoosterRewardCount": 3, "CoinCountOptions": [0, 50]})");
  Random::Shared().Seed(1);
  std::map<GameplayBoosterType, int> first;
  for (int draw = 0; draw < 700; ++draw) {
    const auto boosters = reward.GetGameplayBoosterRewards();
    ASSERT_EQ(boosters.size(), 2u);
    ASSERT_NE(boosters[0].Type, boosters[1].Type);
    ASSERT_EQ(boosters[1].Quantity, 3);
    // Ten characters reach just past the comma to the 3 of the first booster, whose name may vary.
    // The option of 0 coins must not be drawn.
    ASSERT_EQ(Named(RewardLists::Of(reward)).substr(0, 10), "50 Coin, 3");
    first[boosters[0].Type]++;
    // The reward remembers its draw, so without the reset the 700 passes would all see the first
    // one.
    reward.ProbabilisticReward->ResetReward();
  }
  // The chance falls as the price rises: 100, 200 and 400 coins give 4 : 2 : 1, which makes about
  // 400, 200 and 100 of 700 draws.
  EXPECT_NEAR(first[Undo], 400, 45);
  EXPECT_NEAR(first[Hint], 200, 45);
  EXPECT_NEAR(first[Shuffle], 100, 45);
  EXPECT_EQ(first[Revert] + first[PlusOne], 0);
}

TEST_F(RewardsTest, OneRewardIsBoostersOrACurrency) {
  const std::string options = R"("PickOneReward": true, "GameplayBoosterRewardCount": 1, "CoinCountOptions": [100, 50],
      "LikeCountOptions": [10], "CosmeticCurrencyCountOptions": [100], "GameplayBoosterTypeCount": )";
  struct Case {
    int Types;
    std::vector<double> Answers;
    std::string Result;
  };
  // 50 coins weigh 0.4; 100 coins, 10 likes and 100 gems 0.2 each, in this order.
  for (const auto& [types, answers, result] : std::vector<Case>{{1, {1, 0}, "1 Undo"},
                                                                {1, {1, 1}, "1 Shuffle"},
                                                                {1, {2, 0.39}, "50 Coin"},
                                                                {1, {2, 0.5}, "100 Coin"},
                                                                {1, {2, 0.7}, "10 Like"},
                                                                {1, {2, 1}, "100 CosmeticCurrency"},
                                                                {6, {1, 0}, "50 Coin"}}) {
    const FeatureRewardModel reward = Drawn(JoinText("{", options, types, "}")), copy = reward;
    // The first answer chooses boosters with 1 or a currency with 2, and the second chooses among
    // them. The currency weights add up to the bounds 0.4, 0.6, 0.8 and 1, so 0.39 gives 50 Coin,
    // 0.5 gives 100 Coin and 0.7 gives 10 Like. Six kinds of booster are more than the five priced
    // ones, so that case ends with a currency.
    Random::Shared().Script(answers);
    EXPECT_EQ(Named(RewardLists::Of(reward)), result);
    // The copy was made before the draw, so this holds only if both share what was drawn.
    EXPECT_EQ(Named(RewardLists::Of(copy)), result) << "what is booked is what is shown";
  }
}

TEST_F(RewardsTest, AStepBooksCurrenciesAndBoostersForLevelsOnly) {
  const FeatureRewardModel reward{
      .Currencies = {{Coin, 40}, {Like, 5}}, .GameplayBoosters = {{Hint, 2}}, .PreBoosters = {{Joker, 1}}};
  const std::int32_t hints = Stock(Hint), jokers = Controller->BoosterEntity->GetPreBoosterCount(Joker);
  // The hints appear as b3, but the joker is neither named here nor added to the stock.
  EXPECT_EQ(reward.AddRewardsToEntity("winstreak", false),
            R"({"coin":"40","like":"5","b1":"0","b2":"0","b3":"2","b4":"0","b5":"0"})");
  EXPECT_EQ(Wallet().Coins, 140);
  EXPECT_EQ(Controller->RewardMechanicController->CoinDisplayMargin, 40);
  EXPECT_EQ(Stock(Hint), hints + 2);
  EXPECT_EQ(Controller->BoosterEntity->GetPreBoosterCount(Joker), jokers);
}

TEST_F(RewardsTest, EachSourceFillsAChestInItsOwnWay) {
  const std::int32_t hints = Stock(Hint), likes = Wallet().Likes;
  // Coins keep their separate entries, 100 and 20, while the likes and the star stay out of the
  // chest. The likes are booked all the same.
  EXPECT_EQ(Named(RewardLists::GetEpisodeRewards({.CurrencyRewards = {{Coin, 100}, {Like, 5}, {Star, 1}, {Coin, 20}},
                                                  .GameplayBoosterRewards = {{Hint, 2}}})),
            "100 Coin, 20 Coin, 2 Hint");
  EXPECT_EQ(Wallet().Coins, 220);
  EXPECT_EQ(Wallet().Likes, likes + 5);
  EXPECT_EQ(Stock(Hint), hints + 2);

  // The minutes of one kind are added and turned into seconds: (5 + 10) * 60 = 900. Nothing is
  // queued.
  EXPECT_EQ(
      Named(RewardLists::GetFeverChestReward({.TimedBoosterRewards = {{UnlimitedJoker, 5}, {UnlimitedJoker, 10}}})),
      "900 UnlimitedJoker");
  EXPECT_FALSE(Rewards().IsWaitingAnimation());

  const FeatureRewardModel streak{.Currencies = {{Like, 3}, {Coin, 50}},
                                  .TimedBoosters = {{UnlimitedJoker, 60}, {FeverX2, 60}, {UnlimitedJoker, 60}}};
  // Here the first currency counts as coins, so 3 Like become 3 Coin and the 50 are left out. The
  // joker's 60 seconds are listed once. The rewards are queued, but the wallet stays at 220.
  EXPECT_EQ(Named(RewardLists::GetStreakChestReward(streak)), "3 Coin, 60 UnlimitedJoker");
  EXPECT_EQ(Named(Rewards().Waiting().List()), "3 Coin, 60 UnlimitedJoker");
  EXPECT_EQ(Wallet().Coins, 220);
}

TEST_F(RewardsTest, ADrawnChestHoldsWhatIsCertainAndNoKindTwice) {
  auto always = [](std::int64_t value) { return GenericRewardProbability{.GenericProbabilityList = {{value, 1}}}; };
  const std::vector<GenericRewardProbability> tables = {
      always(2),  {.GenericProbabilityList = {{1, 0.3f}, {0, 1}, {2, 0.7f}}},
      always(0),  always(15),
      always(70), always(1),
      always(3)};
  std::set<std::string> chests;
  Random::Shared().Seed(1);
  for (int draw = 0; draw < 30; ++draw)
    chests.insert(Named(RewardLists::GetProbabilisticRewards(tables, RewardLists::Showing::InChest)));
  // The set folds 30 draws into the different chests that came up. The 70 coins are in both,
  // beside one booster that varies.
  EXPECT_EQ(chests, (std::set<std::string>{"70 Coin, 1 Shuffle", "70 Coin, 1 Joker"}));
  EXPECT_EQ(Wallet().Coins, 100 + 30 * 70);
}

TEST_F(RewardsTest, TheLadderQueuesAllThatWasNotClaimed) {
  // A reference to the entity's own list, so emptying it changes the player's record, which then
  // has to be saved.
  auto& unclaimed = Controller->RewardMechanicEntity->LadderOfFame.UnclaimedCheckpoints;
  unclaimed = {{.CurrencyRewards = {{Coin, 40}}},
               {.CurrencyRewards = {{Coin, 60}}, .TimedBoosterRewards = {{UnlimitedJoker, 15}}}};
  Saves();
  FeatureChests::SetLadderOfFameClaimAllRewards({}, unclaimed);
  EXPECT_EQ(Named(Rewards().Waiting().List()), "100 Coin, 900 UnlimitedJoker");
  EXPECT_TRUE(unclaimed.empty());
  EXPECT_GT(Saves(), 0);
}

TEST_F(RewardsTest, RewardsWithoutAScreenWaitAndHoldNobodyUp) {
  Rewards().AddCollectableToWaitingAnimationList(Coin, 30, {.SetDisplay = true});
  Rewards().AddCollectableToWaitingAnimationList(Coin, 600, {.SetDisplay = true});
  // Holding back 30 of the 100 coins leaves 70. Another 600 would take the counter to -530, so it
  // stays at 70.
  EXPECT_EQ(Rewards().GetDisplayValues().Coin, 70) << "a counter is never held below nothing";

  Heard<CoreEvents::InputStateChange> input;
  int ends = 0;
  Rewards().AnimateWaitingRewards([&] { ends++; });
  // With no screen to fly on, the end is reported at once and input is free again, but the 30 +
  // 600 coins stay in the list for a later flight.
  EXPECT_EQ(ends, 1);
  EXPECT_FALSE(input.Events.back().Block);
  EXPECT_FALSE(Rewards().IsAnimating());
  EXPECT_EQ(Named(Rewards().Waiting().List()), "630 Coin");
}

class AnimationHelperTest : public GameTest {
 protected:
  // Panel is initialized before this body runs, although it is declared below it, so the rect can
  // be added here.
  AnimationHelperTest() { Panel->Place().AddRect(); }
  Ref<Object> Panel = Object::Make("Panel");
};

TEST_F(AnimationHelperTest, WhatSlidesOutIsSwitchedOffUnlessItIsCalledBack) {
  std::vector<bool> shownAtTheEnd;
  const ElementSlide out{.Hide = true, .Duration = 0.3f, .Multiplier = -1, .Callback = [&] {
                           shownAtTheEnd.push_back(Panel->IsSwitchedOn());
                         }};
  const Tween stopped = AnimationHelper::SetUIElementTransitionOnX(Panel, out);
  Play(0.1);
  stopped.Kill();
  AnimationHelper::SetUIElementTransitionOnX(Panel, out);
  Play(0.4);
  // Killing the slide still runs the callback, but leaves the panel switched on. The slide that
  // runs to its end switches the panel off before it calls back.
  EXPECT_EQ(shownAtTheEnd, (std::vector{true, false}));
  EXPECT_FLOAT_EQ(Panel->Place().AnchoredPosition().x, -1.1f * (100 + 480));
}

TEST_F(AnimationHelperTest, WhatSlidesInCallsBackWhenItHasSettled) {
  std::vector<float> endedAt;
  AnimationHelper::SetUIElementTransitionOnY(Panel, {.Duration = 0.2f, .Default = -60, .Callback = [&] {
                                                       endedAt.push_back(Panel->Place().AnchoredPosition().y);
                                                     }});
  Play(0.22);
  // The panel first slides past its resting place of -60. The callback has to wait until it has
  // come back, which the single entry of -60 shows.
  EXPECT_LT(Panel->Place().AnchoredPosition().y, -75);
  Play(0.3);
  EXPECT_EQ(endedAt, std::vector{-60.f});
}

TEST_F(AnimationHelperTest, ACounterFlinchesAgainAfterItWasStopped) {
  AnimationHelper::AnimateTarget(Panel);
  Tweens::Kill(Panel);
  AnimationHelper::AnimateTarget(Panel);
  // The second flinch must shrink the panel again within 0.05 seconds and bring it back to exactly
  // 1, so the killed one may leave neither a lock nor a changed scale behind.
  Play(0.05);
  EXPECT_LT(Panel->Place().LocalScale().x, 0.95f);
  Play(0.2);
  EXPECT_EQ(Panel->Place().LocalScale(), Vec3(1, 1, 1));
}

}  // namespace
}  // namespace quillon
