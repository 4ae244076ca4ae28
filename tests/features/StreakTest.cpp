/*
 * Plays the win streak tower from end to end through a simulated player, then checks which content
 * packs a feature accepts or refuses. A test usually hands Tower's JSON to a Player as remote
 * config, wins, loses or leaves levels, and jumps the clock to move between rounds. It then
 * compares what the screen shows with what is saved, because a reward is booked before its
 * animation has run. Idle, ClosePopups or an Await lets the screen settle between an action and
 * the check that depends on it. A Heard listener has to exist before the action whose events it
 * counts.
 */
#include <gtest/gtest.h>

#include "config/models/events/VeskStreakConfig.h"
#include "data/Game.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/RewardMechanicEntity.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/core/json/Json.h"
#include "engine/system/Files.h"
#include "engine/system/Folders.h"
#include "events/DebugEvents.h"
#include "events/FirebaseEvents.h"
#include "features/FeatureContent.h"
#include "features/FeatureHandler.h"
#include "features/FeatureSchedule.h"
#include "features/streak/StreakChestPopup.h"
#include "features/streak/StreakData.h"
#include "features/streak/StreakPopup.h"
#include "framework/core/InputBlock.h"
#include "framework/popups/PopupManager.h"
#include "outside/LocalService.h"
#include "playtest/Player.h"
#include "popups/AutoPopupManager.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/RewardMechanicController.h"
#include "support/Heard.h"
#include "support/Journey.h"
#include "support/QuietHome.h"
#include "support/TemporaryFolder.h"

namespace quillon {
namespace {

using Names = std::vector<std::string>;

/// Monday to Friday on the player's clock, with the short first levels: 500 coins for two wins, a hint for three.
std::string Tower(std::string_view more = R"("UnlockLevel": 2, "Checkpoints": [2, 3])") {
  // 1704067200 is a Monday at midnight UTC; 432000 seconds are five days and the 172800 after them
  // two more, so the rounds repeat weekly. The text in more goes in ahead of the closing brace and
  // replaces the whole default, so a caller who changes the checkpoints has to repeat UnlockLevel
  // as well. The two rewards belong to two checkpoints, in their order.
  return JoinText(R"({"ID": 10, "StartSeconds": 1704067200, "DurationSeconds": 432000, "IntervalSeconds": 172800,
    "UseLocalTime": true, "Rewards": [{"Currencies": [{"Type": "Coin", "Quantity": 500}]},
    {"ChestIndex": 2, "GameplayBoosters": [{"Type": "Hint", "Quantity": 1}]}], )",
                  more, "}");
}

// Looks the handler up at each call instead of keeping it, so a call after Restart reaches the one
// that is registered then. A reference taken from here should not be carried across a restart.
FeatureRuntimeData& Streak() { return FeatureHandler::GetFeatureHandlerWithId(FeatureID::Streak)->FeatureRuntimeData; }

// Checks the config that ships with the game, not the one that Tower builds, so moving the shipped
// schedule to other weekdays fails here.
TEST(Streak, RunsFromMondayToFridayAsItsTeaserSays) {
  const std::string shipped = ReadWholeFile(Folders::Assets() / "remote/default_streak_config.json").value();
  const VeskStreakConfig schedule = FromJson<VeskStreakConfig>(shipped).value();
  // 1798416000 is 1092 days, or 156 whole weeks, after the Monday that Tower starts from, and so a
  // Monday too.
  constexpr std::int64_t monday = 1798416000, day = 86400;
  for (int i = 0; i < 7; ++i) {
    const std::int64_t noon = monday + i * day + day / 2;
    // Noon keeps the samples half a day away from either edge of a window. Days 0 to 4 are Monday
    // to Friday and must lie inside; 5 and 6 are the weekend and must not.
    EXPECT_EQ(WindowAt(schedule, noon).Holds(double(noon)), i < 5) << i;
  }
}

// Follows one round through a paid chest, a loss and a second climb. The second checkpoint is at
// 9, which four wins cannot reach, so whatever is paid comes from the first chest.
TEST(Streak, IsBuiltPaidLostAndBegunAgain) {
  Player player({.Level = 11, .Remote = {{"ql_streak_config", Tower(R"("UnlockLevel": 2, "Checkpoints": [2, 9])")}}});
  player.Idle();
  Heard<FirebaseEvents::StreakClaim> paid;
  WinALevel(player);
  EXPECT_FALSE(player.IsOpen("streak"));
  EXPECT_EQ(player.TextAt("StreakIcon/Inner/Wins"), "1");

  // Read after the first win, so the difference holds what the second win brings. The check below
  // asks for at least 500 because the level itself may pay coins too.
  const std::int32_t coins = player.Coins();
  WinALevel(player);
  EXPECT_GE(player.Coins(), coins + 500) << "booked with the win";
  EXPECT_EQ(player.Popups(), (Names{"streak", "chest_anim_popup"}));
  OpenChest(player);
  player.Idle();
  EXPECT_FALSE(player.IsOpen("streak"));
  EXPECT_TRUE(player.Await([&] { return player.Sees(std::to_string(player.Coins())); })) << "the counter catches up";

  player.EnterLevel();
  player.Lose();
  player.AwaitPopup("level_fail");
  EXPECT_TRUE(player.Await([&] { return player.Sees("win streak (2)"); }, 3)) << testing::PrintToString(player.Texts());
  // Leaving the game while the fail popup still offers to save the streak counts as a loss: the 2
  // points are gone after the restart.
  player.Restart();
  player.ClosePopups();
  EXPECT_EQ(Streak().FeatureEntity->Points, 0);

  // Counts from here on, while the first listener goes on counting from the start. The streak
  // climbs back to 2, but the first chest was claimed earlier in the same round, so this one stays
  // empty and the other stays at 1.
  Heard<FirebaseEvents::StreakClaim> paidAgain;
  WinALevel(player);
  WinALevel(player);
  EXPECT_EQ(player.TextAt("StreakIcon/Inner/Wins"), "2");
  EXPECT_FALSE(player.IsOpen("streak"));
  EXPECT_EQ(paid.Events.size(), 1u);
  EXPECT_TRUE(paidAgain.Events.empty()) << "a chest pays once a round";
  EXPECT_EQ(player.Warnings(), Names());
}

// With a checkpoint at 1, a single win is enough to make the tower due as soon as the player is
// home.
TEST(Streak, ItsTowerWaitsForAllThatFliesAndNothingCanBeTappedBefore) {
  Player player({.Level = 25, .Remote = {{"ql_streak_config", Tower(R"("UnlockLevel": 2, "Checkpoints": [1, 9])")}}});
  ComeHome(player);
  player.EnterLevel();
  player.Win();
  ASSERT_TRUE(player.Await([&] { return player.Screen() == "home"; }));
  // Stops at whichever comes first, free input or the tower. Had the input been free for even a
  // moment before, the wait would end without the tower and the next check would fail.
  ASSERT_TRUE(player.Await([&] { return !player.IsBlocked() || player.IsOpen("streak"); }));
  EXPECT_TRUE(player.IsOpen("streak"));
  // The piggy bank's label must already show the saved amount, which proves that its points landed
  // before the tower came up.
  const std::int32_t saved = player.Game().RewardMechanicEntity->PiggyBank.CurrentPiggyPoint;
  EXPECT_EQ(player.TextAt("PiggyBankIcon/Inner/Plate/Label"), std::to_string(saved));
}

// Two rewards overlap here: the coins of the chest are still flying when the daily gift is picked.
// The gift has to wait for the player's Claim and must not be swept along when the coins arrive.
TEST(Streak, ADailyGiftThatIsPickedWhileTheChestsCoinsLandStaysInItsBox) {
  Player player({.Level = 25, .Remote = {{"ql_streak_config", Tower(R"("UnlockLevel": 2, "Checkpoints": [1, 9])")}}});
  ComeHome(player);
  WinALevel(player);
  OpenChest(player);
  player.Tap("DailyGiftIcon/Inner");
  player.Tap("Table/Green");
  const RewardAnimationController& rewards = *player.Game().RewardAnimationController;
  // Makes sure that the overlap really happens; without it the rest would pass and prove nothing.
  ASSERT_TRUE(rewards.IsAnimating() && rewards.IsWaitingAnimation());
  player.AwaitPopup("daily_gift");
  player.Wait(3);
  // Three seconds are long enough for the coins to land, yet the gift is still held back until
  // Claim is tapped.
  EXPECT_TRUE(rewards.IsWaitingAnimation());
  player.Tap("DailyGiftPopup/Claim");
  player.Idle();
  EXPECT_EQ(player.TextAt("Coins/Counter/Amount"), std::to_string(player.Coins()));
}

// The fail popup is left open while its round runs out. It has to drop the streak text but still
// sell the continue, and the changed text must fit its place.
TEST(Streak, IsNoLongerAtStakeWhenItsRoundIsOver) {
  for (const int days : {5, 7}) {  // into the weekend, and into the next round
    SCOPED_TRACE(days);
    // Checkpoints at 5 and 9 keep the tower from opening after the one win.
    Player player({.Level = 12, .Remote = {{"ql_streak_config", Tower(R"("UnlockLevel": 2, "Checkpoints": [5, 9])")}}});
    player.Idle();
    WinALevel(player);
    player.EnterLevel();
    player.Lose();
    player.AwaitPopup("level_fail");
    ASSERT_TRUE(player.Await([&] { return player.Sees("win streak (1)"); }, 3));
    player.Away(days * Player::Day);
    player.Wait(2);
    EXPECT_FALSE(player.Sees("win streak ("));
    EXPECT_TRUE(player.CanTap("PlayOnCoin"));
    EXPECT_EQ(player.CutTexts(), Names());
  }
}

// A round that has begun keeps the window it began with, whatever config arrives during it. The
// first later config has rounds of one day (86400 + 518400 seconds are still a week), the second
// an unlock level of 99; either would shut the tower if it were applied at once.
TEST(Streak, ItsTowerIsOpenForTheWholeRoundWhateverLaterOnesAreLike) {
  for (const char* later : {R"({"DurationSeconds": 86400, "IntervalSeconds": 518400})", R"({"UnlockLevel": 99})"}) {
    SCOPED_TRACE(later);
    Player player({.Level = 12, .Remote = {OnlyOpens({}), {"ql_streak_config", Tower()}}});
    ComeHome(player);
    WinAndComeHome(player);
    player.SetRemote("ql_streak_config", later);
    // Two days on, the new config is loaded but the old round is still running. The three days
    // added below make five, the full length of the round, and then the open tower has to close by
    // itself.
    player.Restart(2 * Player::Day);
    ComeHome(player);
    player.Tap("StreakIcon/Inner");
    player.Wait(5);
    EXPECT_TRUE(player.IsOpen("streak"));
    player.Away(3 * Player::Day);
    player.Wait(5);
    EXPECT_FALSE(player.IsOpen("streak"));
  }
}

// An ad saves the streak just as coins do, but without costing any. One win before the loss and
// one after the ad make 2 points; had the loss been booked, it would be 1.
TEST(Streak, IsSavedByPlayingOnForAnAd) {
  Player player(
      {.Level = 12,
       .Remote = {{"ql_streak_config", Tower()},
                  {"ql_rewarded_config", R"({"LevelFailOffer": {"IsEnabled": true, "ShowLimitPerLevel": 1}})"}}});
  player.Idle();
  WinALevel(player);
  player.EnterLevel();
  player.Lose();
  player.AwaitPopup("level_fail");
  player.Wait(12);  // the ad is loaded
  // Read once the earlier win is paid out and before the ad, so that equal coins afterwards mean
  // that playing on was free.
  const std::int32_t coins = player.Coins();
  // Must be listening before the tap, since the offer is reported while the ad is being used.
  Heard<FirebaseEvents::LevelEndOfferUsed> offers;
  player.Tap("PlayOnAd");
  player.Tap("TestAd/Done");
  ASSERT_TRUE(player.Await([&] { return player.Popups().empty(); }));
  player.Idle();
  EXPECT_EQ(player.Coins(), coins);
  ASSERT_EQ(offers.Events.size(), 1u);
  EXPECT_EQ(offers.Events[0].LeoType, "rewarded");
  // Wins the very board that had been lost, without playing it to its end.
  EventBus<DebugEvents::WinCurrentLevel>::Raise({});
  EXPECT_EQ(Streak().FeatureEntity->Points, 2);
}

// Paying saves the streak even if the board is then left, so home still shows 2. Losing again and
// going home without paying brings it to 0. Checkpoints at 8 and 9 keep the tower out of the way.
TEST(Streak, ThatWasSavedForCoinsIsSeenAtHomeAndLostWithTheLevel) {
  Player player({.Level = 12,
                 .Coins = 5000,
                 .Remote = {{"ql_streak_config", Tower(R"("UnlockLevel": 2, "Checkpoints": [8, 9])")}}});
  player.Idle();
  for (int win = 0; win < 2; win++) WinAndComeHome(player);
  // Leaves the choice on the fail popup to the caller, as the two losses differ in nothing else.
  const auto loseAnd = [&](std::string_view choice) {
    player.EnterLevel();
    player.Lose();
    player.Tap(choice);
    player.Idle();
  };
  loseAnd("PlayOnCoin");
  player.Tap("TopView/Back");
  ComeHome(player);
  EXPECT_EQ(player.TextAt("StreakIcon/Inner/Wins"), "2");
  loseAnd("Others/Home");
  ComeHome(player);
  EXPECT_EQ(player.TextAt("StreakIcon/Inner/Wins"), "0");
}

// A hint taken before the first tap does not put the streak at stake, so leaving keeps the 1. It
// does not protect it either: the loss that follows gives 0, and the next win starts again at 1.
TEST(Streak, IsNotInsuredByAHint) {
  Player player({.Level = 12, .Remote = {{"ql_streak_config", Tower(R"("UnlockLevel": 2, "Checkpoints": [8, 9])")}}});
  player.Idle();
  WinAndComeHome(player);
  player.EnterLevel();
  player.Tap("Hint/Button");
  player.Wait(2);
  player.Tap("TopView/Back");
  ComeHome(player);
  EXPECT_EQ(player.TextAt("StreakIcon/Inner/Wins"), "1") << "nothing is at stake before the first tap";
  player.EnterLevel();
  player.Lose();
  player.Tap("Others/Home");
  ComeHome(player);
  EXPECT_EQ(player.TextAt("StreakIcon/Inner/Wins"), "0");
  WinAndComeHome(player);
  EXPECT_EQ(player.TextAt("StreakIcon/Inner/Wins"), "1");
}

// The daily challenge is a level outside the streak. Losing it must not show the streak text on
// the fail popup, and the point from the normal level stays.
TEST(Streak, IsNotAtStakeInTheDaysLevel) {
  Player player({.Level = 12, .Remote = {{"ql_streak_config", Tower()}}});
  player.Idle();
  WinALevel(player);
  player.EnterLevel();
  player.Tap("TopView/Back");
  player.Idle();
  player.ClosePopups();
  player.Tap("DailyChallenge/Challenge");
  player.Lose();
  player.AwaitPopup("level_fail");
  player.Wait(1);
  EXPECT_FALSE(player.Sees("win streak ("));
  EXPECT_EQ(Streak().FeatureEntity->Points, 1);
}

// Checkpoints at 1 and 2 give a chest for each of the two wins, and the second one is the roof.
// The round is then finished although its days are not over, so the icon cannot be tapped until
// the next window.
TEST(Streak, TheChestOnTheRoofEndsTheRoundAndTheNextWeekBringsANewOne) {
  Player player({.Level = 2, .Remote = {{"ql_streak_config", Tower(R"("UnlockLevel": 2, "Checkpoints": [1, 2])")}}});
  for (int floor = 1; floor <= 2; floor++) {
    WinALevel(player);
    OpenChest(player);
    player.Idle();
  }
  player.ClosePopups();
  EXPECT_EQ(Streak().State, FeatureState::Finished);
  EXPECT_FALSE(player.CanTap("StreakIcon/Inner"));

  // Seven days are one whole period of the schedule, so the player lands on the same weekday of
  // the next round. Wins and claimed chests must both start from nothing.
  player.Away(7 * Player::Day);
  player.Wait(4);
  player.ClosePopups();
  EXPECT_EQ(player.TextAt("StreakIcon/Inner/Wins"), "0");
  EXPECT_TRUE(Streak().ClaimedRewardIndexes().empty());
}

// Goes through the levels in one session: at 3 there is no icon, at 4 the teaser names level 5,
// and at 5 the tower itself opens. The icon has to appear and change its popup without a restart.
TEST(Streak, IsAnnouncedAndThenBeginsWithoutARestart) {
  Player player(
      {.Level = 2,
       .Remote = {{"ql_streak_config", Tower(R"("EligibilityLevel": 4, "UnlockLevel": 5, "Checkpoints": [2, 3])")}}});
  WinAndComeHome(player);  // an icon that comes after that takes another way in
  EXPECT_FALSE(player.CanTap("StreakIcon/Inner"));
  WinALevel(player);
  player.ClosePopups();
  player.Tap("StreakIcon/Inner");
  player.AwaitPopup("streak_eligibility");
  EXPECT_TRUE(player.Sees("level 5"));

  WinALevel(player);
  player.ClosePopups();
  player.Tap("StreakIcon/Inner");
  player.AwaitPopup("streak");
  EXPECT_EQ(player.CutTexts(), Names());
  // Checked before the tap, so that the 500 seen afterwards can have come from the chest alone.
  EXPECT_FALSE(player.Sees("500"));
  player.Tap("Floor#2/Reward/Chest");
  player.Wait(0.5);
  EXPECT_TRUE(player.Sees("500")) << "a chest tells what it holds";
}

// The chest is booked with the win, before the tower shows it. If the game ends in between, the
// restart must neither show it again nor pay it twice; index 0, the first checkpoint, counts as
// claimed.
TEST(Streak, AChestThatWasEarnedButNotSeenCountsAsOpenAfterARestart) {
  Player player({.Level = 2, .Remote = {{"ql_streak_config", Tower(R"("UnlockLevel": 2, "Checkpoints": [1, 3])")}}});
  player.EnterLevel();
  player.Win();
  ASSERT_TRUE(player.Await([&] { return player.IsOpen("streak"); }));
  // Already includes the chest's coins, as the tower is open by now. An equal number after the
  // restart means nothing was lost or added.
  const std::int32_t coins = player.Coins();
  player.Restart();
  player.Idle();
  EXPECT_FALSE(player.IsOpen("streak"));
  EXPECT_EQ(player.Coins(), coins);
  EXPECT_EQ(Streak().ClaimedRewardIndexes(), std::vector{0});
}

TEST(Streak, AChestThatIsEarnedBeforeItsIconHasComeIsOpenedToo) {
  Player player({.Level = 11, .Remote = {{"ql_streak_config", Tower()}}});
  WinAndComeHome(player);
  // Has to be set before the restart, so that the feature loads slowly and the second win is made
  // before its icon is there.
  player.Servers().SetDelay(3.3);
  player.Restart();
  WinALevel(player);
  ASSERT_EQ(player.Popups(), (Names{"streak", "chest_anim_popup"}));
  OpenChest(player);
  player.ClosePopups();
  EXPECT_EQ(player.TextAt("StreakIcon/Inner/Wins"), "2");
  EXPECT_TRUE(player.Sees(std::to_string(player.Coins())));
}

// The saved data is bent so that chest 0 is earned but not claimed. The win takes the points from
// 1 to 2, short of the checkpoint at 3, so the tower opens with no new chest and waits for Back.
// The level's own chest must not cover it and comes right after.
TEST(Streak, ALevelChestOpensAfterATowerThatThePlayerHasToClose) {
  Player player({.Level = 39, .Remote = {{"ql_streak_config", Tower(R"("UnlockLevel": 2, "Checkpoints": [1, 3])")}}});
  ComeHome(player);
  FeatureEntity& round = *Streak().FeatureEntity;
  round.Points = 1;
  round.EarnedRewardIndexes = {0};  // by a game that ended before the chest was shown
  WinALevel(player);
  ASSERT_EQ(player.Popups(), Names{"streak"});
  player.Back();
  player.AwaitPopup("chest_anim_popup");
}

// Closing the tower in the middle of its animation would skip the chest. Back must therefore do
// nothing at that moment, even when the input block has been lifted from elsewhere.
TEST(Streak, ATowerWhoseBalloonIsOnItsWayToAChestCannotBeClosed) {
  Player player({.Level = 11, .Remote = {{"ql_streak_config", Tower()}}});
  player.Idle();
  WinALevel(player);
  player.EnterLevel();
  player.Win();
  ASSERT_TRUE(player.Await([&] { return player.IsOpen("streak"); }));
  player.Wait(0.5);
  GiveInputBack(InputBlock::Prioritized);  // as a popup does that was opened in the same moment
  player.Back();
  player.AwaitPopup("chest_anim_popup");
}

// With the first checkpoint at 2, a win carried over would show at once: 1 + 1 would earn a chest.
// Instead the points are 1 and no chest is earned, both a week ahead and three weeks back.
TEST(Streak, ALevelThatIsLeftUntouchedCostsNothingAndWinsDoNotCarryOverIntoTheNextRound) {
  Player player({.Level = 5, .Remote = {{"ql_streak_config", Tower(R"("UnlockLevel": 2, "Checkpoints": [2, 3])")}}});
  WinALevel(player);
  player.EnterLevel();
  player.Tap("TopView/Back");
  player.Idle();
  player.ClosePopups();
  ASSERT_EQ(player.Screen(), "home");
  EXPECT_EQ(player.TextAt("StreakIcon/Inner/Wins"), "1");

  for (const int days : {7, -21}) {
    player.EnterLevel();
    // The clock jumps while the level is open, so the win belongs to the round that is running
    // when it is made, not to the one in which the level was entered.
    player.Away(days * Player::Day);
    player.Wait(3);
    player.Win();
    player.Idle();
    EXPECT_EQ(Streak().FeatureEntity->Points, 1) << days << " days";
    EXPECT_TRUE(Streak().FeatureEntity->EarnedRewardIndexes.empty());
    player.ClosePopups();
  }
}

// Leaves a board in two states, untouched across a restart and begun across a visit at home.
// Neither may cost a point, so the count goes 1, 2, 3. The 5000 coins pay for playing on.
TEST(Streak, GoesOnWithABoardThatWasLeft) {
  Player player({.Level = 12,
                 .Coins = 5000,
                 .Remote = {{"ql_streak_config", Tower(R"("UnlockLevel": 2, "Checkpoints": [5, 6])")}}});
  WinALevel(player);
  player.EnterLevel();
  player.Tap("TopView/Back");
  player.Idle();
  player.Restart();
  WinALevel(player);
  EXPECT_EQ(Streak().FeatureEntity->Points, 2) << "untouched, it outlasts the game";

  player.EnterLevel();
  player.Lose();
  player.Tap("PlayOnCoin");
  player.Tap("TopView/Back");
  player.Idle();
  WinALevel(player);
  EXPECT_EQ(Streak().FeatureEntity->Points, 3) << "begun, it outlasts a visit at home";
}

TEST(Streak, TheCoinsOfAChestReachTheCounterEvenIfItsRoundIsLeftOnTheWayToIt) {
  // A point on the way from the win to the chest at which the clock is moved; HasCome is polled
  // until it holds.
  struct Moment {
    const char* Name;
    std::function<bool(Player&)> HasCome;
  };
  const Moment moments[] = {
      {"won", [](Player&) { return !Streak().AreEarnedRewardsClaimed(); }},
      {"at home", [](Player& player) { return player.Screen() == "home"; }},
      // The level's own chest then waits behind the tower.
      {"about to open", [](Player& player) { return player.Game().AutoPopupManager->IsRewardPopupWaiting(); }}};
  for (const Moment& moment : moments) {
    for (const int days : {5, -14}) {  // it ends, or the clock is set back
      SCOPED_TRACE(JoinText(moment.Name, ", ", days, " days"));
      Player player(
          {.Level = 39, .Remote = {{"ql_streak_config", Tower(R"("UnlockLevel": 2, "Checkpoints": [1, 3])")}}});
      player.EnterLevel();
      player.Win();
      ASSERT_TRUE(player.Await([&] { return moment.HasCome(player); }));
      // The round vanishes under a chest that is booked but not yet shown. The tower must stay
      // away, while the 500 coins are kept and the counter still catches up with them.
      player.Away(days * Player::Day);
      player.Idle();
      player.Wait(2);
      EXPECT_FALSE(player.IsOpen("streak"));
      player.ClosePopups();
      EXPECT_GE(player.Coins(), 500);
      EXPECT_EQ(player.TextAt("Coins/Counter/Amount"), std::to_string(player.Coins()));
    }
  }
}

/// Each win brings a chest with coins and likes, and every other one two.
PlayerStart WithRichChests() {
  // The same chest serves as the reward of all four floors and of the level chests at 10, 12 and
  // so on up to 22. The four checkpoints below match the four floors, so changing one number means
  // changing the other.
  const std::string chest = R"({"Currencies": [{"Type": "Coin", "Quantity": 500}, {"Type": "Like", "Quantity": 30}]})";
  std::string floors, levels;
  for (int floor = 1; floor <= 4; floor++) floors += (floor > 1 ? ", " : "") + chest;
  for (int level = 10; level < 24; level += 2)
    levels += JoinText(level > 10 ? ", " : "", R"({"Level": )", level, R"(, "Reward": )", chest, "}");
  const std::string tower =
      JoinText(R"({"ID": 10, "StartSeconds": 1704067200, "DurationSeconds": 432000, "IntervalSeconds": 172800,
    "UseLocalTime": true, "UnlockLevel": 2, "Checkpoints": [1, 2, 3, 4], "Rewards": [)",
               floors, "]}");
  return {.Level = 11,
          .Remote = {{"ql_streak_config", tower},
                     {"ql_level_chest_config", JoinText(R"({"LevelChestList": [)", levels, "]}")}}};
}

// One win brings two chests with 30 likes each, and all 60 are booked at once. After the first
// chest the counter must still be 30 behind; after the second it must be level.
TEST(Streak, OfTwoChestsEachBringsItsOwnLikes) {
  Player player(WithRichChests());
  player.Idle();
  WinALevel(player);
  for (const int yetToCome : {30, 0}) {
    OpenChest(player, yetToCome > 0 ? "OpeningChest/Background" : "OpeningChest/Continue");
    player.Idle();
    EXPECT_EQ(player.TextAt("Likes/Amount"), std::to_string(player.Likes() - yetToCome));
  }
}

/// Something happens to the clock, too.
class ChestsOnTheWay : public testing::TestWithParam<std::uint64_t> {};

// Whatever happens to clock and network while chests are flying, the counters must end up at the
// saved amounts. The dice are seeded by the parameter, so a failing seed plays out the same way
// again.
TEST_P(ChestsOnTheWay, ReachTheCountersOrAreNotWaitedFor) {
  Player player(WithRichChests());
  player.Idle();
  Random dice(GetParam());
  for (int win = 1; win <= 10; win++) {
    player.EnterLevel();
    player.Win();
    player.Wait(dice.Float(0, 12));
    // Int leaves out its upper bound, so 9 fits the nine entries; the bound has to change along
    // with the list. The zero keeps the plain case in the mix.
    const int days = std::vector{0, 1, 5, 7, 30, -1, -7, -14, -30}.at(std::size_t(dice.Int(0, 9)));
    SCOPED_TRACE(JoinText("win ", win, ", ", days, " days, on the screen: ", player.Screen()));
    // The network is down in one of three cases while the clock jumps. It is back before the
    // counters are compared.
    player.SetNetwork(dice.Int(0, 3) > 0);
    player.Away(days * Player::Day);
    player.Wait(dice.Float(0, 6));
    player.SetNetwork(true);
    player.ClosePopups();
    player.Wait(2);
    ASSERT_EQ(player.TextAt("Coins/Counter/Amount"), std::to_string(player.Coins()));
    ASSERT_EQ(player.TextAt("Likes/Amount"), std::to_string(player.Game().MainCurrencyEntity->Likes));
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, ChestsOnTheWay, testing::Range<std::uint64_t>(0, 4));

/// The offset of a time zone from UTC, in hours.
class StreakInZone : public testing::TestWithParam<int> {};

// The round ends at midnight on the player's own clock. It is 10:00 UTC, so that midnight is 14
// hours minus the offset away: 22 hours at -8 and 5 hours at +9. Stopping two minutes short leaves
// a countdown that starts with 01 after the waits.
TEST_P(StreakInZone, EndsAtMidnightOnThePlayersWall) {
  Player player({.Level = 5,
                 .Date = "2027-01-08T10:00:00Z",  // a Friday
                 .Remote = {{"ql_streak_config", Tower()}},
                 .Arrange = [](Game& game) { game.RewardMechanicEntity->StreakShown = true; }});
  // The device clock is handed out as const, so the cast is needed to set its zone, which counts
  // in minutes. The dynamic_cast throws if the clock is of another kind.
  const_cast<HandClock&>(dynamic_cast<const HandClock&>(Time::Device())).Zone = GetParam() * 60;
  player.ClosePopups();
  player.Away((14 - GetParam()) * Player::Hour - 2 * Player::Minute);
  player.Wait(2);
  player.ClosePopups();
  EXPECT_TRUE(player.TextAt("StreakIcon/Inner/Plate/Label").starts_with("01:")) << "a minute and some seconds";
  player.Tap("StreakIcon/Inner");
  player.Idle();
  EXPECT_TRUE(player.IsOpen("streak"));

  // Crosses midnight with the tower open: it must close by itself, and its icon must not open it
  // again.
  player.Away(2 * Player::Minute);
  player.Wait(2);
  EXPECT_FALSE(player.IsOpen("streak"));
  player.ClosePopups();
  EXPECT_FALSE(player.CanTap("StreakIcon/Inner"));
}

// One zone on either side of UTC: at -8 local midnight comes after the one in UTC, at +9 before
// it.
INSTANTIATE_TEST_SUITE_P(, StreakInZone, testing::Values(-8, 9));

// Tower has two rewards, so these lists are one too short, one too long, and one with a single
// floor far out of reach. Five points are past the first two and nowhere near the third. The tower
// has to open and give the input back in all three.
TEST(Streak, ATowerThatDoesNotFitItsRewardsStillOpens) {
  for (const char* checkpoints : {"[1]", "[1, 2, 3]", "[2000000]"}) {
    Player player(
        {.Level = 2,
         .Remote = {{"ql_streak_config", Tower(JoinText(R"("UnlockLevel": 2, "Checkpoints": )", checkpoints))}},
         .Arrange = [](Game& game) { game.RewardMechanicEntity->StreakShown = true; }});
    player.ClosePopups();
    Streak().FeatureEntity->Points = 5;
    player.Tap("StreakIcon/Inner");
    player.AwaitPopup("streak");
    player.Idle();
    EXPECT_FALSE(player.IsBlocked()) << checkpoints;
  }
}

// An empty list of checkpoints leaves nothing to climb to, so the icon cannot be tapped although
// level and date would allow it.
TEST(Streak, WithoutAChestThereIsNoTower) {
  Player player({.Level = 12, .Remote = {{"ql_streak_config", Tower(R"("UnlockLevel": 2, "Checkpoints": [])")}}});
  ComeHome(player);
  EXPECT_FALSE(player.CanTap("StreakIcon/Inner"));
}

TEST(Streak, TheTowersOwnChestScreenOpensAndClosesBoth) {
  Player player({.Level = 2, .Remote = {{"ql_streak_config", Tower()}}});
  player.ClosePopups();
  player.Tap("StreakIcon/Inner");
  player.AwaitPopup("streak");
  Heard<MetaEvents::LadderOfFameChestScreenDismissed> dismissed;
  // Reaches the chest screen inside the open tower directly, without earning a chest. The first
  // tap must leave the tower open, the second closes it as well, and the dismissal is reported
  // once for both.
  PopupManager::Instance()->FindPopup<StreakPopup>()->Owner().GetInChildren<StreakChestPopup>()->ShowReward(
      "_CHESTS/_GOLD");
  player.Tap("ChestScreen/Dim");
  player.Idle();
  EXPECT_TRUE(player.IsOpen("streak"));
  player.Tap("ChestScreen/Dim");
  player.Idle();
  EXPECT_FALSE(player.IsOpen("streak"));
  EXPECT_EQ(dismissed.Events.size(), 1u);
}

TEST(Streak, ACheckpointSurvivesItsShortForm) {
  // Goes from checkpoint to entity to JSON and all the way back. Comparing the JSON of both ends
  // shows a field that was dropped or swapped in the short form.
  const StreakCheckpoint checkpoint{3, 1, {{CurrencyType::Coin, 5}}, {{GameplayBoosterType::Hint, 2}}, {}, {{{}, 30}}};
  EXPECT_EQ(ToJson(ToCheckpoint(FromJson<StreakCheckpointEntity>(ToJson(ToEntity(checkpoint))).value())),
            ToJson(checkpoint));
}

// Content.

TEST(FeatureContent, OneThatDoesNotComeSwitchesOffItsFeatureAlone) {
  for (const char* fault : {"content_failing", "content_missing"}) {
    // The date is a Thursday, when the streak is running, so its icon shows that a fault in one
    // feature's pack leaves the others alone.
    Player player({.Level = 25, .Date = "2027-01-07T10:00:00Z", .Settings = {{fault, "Feature9"}}});
    player.Wait(5);
    player.ClosePopups();
    EXPECT_EQ(FeatureHandler::GetFeatureHandlerWithId(FeatureID::FireworkRain)->FeatureRuntimeData.State,
              FeatureState::Disabled);
    EXPECT_TRUE(player.CanTap("StreakIcon/Inner")) << fault;
  }
}

TEST(FeatureContent, APackThatHoldsSomethingElseIsNoContent) {
  const TemporaryFolder folder;
  // A list, plain text and an object of another shape: valid JSON alone is not enough to be taken
  // as content.
  for (const char* text : {"[1, 2]", "no JSON", R"({"Levels": []})"}) {
    WriteWholeFile(folder / "Feature.json", text);
    EXPECT_FALSE(ReadContent<FeatureContent>(folder / "Feature.json")) << text;
  }
}

TEST(FeatureContent, ThatOfAnotherFeatureIsRefusedAndPopupsAreNamedAndDressedByTheirOwn) {
  Player player({.Level = 16});
  player.ClosePopups();
  // A copy, so that the running streak keeps its own content when the asset holder is exchanged
  // below.
  const auto content = std::make_shared<FeatureContent>(*Streak().GetContent());
  const auto stranger = std::make_shared<FeatureHandler>(
      std::make_shared<FeatureVeskConfig>(FeatureVeskConfig{.ID = 9}), FeatureEndType::WaitForClaimOrCompensate);
  stranger->ContentCallback(content);
  // Refusing still counts as an answer: the handler is initialized and stays disabled instead of
  // waiting on.
  EXPECT_TRUE(stranger->ContentInitialized);
  EXPECT_EQ(stranger->FeatureRuntimeData.State, FeatureState::Disabled);

  // Uses the icon as header background, a picture the ribbon would not otherwise have, so finding
  // it there proves that the popup was dressed from this holder.
  const auto look = std::make_shared<FeatureAssetHolder>();
  look->StandardPopupHeaderBackground = content->FeatureAssetHolder->IconImage;
  content->FeatureAssetHolder = look;
  FeatureHandler::OpenPopup(*content->PopupTemplates.At(FeaturePopupTypeEnum::LevelTeaser), {}, [&](BasePopup& opened) {
    auto& popup = dynamic_cast<FeatureGenericPopupBase&>(opened);
    popup.Initialize(content);
    // The qualified call skips the popup's own override and reaches the generic name, which is
    // built from the popup type in lower case. A type without a name, like the 6 below, leaves
    // that part empty.
    EXPECT_EQ(popup.FeatureGenericPopupBase::GetName(), "feature_levelteaser_ST");
    EXPECT_TRUE(popup.Owner().FindChild("Ribbon")->Get<Image>()->Sprite == look->StandardPopupHeaderBackground);
    popup.PopupType = FeaturePopupTypeEnum(6);
    EXPECT_EQ(popup.FeatureGenericPopupBase::GetName(), "feature__ST");
  });
  EXPECT_TRUE(player.IsOpen("streak_eligibility"));
}

}  // namespace
}  // namespace quillon
