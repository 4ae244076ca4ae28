/*
 * Wakes the two fevers, the ladder and the treasure and checks that what the records keep and what
 * home shows agree. The first tests work on plain data; those on the fixture drive a Player
 * through wins, claims, purchases, restarts and turns of the clock or the zone. Rewards go into
 * the record first and are shown later, so many tests turn on the moment between the two. After a
 * restart the events have to be woken again before they are checked. AwakeEvents plays whole
 * rounds with several mixes of events, and the last test steps through the gallery without a
 * Player.
 */
#include <gtest/gtest.h>

#include <ranges>

#include "competitions/firework/FireworkRainController.h"
#include "data/records/EventRounds.h"
#include "data/records/GameplayStateEntity.h"
#include "data/records/LeaderboardEntity.h"
#include "data/records/shop/ActiveSeason.h"
#include "data/records/shop/SeasonPassEntity.h"
#include "devtools/gallery/SleepingEventsPopup.h"
#include "engine/Run.h"
#include "engine/draw/View.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "engine/scene/World.h"
#include "features/FeatureHandler.h"
#include "features/SleepingEvents.h"
#include "features/checkpoints/Prize.h"
#include "features/checkpoints/RewardScreen.h"
#include "features/fever/FeverPanelInner.h"
#include "framework/core/MorvelBase.h"
#include "framework/popups/PopupManager.h"
#include "framework/utils/UtilsDate.h"
#include "framework/utils/UtilsScreen.h"
#include "gameplay/board/GameplayCollectionArea.h"
#include "gameplay/fever/FireworkRainFeverController.h"
#include "gameplay/scene/GameplayScene.h"
#include "home/HomeAtRest.h"
#include "outside/MakersServers.h"
#include "outside/OutsideServices.h"
#include "outside/local/LocalStore.h"
#include "playtest/Solver.h"
#include "program/GameStart.h"
#include "program/ProgramOptions.h"
#include "shop/IAPController.h"
#include "shop/catalogue/ShopPackages.h"
#include "support/Journey.h"

namespace quillon {
namespace {

using Steps = std::vector<std::int32_t>;

// Rules.

TEST(CheckpointTest, OnlyAChestGivesAllItsRowsAndACopyKeepsThem) {
  FeverCheckpoint checkpoint{.Step = 4,
                             .RequiredPoints = 20,
                             .RewardType = RewardType::GAMEPLAY_BOOSTER,
                             .CurrencyRewards = {{CurrencyType::Coin, 50}},
                             .GameplayBoosterRewards = {{GameplayBoosterType::Hint, 2}, {GameplayBoosterType::Undo, 1}},
                             .TimedBoosterRewards = {{TimedBoosterType::UnlimitedLife, 90}}};
  // A booster type hands out just the first row of its own list: Hint 2 comes out, while Undo 1,
  // the coins and the timed booster stay behind.
  EXPECT_EQ(PrizesOf(checkpoint), (Prizes{{GameplayBoosterType::Hint, 2}}));
  // The checkpoint has no row of this kind, so the result is empty and no other row steps in.
  checkpoint.RewardType = RewardType::PRE_BOOSTER;
  EXPECT_EQ(PrizesOf(checkpoint), Prizes());
  // One row of coins, two gameplay boosters and one timed booster make the 4.
  checkpoint.RewardType = RewardType::CHEST;
  EXPECT_EQ(PrizesOf(checkpoint).size(), 4u);

  // The copy goes to the record's type and back. RequiredPoints doesn't survive the trip and
  // returns as 0, so the original's 20 is cleared too before the rest is compared.
  const auto back = CopyCheckpoint<FeverCheckpoint>(CopyCheckpoint<FeverCheckpointEntity>(checkpoint));
  checkpoint.RequiredPoints = 0;
  EXPECT_EQ(ToJson(back), ToJson(checkpoint));
}

// The 7 at index 3 comes out only with plusOne. The same call without it ends at 1, which is none
// of the listed slots, and a call with 3 as its first argument gets 0 and not the 7 that stands
// there.
TEST(FeverDataTest, TheLastSlotIsDrawnOnlyWithTheExtraOne) {
  const FeverData fever{.FeverSlotProbabilityList = {{2, 0}, {3, 0}, {4, 0}, {7, 1}}};
  EXPECT_EQ(fever.GetBubbleSlot(0, {0, 1, 2}, /*plusOne=*/true), 7);
  EXPECT_EQ(fever.GetBubbleSlot(0, {0, 1, 2}, /*plusOne=*/false), 1) << "no candidate";
  EXPECT_EQ(fever.GetBubbleSlot(1, {}, /*plusOne=*/false), 3) << "without weights, the first";
  EXPECT_EQ(fever.GetBubbleSlot(3, {}, /*plusOne=*/false), 0);
}

// A stretch runs from the checkpoint behind to the one ahead. Step 3 of the first 5 is 60 percent,
// and step 7 is 2 of the 5 steps from 5 to 10, so 40. A checkpoint just reached begins the next
// stretch at 0, except for the last: at 20 nothing lies ahead and the ring stays full.
TEST(LadderClimbTest, TheRingShowsTheWayToTheNextCheckpoint) {
  const LadderClimb climb{.Data = std::make_shared<LadderOfFameData>(
                              LadderOfFameData{.Checkpoints = {{.Step = 5}, {.Step = 10}, {.Step = 20}}})};
  for (auto [step, percent] : {std::pair{0, 0}, {3, 60}, {5, 0}, {7, 40}, {20, 100}})
    EXPECT_EQ(climb.StretchOf(step).PercentAt(step), percent) << step;
}

// At home.

TEST_F(SleepingEvents, TheGameLetsThemSleep) {
  // A whole level is won without a Wake call. The icons have to stay disabled, and the records
  // must still equal fresh ones, so that a sleeping event gathers nothing in secret.
  player.EnterLevel();
  player.Win();
  Settle();
  EXPECT_TRUE(Fever().IsDisabled());
  EXPECT_TRUE(Ladder().IsDisabled());
  EXPECT_TRUE(Treasure().IsDisabled());
  EXPECT_EQ(ToJson(Climb()), ToJson(LadderOfFameEntity()));
  EXPECT_EQ(ToJson(*player.Game().RewardMechanicEntity->Fever), ToJson(FeverEntity::FirstRun()));
}

// The points add up over the wins. 10 and 8 make 18, of which 15 fill the first step and 3 go to
// the second, which needs 20. The next 17 end the second step exactly, 30 bring a chest, and 375
// finish several steps at once with nothing left over, hence 0/120.
TEST_F(SleepingEvents, AFeverIsPlayedToItsGrandPrize) {
  const std::int32_t coins = player.Coins();
  WakeFever();
  WinFever(10);
  // WinFever returns at once, so the token is still in sight here.
  Look("fever-token");
  EXPECT_EQ(World::FindAll<FeverToken>().at(0)->TokenCount->Content(), "10");
  player.Idle();
  EXPECT_EQ(player.TextAt("Inner/Bar/Label"), "10/15");

  WinFever(8);
  EXPECT_EQ(player.Coins(), coins + 30) << "paid before it is shown";
  player.Idle();
  Look("fever-coins");
  // The key must close the reward screen and stop there: half a second later the screen is gone
  // and home has opened no popup of its own.
  player.Back();
  player.Wait(0.5);
  EXPECT_FALSE(player.CanTap("RewardScreen/Dim")) << "the screen takes the back key";
  EXPECT_EQ(player.Popups(), Lines());
  ExpectCoins(coins + 30);
  EXPECT_EQ(player.TextAt("Inner/Bar/Label"), "3/20");

  WinFever(17);
  player.Tap("RewardScreen/Dim");
  player.Idle();
  player.Tap("FeverPanel/Inner/Chest");
  Look("fever-bubble");
  player.Tap("FeverPanel/Inner");
  player.AwaitPopup("fever_bubble");
  player.Tap("Step4/Card");
  Look("fever-popup");
  EXPECT_TRUE(player.Sees("Pop more bubbles"));
  player.Tap("FeverPopup/Info");
  player.Wait(2);
  Look("fever-info");
  player.ClosePopups();

  WinFever(30);
  player.Idle();
  Look("fever-chest");
  player.Back();
  player.Idle();
  Look("fever-chest-open");
  player.Back();
  ExpectCoins(coins + 80);

  WinFever(375);
  Look("fever-doubler");
  // Under a running doubler a token begins with half its points, as the balloons' test shows. The
  // doubler that this very win brings must not do that to its own token.
  EXPECT_EQ(World::FindAll<FeverToken>().at(0)->TokenCount->Content(), "375") << "it has only won the doubler";
  player.Idle();
  Look("fever-several");
  EXPECT_TRUE(player.Sees("Rewards!"));
  player.Tap("ChestScreen/Touch");
  ExpectCoins(coins + 410);
  EXPECT_EQ(player.TextAt("Inner/Bar/Label"), "0/120");
  Look("fever-last");

  WinFever(500);
  player.Tap("ChestScreen/Touch");
  player.Tap("ChestScreen/Touch");
  ExpectCoins(coins + 810);
  EXPECT_EQ(player.TextAt("Inner/Plate/Time"), "Completed");
  Look("fever-completed");
  // The fever is completed, so even 1000 more points pay nothing.
  Fever().Climb().Collect(1000);
  EXPECT_EQ(player.Coins(), coins + 810) << "once a window";
}

// Collect pays the record at once, but the counter must keep the old sum until the reward lands.
// 18 points finish the first step, and 50 more go on from 3/20 past the second.
TEST_F(SleepingEvents, TheCounterShowsAFeversCoinsAsTheyLand) {
  WakeFever();
  for (const std::int32_t points : {18, 50}) {
    player.EnterLevel();
    player.Win();
    ASSERT_TRUE(player.Await([&] { return LastLevel().LevelWon(); }));
    // Read before Collect, this is the sum that the counter has to hold while the reward is on
    // show.
    const std::string coins = std::to_string(player.Coins());
    FeverClimb::Now(FeverType::Bubble).Collect(points);
    ASSERT_TRUE(player.Await(IsHomeAtRest));
    EXPECT_EQ(ShownCoins(), coins);
    Fever().ShowWin();
    player.Wait(3);
    EXPECT_EQ(ShownCoins(), coins);
    player.Idle();
    player.Back();
    ExpectCoins(player.Coins());
  }
  // These coins lose their show: four days on, the bubbles' window is over before ShowWin is
  // called. The counter has to catch up all the same.
  Fever().Climb().Collect(500);
  player.Away(4 * Player::Day);
  player.Wait(1);
  Fever().ShowWin();
  ExpectCoins(player.Coins());
}

// Four days after the Monday it is Friday, when the balloons' window is open and the bubbles' is
// not. The bubbles are fed nevertheless, to see that their panel stays disabled.
TEST_F(SleepingEvents, TheBalloonsTakeOverFromTheBubblesAndADoubledTokenShowsHalfItsPointsFirst) {
  player.Away(4 * Player::Day);
  Settle();
  WakeFever();
  FeverPanelOuter& balloons = *World::FindAll<FeverPanelOuter>().at(1);
  balloons.Feed(FeverClimb::Now(FeverType::Balloon));
  player.Wait(0.1);
  EXPECT_TRUE(Fever().IsDisabled());

  GrantPrizes({{TimedBoosterType::FeverX2, 15}}, "test", Arrival::Later);
  LastLevel().SetLevelWon(true);
  // These 14 points are already doubled: Collect adds them as they are, and the bar ends at 14.
  // Only the token goes by the running booster and begins with 7.
  balloons.Climb().Collect(14);
  balloons.ShowWin();
  Look("balloon-token");
  const Ref<Text> count = World::FindAll<FeverToken>().at(0)->TokenCount;
  EXPECT_EQ(count->Content(), "7");
  EXPECT_TRUE(player.Await([&] { return count && count->Content() == "14"; }, 3));
  player.Idle();
  EXPECT_TRUE(player.TextAt("Inner/Bar/Label").starts_with("14/"));
  player.Tap("FeverBalloonPanel/Inner");
  player.AwaitPopup("fever_balloon");
  Look("balloon-popup");
}

TEST_F(SleepingEvents, TheCounterShowsTheCoinsOfAFeverThatGivesWayToTheOther) {
  player.Away(4 * Player::Day);
  Settle();
  WakeFever();
  FeverPanelOuter& balloons = *World::FindAll<FeverPanelOuter>().at(1);
  balloons.Feed(FeverClimb::Now(FeverType::Balloon));
  player.Wait(0.1);
  // Collect without ShowWin leaves coins in the record that the counter doesn't know of, which the
  // next line makes sure of. Once the clock is back on Monday nobody will show that win, so the
  // counter has to take the sum over as the balloons give way.
  balloons.Climb().Collect(50);
  ASSERT_NE(ShownCoins(), std::to_string(player.Coins()));
  player.TurnClock(-4 * Player::Day);
  ExpectCoins(player.Coins());
}

TEST_F(SleepingEvents, AFeverOutlastsARestartAndBeginsAnewWithItsNextWindow) {
  const std::int32_t coins = player.Coins();
  WakeFever();
  WinFever(20);
  // The restart cuts the show short. Points and coins are in the record by then: 20 points are the
  // 15 of the first step and 5 of the next 20.
  player.Restart();
  Settle();
  WakeFever();
  ExpectCoins(coins + 30);
  EXPECT_EQ(player.TextAt("Inner/Bar/Label"), "5/20");

  // Kept as a number, because the record moves on to another round below.
  const std::int64_t start = Fever().Climb().Round.Start;
  player.Tap("FeverPanel/Inner");
  player.AwaitPopup("fever_bubble");
  // 18 days on it is Friday again, and the bubbles of that week are over. The popup closes by
  // itself, and the record already names the window to come, 21 days after the first, with no
  // points and not yet active.
  player.Away(18 * Player::Day);
  player.Wait(1);
  EXPECT_FALSE(player.IsOpen("fever_bubble"));
  Settle();
  EXPECT_EQ(player.TextAt("Inner/Plate/Time"), "FINISHED");
  const FeverEntity& record = *Fever().Climb().Entity;
  EXPECT_EQ(record.CurrentStartDateMs - start, 21 * Player::Day * 1000);
  EXPECT_EQ(record.CollectedPoints, 0);
  EXPECT_FALSE(record.Active) << "between two windows";
}

// Rewards lie on the steps 2, 4, 7, 10, 14 and 18. Three wins reach just the first of them, and 20
// more go past the top. Reaching a step pays nothing by itself; the coins come with the claim.
TEST_F(SleepingEvents, TheLadderIsClimbedToItsTop) {
  const std::int32_t coins = player.Coins();
  WakeLadder();
  WinLadder(3);
  Look("ladder-icon");
  EXPECT_EQ(player.TextAt("LadderOfFameIcon/Inner/Time/Label"), "CLAIM");
  player.Tap("LadderOfFameIcon/Inner");
  player.AwaitPopup("ladder_of_fame");
  player.Wait(1);
  // At step 3 this reward isn't reached yet, so touching it must not claim it.
  player.Tap("Step4/Reward/Touch");
  Look("ladder-popup");
  player.Tap("Frame/Info");
  player.Wait(2);
  Look("ladder-info");
  player.Tap("Continue");
  player.Tap("Step2/Reward/Claim");
  EXPECT_EQ(player.Coins(), coins + 50);
  Look("ladder-coins");
  player.Tap("RewardScreen/Dim");
  player.Tap("Frame/Close");
  ExpectCoins(coins + 50);

  WinLadder(20);
  player.Tap("LadderOfFameIcon/Inner");
  player.Wait(1);
  Look("ladder-top");
  // Claimed from the top down, and with step 2 taken earlier, the record still lists the steps in
  // ascending order. The arrow is for rewards whose button can't be reached where the popup
  // stands.
  for (const std::int32_t step : {18, 14, 10, 7, 4}) {
    const std::string claim = JoinText("Step", step, "/Reward/Claim");
    if (!player.CanTap(claim)) player.Tap("Frame/Arrow");
    player.Tap(claim);
    // These two end on the reward screen, which one tap closes. The others come in a chest, which
    // takes one tap to open and another to leave.
    if (step == 10 || step == 4) {
      player.Tap("RewardScreen/Dim");
      continue;
    }
    player.Tap("ChestScreen/Dim");
    if (step == 18) Look("ladder-chest");
    player.Tap("ChestScreen/Dim");
    player.Idle();
  }
  player.Tap("Frame/Close");
  ExpectCoins(coins + 850);
  EXPECT_EQ(Climb().ClaimedCheckpoints, (Steps{2, 4, 7, 10, 14, 18}));
  EXPECT_EQ(player.TextAt("LadderOfFameIcon/Inner/Time/Label"), "Completed");

  player.Restart();
  Settle();
  WakeLadder();
  EXPECT_TRUE(Ladder().IsDisabled()) << "until the next window";
  player.Away(4 * Player::Day);
  player.Wait(1);
  EXPECT_FALSE(Ladder().IsDisabled());
  EXPECT_EQ(Climb().CurrentLadderStep, 0);
}

// Eight wins pass the steps 2, 4 and 7, so three rewards wait. The restart lands on Thursday at
// ten, ten hours after the window's end, and the icon stays only until the last of them is
// claimed.
TEST_F(SleepingEvents, WhatWasLeftOnTheLadderWaitsAfterItsEnd) {
  const std::int32_t coins = player.Coins();
  WakeLadder();
  WinLadder(8);
  player.Restart(3 * Player::Day);
  Settle();
  WakeLadder();
  ASSERT_EQ(Climb().UnclaimedCheckpoints.size(), 3u);

  player.Tap("LadderOfFameIcon/Inner");
  player.Tap("Step2/Reward/Claim");
  player.Tap("RewardScreen/Dim");
  Look("ladder-finished");
  // ClaimAll pays the two that are left at once, but the counter must not jump ahead of the coins
  // that fly to it.
  const std::string shown = ShownCoins();
  player.Tap("ClaimAll");
  EXPECT_EQ(ShownCoins(), shown) << "until they land";
  Look("ladder-all");
  player.Tap("ChestScreen/Dim");
  ExpectCoins(coins + 150);
  EXPECT_FALSE(player.IsOpen("ladder_of_fame"));
  EXPECT_TRUE(Climb().UnclaimedCheckpoints.empty());
  EXPECT_TRUE(Ladder().IsDisabled());

  // By Friday the next window is open. The win makes step 1 and not 9, so the old climb isn't
  // carried on.
  player.Away(Player::Day);
  Settle();
  WinLadder(1);
  EXPECT_EQ(Climb().CurrentLadderStep, 1) << "the next climb counts";
}

TEST_F(SleepingEvents, TheLadderOpensAtMidnightInEveryZone) {
  // Round.Start is a moment and not a local time. Nine hours further east midnight comes 9 *
  // 3,600,000 ms earlier, so the difference is positive; at -8 it comes later and the difference
  // is negative. The last turn leads back to where it began.
  const std::int64_t midnight = LadderClimb::Now().Round.Start;
  for (const int hours : {9, -8, 0}) {
    player.SetZone(hours);
    EXPECT_EQ(midnight - LadderClimb::Now().Round.Start, hours * 3'600'000) << hours;
  }
}

TEST_F(SleepingEvents, NeitherZoneNorClockBeginsARoundAnewOrCostsIt) {
  const std::int32_t coins = player.Coins();
  WakeAll();
  WinLadder(3);
  player.Tap("LadderOfFameIcon/Inner");
  player.Tap("Step2/Reward/Claim");
  player.Tap("RewardScreen/Dim");
  player.ClosePopups();
  WinFever(18);
  player.Idle();
  player.Back();
  player.Idle();
  TakeFreeOffers(2);
  // 50 coins are from the ladder's second step, 30 from the first step of the bubbles and 50 from
  // the two free offers.
  ExpectCoins(coins + 130);

  // Zone is in hours and Turn in seconds. IsClosed restarts the game after each change; otherwise
  // it runs on through it.
  struct Mishap {
    const char* Name;
    int Zone;
    double Turn;
    bool IsClosed;
  };
  for (const auto& [name, zone, turn, isClosed] : {Mishap{"one hour west", -1, 0, true},
                                                   {"far west", -11, 0, false},
                                                   {"far east", 13, 0, true},
                                                   {"summer time", 1, 0, false},
                                                   {"a day back", 0, -Player::Day, true},
                                                   {"nine days back", 0, -9 * Player::Day, false},
                                                   {"a round ahead", 0, 4 * Player::Day, false},
                                                   {"years ahead", 0, 5000 * Player::Day, true}}) {
    SCOPED_TRACE(name);
    // Each mishap happens and is then undone, and the progress has to be there at the end.
    for (const bool isBack : {false, true}) {
      player.SetZone(isBack ? 0 : zone);
      player.TurnClock(isBack ? -turn : turn);
      if (isClosed) player.Restart();
      player.Wait(1);
      Settle();
      if (isClosed) WakeAll();
      player.Wait(1);
      // Under a turned clock another round may rightly be shown, so only the way back is judged. A
      // changed zone is judged both ways: 11 hours west it is still Sunday, 23 o'clock, before the
      // round's local start, and yet the round has to go on.
      if (turn != 0 && !isBack) continue;
      EXPECT_EQ(Climb().CurrentLadderStep, 3);
      EXPECT_EQ(Climb().ClaimedCheckpoints, Steps{2});
      EXPECT_EQ(player.TextAt("FeverPanel/Inner/Bar/Label"), "3/20");
      EXPECT_EQ(Fever().Climb().Entity->CollectedPoints, 18);
      EXPECT_EQ(Head(), 2);
    }
  }
  // Nothing may be offered or paid a second time, however often the rounds were looked up in
  // between.
  EXPECT_TRUE(Climb().UnclaimedCheckpoints.empty());
  ExpectCoins(coins + 130);
}

// Nine hours east the window ends on Wednesday at 15 o'clock of zone 0, and the clock is moved to
// 16. At -8 it is then only 8 in the morning of Wednesday, when that window would still be open.
// The two wins must not count there, as the player has already had this round. 40 hours later
// Friday begins in the west, and with it the next round.
TEST_F(SleepingEvents, ARoundThatWasOverInTheEastDoesNotGoOnInTheWest) {
  player.SetZone(9);
  WakeLadder();
  WinLadder(2);
  player.Away(2 * Player::Day + 6 * Player::Hour);
  Settle();
  ASSERT_EQ(Climb().UnclaimedCheckpoints.size(), 1u);
  player.SetZone(-8);
  player.Wait(1);
  WinLadder(2);
  EXPECT_EQ(Climb().CurrentLadderStep, 0);
  player.Away(Player::Day + 16 * Player::Hour);
  Settle();
  WinLadder(1);
  EXPECT_EQ(Climb().CurrentLadderStep, 1);
}

TEST_F(SleepingEvents, AWinCountsForTheRoundThatBeganDuringTheLevel) {
  WakeAll();
  WinLadder(1);
  TakeFreeOffers(2);
  player.EnterLevel();
  // The level is begun in Monday's round and won on Friday, in another one.
  Climb().SetPreLose();
  player.Away(4 * Player::Day);
  player.Win();
  Climb().SetWin();
  // On Friday only the balloons run. The same 20 points are offered to both fevers, and the
  // bubbles must not take them.
  FeverClimb::Now(FeverType::Bubble).Collect(20);
  FeverClimb::Now(FeverType::Balloon).Collect(20);
  // One step and not two: the win belongs to the new round, and the step of the old one stays
  // behind with it.
  EXPECT_EQ(Climb().CurrentLadderStep, 1);
  EXPECT_EQ(player.Game().RewardMechanicEntity->Fever->CollectedPoints, 0);
  EXPECT_EQ(player.Game().RewardMechanicEntity->FeverBalloon->CollectedPoints, 20);
  player.Restart();
  Settle();
  WakeAll();
  EXPECT_EQ(Climb().CurrentLadderStep, 1);
  EXPECT_EQ(Head(), 0) << "of the next round";
}

TEST_F(SleepingEvents, AnIconThatComesBackIntoViewShowsTheRecord) {
  WakeAll();
  WinLadder(2);
  EXPECT_EQ(player.TextAt("LadderOfFameIcon/Inner/Time/Label"), "CLAIM");
  EXPECT_TRUE(Ladder().NotificationBadge->Badge->IsActive());
  WinFever(18);
  player.Idle();
  player.Back();
  player.Idle();
  // A day back and forward again takes the events out of their windows and into them. Nothing is
  // won meanwhile, so what the icons say afterwards can only come from the record: 18 points as
  // 3/20, and a reward that still waits.
  for (const double turn : {-Player::Day, Player::Day}) {
    player.TurnClock(turn);
    player.Wait(1);
  }
  Settle();
  EXPECT_EQ(player.TextAt("FeverPanel/Inner/Bar/Label"), "3/20");
  EXPECT_EQ(player.TextAt("LadderOfFameIcon/Inner/Time/Label"), "CLAIM");
}

TEST_F(SleepingEvents, TheTreasureIsTakenOfferByOfferAndBeginsAgain) {
  const std::int32_t coins = player.Coins();
  WakeTreasure();
  Look("treasure-icon");
  player.Tap("EndlessTreasureIcon/Inner");
  player.AwaitPopup("endless_treasure_vertical");
  // Only the first slot can be taken. A tap on the second explains why and leaves the chain at 0.
  player.Tap("Slot2/EndlessOfferWide/Buy");
  EXPECT_TRUE(player.Sees("EARLIER OFFERS"));
  EXPECT_EQ(Head(), 0);
  player.Tap("Slot3/EndlessOfferWide/Row/Cell2/Prize/Info");
  Look("treasure-vertical");

  const std::string buy = "Slot1/EndlessOfferWide/Buy";
  // The first two offers are free and pay 30 and 20 coins, the third has a price.
  player.Tap(buy);
  player.Tap(buy);
  player.Idle();
  EXPECT_EQ(ShownCoins(), std::to_string(coins)) << "until they land";
  // Neither a tap without a network nor a cancelled sheet may move the chain or pay: the index
  // stays at 2.
  player.SetNetwork(false);
  player.Tap(buy);
  player.SetNetwork(true);
  player.Tap(buy);
  player.Tap("Sheet/Cancel");
  player.Idle();
  player.Back();
  EXPECT_EQ(Head(), 2);
  EXPECT_EQ(player.Coins(), coins + 50);

  // Six of the eight offers are left, so 2 + 6 leads round to 0. Those with a price need the
  // store's sheet and a Continue, while a free one is taken with the tap alone.
  for (const bool isSold : {true, false, false, true, false, true}) {
    player.Tap(buy);
    if (!isSold) continue;
    player.Tap("Sheet/Confirm");
    player.Tap("Continue");
  }
  player.Idle();
  EXPECT_EQ(Head(), 0);
  player.Tap("Frame/Close");
  ExpectCoins(coins + 8750);
}

TEST_F(SleepingEvents, TheTreasureKeepsItsPlaceWithinAWindowAndTheNextIsASnake) {
  WakeTreasure();
  player.Tap("EndlessTreasureIcon/Inner");
  player.Tap("Slot1/EndlessOfferWide/Buy");
  // An hour later the same window is still open, so the one offer taken still counts.
  player.Restart(Player::Hour);
  Settle();
  WakeTreasure();
  EXPECT_EQ(Head(), 1);

  player.Tap("EndlessTreasureIcon/Inner");
  // Now the window is over: the popup closes by itself and the icon goes. A day later the next one
  // begins at 0, with the other popup and its square offers.
  player.Away(2 * Player::Day);
  player.Wait(1);
  EXPECT_FALSE(player.IsOpen("endless_treasure_vertical"));
  EXPECT_TRUE(Treasure().IsDisabled());
  player.Away(Player::Day);
  Settle();
  EXPECT_EQ(Head(), 0);
  player.Tap("EndlessTreasureIcon/Inner");
  player.AwaitPopup("endless_treasure_vodor");
  player.Tap("Slot1/EndlessOfferSquare/Buy");
  player.Wait(0.1);
  player.Idle();
  player.Tap("Slot5/EndlessOfferSquare/Row/Cell2/Prize/Info");
  Look("treasure-snake");
  EXPECT_EQ(Head(), 1);
}

TEST_F(SleepingEvents, AnOfferThatTheStoreDeliversAfterARestartIsPaidAndLeavesTheChainOfItsRound) {
  WakeTreasure();
  player.Tap("EndlessTreasureIcon/Inner");
  // Two taps take the free offers and the third opens the store's sheet for the one at index 2. It
  // is still unanswered when the game closes.
  for (int tap = 0; tap < 3; tap++) player.Tap("Slot1/EndlessOfferWide/Buy");
  ASSERT_TRUE(player.Await([&] { return player.CanTap("Sheet/Confirm"); }));
  const RewardOfferData offer = Assets::Find<VeskEndlessConfig>("EndlessTreasureData")->VerticalEndlessOfferDataList[2];
  const Product bought{.Id = EndlessOffers::PackageOf(offer)->GetPlatformBasedPackageID(), .TransactionId = "late"};
  const std::int32_t coins = player.Coins();

  player.Restart(3 * Player::Day);
  Settle();
  WakeTreasure();
  TakeFreeOffers(0);
  // The new round is put on the same index as the late offer. A delivery that went by the index
  // alone would move this chain too.
  player.Game().ShopEntity->SetEndlessIndex(2);
  IAPController::Instance()->OnPurchased(&bought);
  Settle();
  ExpectCoins(coins + offer.Currencies.at(0).Quantity);
  EXPECT_EQ(Head(), 2) << "that of the next round stays";
  // Back in the round of the purchase, its own chain has gone from 2 to 3.
  player.TurnClock(-3 * Player::Day);
  player.Wait(1);
  EXPECT_EQ(Head(), 3);
}

TEST_F(SleepingEvents, WhatIsTakenAtTheEndOfARoundFliesHome) {
  const std::string buy = "Slot1/EndlessOfferWide/Buy";
  const std::int32_t coins = player.Coins();
  WakeTreasure();
  player.Tap("EndlessTreasureIcon/Inner");
  player.Tap(buy);
  // The round ends right after the tap, before the coins have been seen to land. They must reach
  // the counter although the icon goes.
  player.Away(2 * Player::Day);
  ExpectCoins(coins + 30);
  EXPECT_TRUE(Treasure().IsDisabled());

  player.TurnClock(-2 * Player::Day);
  player.Wait(1);
  player.Tap("EndlessTreasureIcon/Inner");
  player.Tap(buy);
  player.Tap(buy);
  // The answer takes 10 seconds, so the round ends between the confirmation and the delivery, and
  // the wait of 12 outlasts it. The cast throws if another kind of store is in place.
  dynamic_cast<LocalStore&>(*OutsideServices::Current().Store).AnswerSeconds = 10;
  player.Tap("Sheet/Confirm");
  player.Away(2 * Player::Day);
  player.Wait(12);
  player.Tap("Continue");
  // 30 and 20 coins are from the free offers and 900 from the one that was bought.
  ExpectCoins(coins + 950);
  EXPECT_EQ(player.Popups(), Lines());
  EXPECT_TRUE(Treasure().IsDisabled());
}

TEST_F(SleepingEvents, OffersThatNobodySellsAreLeftOut) {
  VeskEndlessConfig config = *Assets::Find<VeskEndlessConfig>("EndlessTreasureData");
  const RewardOfferData free{.ProductId = RewardOfferData::Free};
  // Nothing in the first list can be sold. In the second the two free offers remain once 999 is
  // dropped, and that isn't enough to show the treasure either.
  for (const EndlessOffers::List& offers :
       {EndlessOffers::List{{.ProductId = "999"}, {.ProductId = "soon"}}, {free, {.ProductId = "999"}, free}}) {
    config.VerticalEndlessOfferDataList = offers;
    Treasure().Feed(config);
    EXPECT_TRUE(Treasure().IsDisabled()) << "free offers alone would go round without end";
  }
}

TEST_F(SleepingEvents, ARoundKeepsItsEndWhereverTheScheduleIsMoved) {
  WakeAll();
  WinLadder(2);
  WinFever(10);
  TakeFreeOffers(2);
  auto ladder = std::make_shared<LadderOfFameData>(*LastLevel().LadderOfFameData);
  VeskFeverConfig fever = *Fever().Climb().Config;
  VeskEndlessConfig treasure = *Assets::Find<VeskEndlessConfig>("EndlessTreasureData");
  // All three windows are stretched to 14 days while their rounds run. If a running round took
  // over the new length, it would still be open on the Friday below, with its old progress.
  for (std::int64_t* duration : {&ladder->DurationSeconds, &fever.DurationSeconds, &treasure.DurationSeconds})
    *duration = 14 * UtilsDate::OneDayInSeconds;
  LastLevel().LadderOfFameData = ladder;
  // The ladder finds its changed table at the controller, but the fever and the treasure have to
  // be fed theirs.
  auto follow = [&] {
    Fever().Feed(FeverClimb::Now(FeverType::Bubble, std::make_shared<VeskFeverConfig>(fever)));
    Treasure().Feed(treasure);
    player.Wait(1);
  };
  follow();
  EXPECT_EQ(Climb().CurrentLadderStep, 2);
  EXPECT_EQ(Fever().Climb().Entity->CollectedPoints, 10);
  EXPECT_EQ(Head(), 2);

  player.Away(4 * Player::Day);
  Settle();
  follow();
  EXPECT_EQ(Climb().CurrentLadderStep, 0);
  EXPECT_EQ(Fever().Climb().Entity->CollectedPoints, 0);
  EXPECT_EQ(Head(), 0);
  EXPECT_TRUE(LadderClimb::Now().IsRunning()) << "nobody is shut out of the new round";
  EXPECT_TRUE(Fever().Climb().IsRunning());
  EXPECT_FALSE(Treasure().IsDisabled());
}

TEST_F(SleepingEvents, WinsDoNotCountWhileTheLadderIsSwitchedOff) {
  WakeLadder();
  WinLadder(1);
  *UtilsVesk::LadderSwitch = false;
  // These three wins are not made up for when the ladder is switched on again: the step is 1 and
  // not 4.
  WinLadder(3);
  WakeLadder();
  EXPECT_EQ(Climb().CurrentLadderStep, 1);
}

TEST_F(SleepingEvents, AnotherTableLeavesThePlayerOnHisStep) {
  WakeFever();
  WinFever(18);
  const std::int32_t coins = player.Coins();
  VeskFeverConfig changed = *Fever().Climb().Config;
  // 18 points are 3 into the second step as long as the first needs 15. Counted anew, 100 would
  // put the player back on the first step and 1 would leave him 17 into the second; he has to stay
  // at 3 with all three tables.
  for (const std::int32_t first : {100, 1, 15}) {
    changed.Checkpoints[0].RequiredPoints = first;
    const FeverClimb climb = FeverClimb::Now(FeverType::Bubble, std::make_shared<VeskFeverConfig>(changed));
    EXPECT_EQ(climb.CurrentGoal()->Checkpoint.Step, 2);
    EXPECT_EQ(climb.CurrentGoal()->Progress, 3);
    // The point is taken back at once, so the next table starts from 18 as well. That the coins
    // don't change shows that the first step isn't paid again.
    climb.Collect(1);
    climb.Entity->CollectedPoints--;
  }
  EXPECT_EQ(player.Coins(), coins);
}

TEST_F(SleepingEvents, ATableThatIsShortForAWhileTakesNoStepBack) {
  WakeAll();
  // The sum is spelled out by steps: two are done and the third has 3 points.
  WinFever(15 + 20 + 3);
  VeskFeverConfig changed = *Fever().Climb().Config;
  changed.Checkpoints.resize(1);
  // To this table of one step the fever looks completed. The point still has to count, so that the
  // full table finds the player on the third step with 4.
  FeverClimb::Now(FeverType::Bubble, std::make_shared<VeskFeverConfig>(changed)).Collect(1);
  const FeverClimb climb = FeverClimb::Now(FeverType::Bubble);
  EXPECT_EQ(climb.CurrentGoal()->Checkpoint.Step, 3);
  EXPECT_EQ(climb.CurrentGoal()->Progress, 4);

  WinLadder(7);
  auto ladder = std::make_shared<LadderOfFameData>(*LastLevel().LadderOfFameData);
  // The table now ends at step 4, below the player. The level that begins must still see the
  // waiting reward of step 7 and take no step away.
  ladder->Checkpoints.resize(2);
  LastLevel().LadderOfFameData = ladder;
  Climb().SetPreLose();
  EXPECT_EQ(Climb().CurrentLadderStep, 7) << "the chest up there isn't claimed yet";
}

// The window as moved runs from 65 to 65 + 216 = 281 and so covers 179. The player has already had
// everything up to 140, first in the round he left at 72 and then in the one from 72 to 140. The
// new round therefore begins at 140 and keeps the window's end.
TEST(EventRoundsTest, ANewRoundBeginsBehindAllThatThePlayerHasHad) {
  FeverEntity record;
  record.Active = true;
  record.CurrentStartDateMs = 72;
  record.CurrentEndDateMs = 140;
  record.LeftRounds.emplace_back().CurrentEndDateMs = 72;
  const RecurringWindow moved{65, 216, 10};
  EXPECT_EQ(RoundAt(179, moved, RecurringWindow::End::Inside, record), (TimeWindow{140, 281}));
}

TEST_F(SleepingEvents, ALostStepStaysLostWhereverTheNextLevelIsBegun) {
  WakeLadder();
  WinLadder(1);
  // A step is given up when a level begins and comes back only if that level is won. Here the
  // level is dropped and another one begun with the ladder off, so the step from 1 to 0 is final.
  // The win after the restart makes 1; with the lost step returned it would be 2.
  Climb().SetPreLose();
  player.Game().GameplayStateEntity->GameplayState.ClearState();
  *UtilsVesk::LadderSwitch = false;
  Climb().SetPreLose();
  player.Restart(Player::Hour);
  Settle();
  WakeLadder();
  Climb().SetWin();
  EXPECT_EQ(Climb().CurrentLadderStep, 1);
}

TEST(FeversInALevel, CoverNeitherTilesNorFireworks) {
  // Two upright screens and one on its side.
  for (const Vec2 size : {Vec2{720, 1280}, Vec2{540, 1200}, Vec2{960, 540}}) {
    SCOPED_TRACE(size.x);
    PlayerStart start = AtQuietHome(90);  // as wide and as high as boards get
    start.Date = "2027-01-07T10:00:00Z";
    start.Size = size;
    Player player(start);
    ComeHome(player);
    player.Game().LeaderboardEntity->NameChanged("Mia");
    FireworkRainController::JoinCompetition();
    player.EnterLevel();
    player.Idle();
    const GameplayFeverController& fireworks = *World::Find<FireworkRainFeverController>();
    for (const std::string layout : {"BubbleFever", "BalloonFever"}) {
      // As the tray does with those that it knows.
      Object& fever = Instantiate(*Layouts::Find(layout), fireworks.Owner().Parent());
      auto& panel = *fever.Get<GameplayFeverController>();
      panel.Initialize(/*initializedBySave=*/false, /*isDailyChallenge=*/false);
      panel.AddPointPositions(World::Find<GameplayCollectionArea>()->GetCollectionPositions());
      // Called before the measuring, so that the score's parent is brought to its place; the
      // second that follows gives it time to get there.
      panel.AnimateScoreParent();
      player.Wait(1);
      // Corner 0 gives the left edge, 2 the right and 1 the top, with y growing upwards. The score
      // has to begin inside the view, end to the left of the fireworks' score and stay below the
      // lowest tile.
      const UtilsScreen::Corners corners = panel.FeverScoreParent->Place().WorldCorners();
      EXPECT_GT(corners[0].x, View::Visible().Low().x);
      EXPECT_LT(corners[2].x, fireworks.FeverScoreParent->Place().WorldCorners()[0].x);
      for (const Ref<TileItem>& tile : GameplayScene::Instance()->TilesInPlay())
        EXPECT_GT(tile->RestingBounds().Low().y, corners[1].y) << layout;
      // Removed before the next layout is built, so that each is measured without the other.
      fever.Destroy();
      player.Wait(0.1);
    }
  }
}

// Awake for some rounds of each, with everything that a player does in between.

struct Waking {
  const char* Name;
  std::vector<int> Days;  ///< after the first Monday, on each of which the next rounds run
  // A panel whose type isn't listed is not fed and has to stay disabled.
  std::vector<FeverType> Fevers;
  bool Ladder = false, Treasure = false;
  bool WithFireworks = false;
};

// GoogleTest finds this by its name and prints the case by it, in place of the raw bytes of the
// struct.
void PrintTo(const Waking& waking, std::ostream* out) { *out << waking.Name; }

// Runs the same course for each Waking. WinALevel plays a level and hands its result to the
// events, PlayARound makes two such wins and checks what they add up to, and CountInEveryRound
// moves the clock from one round to the next. Wake has to follow each restart, or home stays
// asleep.
class AwakeEvents : public SleepingEvents, public testing::WithParamInterface<Waking> {
 protected:
  /// What home would do when it is entered.
  void Wake() {
    for (FeverPanelOuter* panel : World::FindAll<FeverPanelOuter>()) {
      if (std::ranges::count(GetParam().Fevers, panel->FeverType)) panel->Feed(FeverClimb::Now(panel->FeverType));
    }
    if (GetParam().Ladder) WakeLadder();
    if (GetParam().Treasure) WakeTreasure();
    player.Wait(0.1);
  }
  /// And a level.
  void WinALevel(std::int32_t points, bool isClosedWithin) {
    player.EnterLevel();
    Climb().SetPreLose();
    if (isClosedWithin) {
      // Two moves along a way that is known to win leave a begun level behind, and the solution
      // must have at least these two. The level goes on after the restart, so SetPreLose isn't
      // called a second time: the step given up at its start has to outlast the restart.
      const auto way = FindWayToWin(*GameplayScene::Instance());
      for (int i = 0; i < 2; i++) player.Take(way.at(std::size_t(i)));
      player.Wait(1);
      player.Restart(Player::Minute);
      Settle();
      Wake();
      player.EnterLevel();
    }
    player.Win();
    // A failed ASSERT leaves only this method. The caller goes on, which is why the loop over the
    // rounds asks HasFailure.
    ASSERT_TRUE(player.Await([&] { return LastLevel().LevelWon(); }));
    // Every listed fever is offered the points, and each decides by its own window whether they
    // count.
    for (const FeverType type : GetParam().Fevers) FeverClimb::Now(type).Collect(points);
    Climb().SetWin();
    Settle();
    ShowWin();
  }
  void ShowWin() {
    // One after the other, each with time to finish, so that two shows don't overlap. A reward
    // screen has to be closed before the ladder gets its turn.
    for (FeverPanelOuter* panel : World::FindAll<FeverPanelOuter>()) {
      panel->ShowWin();
      player.Idle();
    }
    if (RewardScreen::InFront()) player.Back();
    player.Idle();
    EXPECT_FALSE(RewardScreen::InFront());
    Ladder().ShowWin();
    player.Idle();
    EXPECT_EQ(player.Popups(), Lines());
  }

  /// Of an earlier round: they come first, while the next one counts.
  void ClaimWhatWasLeft() {
    const std::int32_t coins = player.Coins();
    EXPECT_EQ(player.TextAt("LadderOfFameIcon/Inner/Time/Label"), "CLAIM");
    player.Tap("LadderOfFameIcon/Inner");
    player.AwaitPopup("ladder_of_fame");
    // The popup belongs to a round that is over, so it could close by itself. Two seconds show
    // that it stays open.
    player.Wait(2);
    ASSERT_TRUE(player.IsOpen("ladder_of_fame"));
    player.Tap("ClaimAll");
    player.Tap("ChestScreen/Dim");
    // The earlier round ended on step 2, whose reward is 50 coins.
    ExpectCoins(coins + 50);
    EXPECT_EQ(player.Popups(), Lines());
  }

  void PlayARound(int day, bool hasRewardsLeft) {
    // The bubbles have the first three days of each week and the balloons the rest: day 9 is 9 % 7
    // = 2, so bubbles, and day 12 gives 5, so balloons.
    const bool bubbles = day % 7 < 3;
    FeverPanelOuter& running = *World::FindAll<FeverPanelOuter>().at(bubbles ? 0 : 1);
    FeverPanelOuter& other = *World::FindAll<FeverPanelOuter>().at(bubbles ? 1 : 0);
    const bool hasFever = std::ranges::count(GetParam().Fevers, running.FeverType) > 0;
    EXPECT_EQ(running.IsDisabled(), !hasFever);
    EXPECT_TRUE(other.IsDisabled()) << "both have the same place";

    WinALevel(20, /*isClosedWithin=*/false);
    const std::string bar = bubbles ? "FeverPanel/Inner/Bar/Label" : "FeverBalloonPanel/Inner/Bar/Label";
    // Either fever needs 15 points for its first step, so 20 leave 5 of the next 20. The 5 of the
    // second level make it 10.
    if (hasFever) EXPECT_EQ(player.TextAt(bar), "5/20");
    // Claimed between the two wins, so that the steps below also show that the claim doesn't
    // disturb the new climb.
    if (hasRewardsLeft) ClaimWhatWasLeft();
    WinALevel(5, /*isClosedWithin=*/true);
    if (hasFever) EXPECT_EQ(player.TextAt(bar), "10/20");

    if (GetParam().Ladder) EXPECT_EQ(Climb().CurrentLadderStep, 2);
    if (!GetParam().Treasure) return;
    if (GetParam().Ladder) {
      // The treasure's icon hangs below the ladder's. The top of its badge must not reach up into
      // the bottom of the ladder's countdown.
      const auto& below = dynamic_cast<const EndlessTreasureIconInner&>(*Treasure().InnerParent);
      const auto& above = dynamic_cast<const LadderOfFameIconInner&>(*Ladder().InnerParent);
      EXPECT_LT(below.NotificationBadge->Place().WorldCorners()[1].y, above.CountdownText->Place().WorldCorners()[0].y);
    }
    EXPECT_EQ(Head(), 0);
    player.Tap("EndlessTreasureIcon/Inner");
    player.Wait(1);
    const bool isSnake = player.IsOpen("endless_treasure_vodor");
    player.Tap(isSnake ? "Slot1/EndlessOfferSquare/Buy" : "Slot1/EndlessOfferWide/Buy");
    player.Idle();
    EXPECT_EQ(Head(), 1);
    player.ClosePopups();
  }
};

TEST_P(AwakeEvents, CountInEveryRound) {
  int today = 0;
  for (std::size_t round = 0; round < GetParam().Days.size() && !HasFailure(); round++) {
    const int day = GetParam().Days[round];
    SCOPED_TRACE(day);
    // The exchange hands back the day before and stores the new one. For the days 4 and 9 the
    // clock moves by 4 and then by 5.
    const double later = (day - std::exchange(today, day)) * Player::Day;
    // Every second round comes while the game runs. Then nothing is woken again, as the events
    // have to find the new round by themselves.
    const bool staysOpen = round % 2 == 1;
    staysOpen ? player.Away(later) : player.Restart(later);
    Settle();
    if (!staysOpen) Wake();
    if (GetParam().WithFireworks && round == 0) {
      player.Game().LeaderboardEntity->NameChanged("Mia");
      FireworkRainController::JoinCompetition();
      ASSERT_TRUE(FireworkRainController::IsStarted());
    }
    // Each round is left on step 2 with its reward unclaimed, so from the second on there is
    // something to collect first.
    PlayARound(day, /*hasRewardsLeft=*/GetParam().Ladder && round > 0);
    Look(JoinText("awake-", GetParam().Name, "-", day));
    // The fireworks are joined and judged in the first round alone. The woken events must not keep
    // the wins from the streak, the competition or the season pass.
    if (!GetParam().WithFireworks || round > 0) continue;
    for (const FeatureID other : {FeatureID::Streak, FeatureID::FireworkRain})
      EXPECT_GT(FeatureHandler::GetFeatureHandlerWithId(other)->FeatureRuntimeData.FeatureEntity->Points, 0);
    EXPECT_GT(player.Game().ActiveSeason->SeasonPassItemEntity->EarnedPoints(), 0);
  }
}

// The single cases show each event by itself; in the last one all are awake, and its days 4, 9, 12
// and 16 switch from balloons to bubbles and back.
INSTANTIATE_TEST_SUITE_P(, AwakeEvents,
                         testing::Values(Waking{.Name = "bubbles", .Days = {0, 9, 15}, .Fevers = {FeverType::Bubble}},
                                         Waking{
                                             .Name = "balloons", .Days = {4, 12, 18}, .Fevers = {FeverType::Balloon}},
                                         Waking{.Name = "ladder", .Days = {0, 4, 9, 12}, .Ladder = true},
                                         Waking{.Name = "treasure", .Days = {0, 4, 6, 9}, .Treasure = true},
                                         Waking{.Name = "all",
                                                .Days = {4, 9, 12, 16},
                                                .Fevers = {FeverType::Bubble, FeverType::Balloon},
                                                .Ladder = true,
                                                .Treasure = true,
                                                .WithFireworks = true}));

TEST(SleepingEventsInTheGallery, AllAreAwakeAndTheBalloonsArePlayedToTheEnd) {
  const RunSurroundings surroundings =
      Surround({.Headless = true, .Seed = 1, .Settings = {{"popup", "SleepingEventsPopup"}}, .Scene = "gallery"});
  MakersServers servers(surroundings);
  quillon::Run run(surroundings);
  StartGame(servers, "gallery");
  // Steps of a tenth of a second, so 10 frames make a second of play.
  auto play = [&](int seconds) {
    for (int frame = 0; frame < 10 * seconds; ++frame) run.Step(0.1);
  };
  play(4);
  const Ref<SleepingEventsPopup> stage = PopupManager::Instance()->FindPopup<SleepingEventsPopup>();
  EXPECT_FALSE(stage->Ladder->IsDisabled());
  EXPECT_FALSE(stage->Treasure->IsDisabled());

  const Ref<FeverPanelInner> panel = stage->Fevers.at(1)->Owner().GetInChildren<FeverPanelInner>();
  for (int level = 0; level < 16; ++level) {
    stage->WinFever(1);
    play(7);
    // The seven seconds must be enough for the win to be shown and for input to be free again; the
    // clicks below would otherwise come too early.
    ASSERT_TRUE(MorvelBase::IsInputActive());
    if (panel->RewardController->Owner().IsActive()) panel->RewardController->ContinueClicked();
    // A chest may need several clicks, so it is clicked every two seconds until it is gone.
    for (; panel->ChestController->Owner().IsActive(); play(2)) panel->ChestController->ChestClicked();
    play(4);
  }
  EXPECT_EQ(panel->CountdownText->Content(), "Completed");
}

}  // namespace
}  // namespace quillon
