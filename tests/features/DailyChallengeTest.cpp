/*
 * Plays the daily challenge through a simulated player, who taps buttons by their path, wins
 * levels and moves the clock, and then compares screens, popups and the saved record. Helpers
 * carry the common path from the main page through a level to the calendar, and most expect the
 * player to be where the one before left him. Two small tests check the calendar's arithmetic
 * without a player, and the last ones check the bubble that lists a chest's rewards.
 */
#include <gtest/gtest.h>

#include "config/RemoteValues.h"
#include "config/models/events/VeskDailyChallengeConfig.h"
#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "engine/scene/World.h"
#include "features/FeatureHandler.h"
#include "features/chests/StreakChestDisplay.h"
#include "features/daily/Calendar.h"
#include "features/daily/DailyChallengePopup.h"
#include "gameplay/scene/GameplayScene.h"
#include "playtest/Player.h"
#include "support/Journey.h"
#include "support/QuietHome.h"

namespace quillon {
namespace {

using namespace std::chrono;
using Names = std::vector<std::string>;

TEST(Calendar, PutsEachDayUnderItsWeekday) {
  // Cells count from 0 and weeks begin on Sunday, so a Saturday is cell 6 and the 31st is 6 + 30 =
  // 36. February 2028 begins on a Tuesday, cell 2, which puts its 29th in cell 30.
  const CalendarMonth march = 2025y / 3;  // begins on a Saturday
  EXPECT_FALSE(DayInCell(march, 5));
  EXPECT_EQ(DayInCell(march, 6), march / 1);
  EXPECT_EQ(DayInCell(march, 36), march / 31);
  EXPECT_FALSE(DayInCell(march, 37));
  EXPECT_EQ(DayInCell(2028y / 2, 30), 2028y / 2 / 29);
}

TEST(Calendar, ItsBarHasTheFirstChestInTheMiddle) {
  for (const auto [completed, value] :
       {std::pair{0, 0}, {1, 3}, {7, 23}, {15, 49}, {16, 53}, {20, 66}, {29, 97}, {30, 100}}) {
    // With the first chest at 15 of 30 days the bar stands at 49 when that chest is reached, and
    // only the last day fills it to 100.
    EXPECT_EQ(CalculateSliderValue(completed, 15, 30), value) << completed;
  }
  // A first chest at day 0 must still give a plain 0.
  EXPECT_EQ(CalculateSliderValue(0, 0, 30), 0);
}

DailyChallengeEntity& Record(const Player& player) { return player.Game().UserEntity->DailyChallengeEntity; }

/// Has won the first days of January. No popup opens by itself.
PlayerStart InJanuary(std::string date, std::int32_t daysWon) {
  // The number of days is captured by value, because the function is kept in the start and runs
  // after this call has returned.
  return {.Level = 12, .Date = std::move(date), .Remote = {OnlyOpens({})}, .Arrange = [daysWon](Game& game) {
            for (std::int32_t day = 1; day <= daysWon; day++) {
              game.UserEntity->DailyChallengeEntity.CompletedDailyChallengeDay(day, 1, 2027);
            }
          }};
}

// Ends where the game comes to rest after the win. With the calendar enabled that is the open
// calendar, which callers close themselves before they use the main page again.
void WinToday(Player& player) {
  player.ClosePopups();
  player.Tap("DailyChallenge/Challenge");
  player.Win();
  player.Idle();
}

TEST(DailyChallenge, AWinAfterMidnightLeavesTheNewDayToBePlayed) {
  Player player(InJanuary("2027-01-10T23:50:00Z", 0));
  ComeHome(player);
  player.Tap("DailyChallenge/Challenge");
  player.EnterLevel();
  // The level is begun at 23:50 on the 10th and won after midnight, on the 11th.
  player.Away(Player::Hour);
  player.Win();
  player.Idle();
  ComeHome(player);
  EXPECT_TRUE(player.Sees("40x")) << "the button promises today's likes";
  WinToday(player);
  // Two days are counted only if the late win didn't use up the 11th.
  EXPECT_EQ(Record(player).GetCompletedDaysCount(2027, 1), 2);
}

TEST(DailyChallenge, TheLastDayOfAMonthOpensItsChestAndMidnightBeginsTheNext) {
  Player player(InJanuary("2027-01-31T23:00:00Z", 30));
  player.Idle();
  // Read before the win, so that the 1500 coins compared below cover everything the win and its
  // chest bring.
  const std::int32_t coins = player.Coins();
  WinToday(player);
  player.AwaitPopup("chest_anim_popup");
  OpenChest(player);
  player.Idle();
  EXPECT_EQ(player.Popups(), Names{"daily_challenge"});
  EXPECT_EQ(player.Coins(), coins + 1500);
  EXPECT_EQ(player.TextAt("Won/Count"), "31");
  // A daily win leaves the player's own level as it was.
  EXPECT_EQ(player.Level(), 12);

  // The same day once more brings nothing.
  const std::int32_t likes = player.Likes();
  player.Tap("Bottom/Today");
  player.Win();
  player.Idle();
  EXPECT_EQ(player.Popups(), Names{"daily_challenge"});
  EXPECT_EQ(player.Coins(), coins + 1500);
  EXPECT_EQ(player.Likes(), likes);

  // The clock was a little past 23:00, so an hour more crosses midnight while the calendar is
  // open, and it has to turn to February without being opened again.
  player.Away(Player::Hour);
  player.Wait(3);
  EXPECT_TRUE(player.Sees("February 2027"));
  EXPECT_EQ(player.TextAt("Won/Count"), "0");
  player.Tap("Bottom/Today");
  player.Win();
  player.Idle();
  EXPECT_TRUE(Record(player).IsDailyChallengeDayCompleted(1, 2, 2027));
  player.Tap("DailyChallengePopup/Close");
  player.Idle();
  EXPECT_EQ(player.Screen(), "home");
  // The clock counts down to the next midnight. A few minutes after 00:00 that leaves 23:5x.
  EXPECT_TRUE(player.TextAt("Clock/Time").starts_with("23:5"));
  EXPECT_EQ(player.Warnings(), Names());
}

TEST(DailyChallenge, TheFifteenthDayOpensAChestAndTheSixteenthDoesNot) {
  // The win makes it 15 or 16 days, and only the 15th opens a chest.
  for (const std::int32_t before : {14, 15}) {
    Player player(InJanuary("2027-01-20T10:00:00Z", before));
    player.ClosePopups();
    player.Tap("DailyChallenge/Challenge");
    player.Win();
    // Awaited before the player idles, because the shine is looked for while the bar is moving.
    // The popup may not exist yet, so a null counts as not shining.
    EXPECT_TRUE(player.Await([] {
      const DailyChallengePopup* calendar = World::Find<DailyChallengePopup>();
      return calendar && IsShining(*calendar->ProgressBar);
    }));
    player.Idle();
    EXPECT_EQ(player.IsOpen("chest_anim_popup"), before == 14);
    EXPECT_EQ(player.TextAt("Won/Count"), std::to_string(before + 1));
  }
}

TEST(DailyChallenge, ADayThatWasMissedCostsAnAd) {
  PlayerStart start = InJanuary("2027-01-04T10:00:00Z", 3);
  start.Level = 16;
  Player player(start);
  player.ClosePopups();
  // Two points are put there beforehand so that the last check can tell whether playing daily
  // levels changed them.
  FeatureHandler::GetFeatureHandlerWithId(FeatureID::Streak)->AddPoints(2, FeatureHandler::AddWaiting::No);
  WinToday(player);
  player.Tap("DailyChallengePopup/Close");
  player.ClosePopups();
  // All days of January up to today are won now, so the button leads to the calendar, which turns
  // back to December.
  player.Tap("DailyChallenge/Challenge");
  player.AwaitPopup("daily_challenge");
  EXPECT_TRUE(player.Sees("December 2026")) << "the latest day that is open";
  EXPECT_EQ(player.CutTexts(), Names());

  player.Tap("Later");
  // The names of cells count from 1, unlike DayInCell. January 2027 begins on a Friday with five
  // empty cells before it, so the 5th is in cell 5 + 5 = 10.
  player.TapNow("Sheet/10/Cell");  // tomorrow
  player.Idle();
  EXPECT_TRUE(player.CanTap("Bottom/Today")) << "nobody can choose it";
  player.Tap("Earlier");

  // Without a network the tap must start neither an ad nor a level.
  player.SetNetwork(false);
  player.Tap("PastDay");
  player.Wait(0.3);
  EXPECT_EQ(player.Screen(), "home");
  player.SetNetwork(true);
  player.Wait(12);
  player.Tap("PastDay");
  // Closing the ad early earns nothing, while "Done" below ends it with the reward and the level
  // begins.
  player.Tap("TestAd/Close");
  player.Idle();
  EXPECT_TRUE(player.IsOpen("daily_challenge")) << "not watched to its end";

  player.Wait(12);
  player.Tap("PastDay");
  player.Tap("Done");
  player.Win();
  player.Idle();
  EXPECT_TRUE(Record(player).IsDailyChallengeDayCompleted(31, 12, 2026));
  EXPECT_TRUE(player.Sees("December 2026"));
  EXPECT_EQ(FeatureHandler::GetFeatureHandlerWithId(FeatureID::Streak)->FeatureRuntimeData.FeatureEntity->Points, 2)
      << "the streak has no part in this";
}

TEST(DailyChallenge, ItsButtonsAreForADayOfTheMonthThatIsShown) {
  Player player(InJanuary("2027-01-04T10:00:00Z", 3));
  WinToday(player);
  player.Tap("DailyChallengePopup/Close");
  player.ClosePopups();
  player.Tap("DailyChallenge/Challenge");
  // December 2026 begins on a Tuesday, so two empty cells come first and the 15th is in cell 17.
  player.Tap("Sheet/17/Cell");  // the 15th of December
  player.Tap("Earlier");
  EXPECT_TRUE(player.Sees("November 2026"));
  // The chosen 15th belongs to December. With November shown the button must take November's
  // latest open day, the 30th.
  player.Tap("PastDay");
  player.Tap("Done");
  player.Win();
  player.Idle();
  EXPECT_TRUE(Record(player).IsDailyChallengeDayCompleted(30, 11, 2026)) << "the latest of November";
  EXPECT_EQ(Record(player).GetCompletedDaysCount(2026, 12), 0);

  // Goes the other way round: the 15th is chosen, January is visited and December shown again. The
  // choice must outlast the visit, although January's button is for today.
  player.Tap("Later");
  player.Tap("Sheet/17/Cell");
  player.Tap("Later");
  EXPECT_TRUE(player.CanTap("Bottom/Today"));
  player.Tap("Earlier");
  player.Tap("PastDay");
  player.Tap("Done");
  player.Win();
  player.Idle();
  EXPECT_TRUE(Record(player).IsDailyChallengeDayCompleted(15, 12, 2026)) << "who turns back finds his choice";
}

/// Takes one tile and goes home. Answers how many are left.
std::size_t LeaveHalfWay(Player& player) {
  // The tiles can be taken only once the level has started.
  EXPECT_TRUE(player.Await([] { return *GameplayScene::IsStarted; }));
  player.Take(GameplayScene::Instance()->TilesInPlay().back());
  player.Idle();
  // Counted after the move has come to rest and before going back, while the scene is still there
  // to be asked. The number later shows whether the same board is resumed.
  const std::size_t left = GameplayScene::Instance()->TilesInPlay().size();
  player.Tap("TopView/Back");
  player.ClosePopups();
  return left;
}

// Begins and ends on the main page, so it can stand between leaving a level and coming back to it.
void WinNextDay(Player& player) {
  player.Away(Player::Day);
  WinToday(player);
  player.Tap("DailyChallengePopup/Close");
  player.ClosePopups();
}

/// The calendar offers the day by itself, and for nothing.
void ExpectItGoesOn(Player& player, CalendarDay day, std::size_t tiles) {
  player.ClosePopups();
  player.Tap("DailyChallenge/Challenge");
  player.AwaitPopup("daily_challenge");
  // This button starts the level at once. A day that still had to be paid for would show "PastDay"
  // instead.
  player.Tap("Bottom/Today");
  // An assertion in a helper leaves only the helper, and the calling test goes on with a failure
  // noted.
  ASSERT_TRUE(player.Await([] { return *GameplayScene::IsStarted; }));
  // The same number of tiles means that the board which was left is continued, not dealt anew.
  EXPECT_EQ(GameplayScene::Instance()->TilesInPlay().size(), tiles);
  player.Win();
  player.Idle();
  // The record takes day, month and year in this order, and the calendar's day and month turn into
  // numbers only by an explicit cast.
  EXPECT_TRUE(Record(player).IsDailyChallengeDayCompleted(std::int32_t(unsigned(day.day())),
                                                          std::int32_t(unsigned(day.month())), int(day.year())));
}

TEST(DailyChallenge, ADayThatAnAdHasOpenedGoesOnForNothingWhateverWasDoneSince) {
  // Between leaving and returning comes nothing, a restart, or another day with its own win. The
  // second shows that the opened day is saved, the third that a newer win doesn't push it out.
  const std::function<void(Player&)> interludes[] = {[](Player&) {}, [](Player& player) { player.Restart(); },
                                                     WinNextDay};
  for (const auto& interlude : interludes) {
    // The distance between the pointers is the index, 0 to 2, which names the interlude in a
    // failure.
    SCOPED_TRACE(&interlude - interludes);
    Player player(InJanuary("2027-01-04T10:00:00Z", 3));
    WinToday(player);
    player.Tap("DailyChallengePopup/Close");
    player.ClosePopups();
    player.Tap("DailyChallenge/Challenge");
    player.Tap("Sheet/29/Cell");  // the 27th of December, and not the latest that is open
    player.Tap("PastDay");
    player.Tap("Done");
    const std::size_t tiles = LeaveHalfWay(player);
    interlude(player);
    ExpectItGoesOn(player, 2026y / 12 / 27, tiles);
  }
}

TEST(DailyChallenge, NoDayIsPaidForTwiceHoweverManyWereLeft) {
  Player player(InJanuary("2027-01-04T10:00:00Z", 3));
  WinToday(player);
  player.Tap("DailyChallengePopup/Close");
  player.ClosePopups();
  // Cells 23 to 29 are the 21st to the 27th of December, since two empty cells come before the
  // 1st.
  const std::vector<std::string> days{"23", "24", "25", "26", "27", "28", "29"};
  for (const std::string& day : days) {
    player.Tap("DailyChallenge/Challenge");
    player.Tap("Sheet/" + day + "/Cell");
    player.Tap("PastDay");
    player.Tap("Done");
    // Leaving each level unfinished keeps all seven days open at once, so one that replaced
    // another would show up below.
    LeaveHalfWay(player);
  }
  player.Tap("DailyChallenge/Challenge");
  for (const std::string& day : days) {
    player.Tap("Sheet/" + day + "/Cell");
    player.Wait(0.5);
    EXPECT_TRUE(player.CanTap("Bottom/Today")) << day;
  }
}

TEST(DailyChallenge, TodaysLevelGoesOnTomorrow) {
  Player player(InJanuary("2027-01-04T10:00:00Z", 3));
  player.ClosePopups();
  player.Tap("DailyChallenge/Challenge");
  // Today's level needs no ad to begin. Left on the 4th, it must be offered again on the 5th,
  // after that day's own level has been won.
  const std::size_t tiles = LeaveHalfWay(player);
  WinNextDay(player);
  ExpectItGoesOn(player, 2027y / 1 / 4, tiles);
}

TEST(DailyChallenge, AfterAWinNothingStandsWhereAnAdIsOfferedNext) {
  // With 10 days won before the 20th, earlier days are still missing after today's win, so the
  // calendar goes on to offer one for an ad.
  Player player(InJanuary("2027-01-20T10:00:00Z", 10));
  player.ClosePopups();
  player.Tap("DailyChallenge/Challenge");
  player.Win();
  ASSERT_TRUE(player.Await([&] { return player.IsOpen("daily_challenge"); }));
  const auto isOffered = [&] { return player.CanTap("Bottom/PastDay"); };
  // Stops at whichever button can be tapped first. Waiting for the offer alone would overlook
  // today's button if it showed up for a moment before.
  EXPECT_TRUE(player.Await([&] { return isOffered() || player.CanTap("Bottom/Today"); }));
  EXPECT_TRUE(isOffered()) << "what looks like today's button leads to an ad a moment later";
  EXPECT_EQ(player.TextAt("PastDay/Content/Label"), "Watch");
}

TEST(DailyChallenge, WithoutItsCalendarItPaysOnceADayAndThenCountsDown) {
  Player player({.Level = 12});
  player.Idle();
  // This is a copy, so the change reaches the game only through SetRemote, and the restart lets
  // everything begin with it.
  auto config = *Remote<VeskDailyChallengeConfig>();
  config.CalendarDisabled = true;
  player.SetRemote("ql_daily_challenge_config", ToJson(config));
  player.Restart();
  player.Idle();
  const std::int32_t likes = player.Likes();
  WinToday(player);
  EXPECT_GT(player.Likes(), likes);
  EXPECT_FALSE(player.IsOpen("daily_challenge"));
  player.ClosePopups();
  // Today is won already, so the tap must open neither a level nor a popup.
  player.Tap("DailyChallenge/Challenge");
  player.Idle();
  EXPECT_EQ(player.Screen(), "home");
  EXPECT_EQ(player.Popups(), Names());
  EXPECT_TRUE(player.TextAt("Clock/Time").starts_with("13:5"));
}

TEST(DailyChallenge, AWindowThatWidensUnderTheCalendarStillLeadsBackToTheMainPage) {
  Player player({.Level = 12});
  WinToday(player);
  // The page under the calendar has to follow the new width while it is covered, or its play
  // button couldn't be reached afterwards.
  player.Resize({1600, 900});
  player.Wait(1);
  player.Tap("DailyChallengePopup/Close");
  player.Wait(4);
  player.ClosePopups();
  EXPECT_TRUE(player.CanTap("PlayButton/Play"));
}

TEST(DailyChallenge, NeedsItsLevelAndTheServersTime) {
  Player player({.Level = 11, .Settings = {{"network", "off"}}});
  player.ClosePopups();
  EXPECT_FALSE(player.CanTap("DailyChallenge/Challenge"));
  // Winning this level lifts the player from 11 to 12, where the button opens. With the network
  // off there is no server time, so the tap ends in a message about the connection.
  player.EnterLevel();
  player.Win();
  player.ClosePopups();
  player.Tap("DailyChallenge/Challenge");
  player.Wait(0.3);
  EXPECT_TRUE(player.Sees("CONNECTION"));
  EXPECT_EQ(player.Screen(), "home");
}

TEST(DailyChallenge, ItsCalendarSpeaksThePlayersLanguage) {
  Player player({.Level = 12, .Language = "ko", .Arrange = [](Game& game) {
                   // With a try on record for the 4th of January the button leads to the calendar,
                   // not straight into a level.
                   game.UserEntity->DailyChallengeEntity.LastTryDailyChallengeDay = UnixSecondsOf(2027y / 1 / 4);
                 }});
  player.ClosePopups();
  player.Tap("DailyChallenge/Challenge");
  player.AwaitPopup("daily_challenge");
  EXPECT_EQ(player.TextAt("Middle/Month"), "2027년 1월");
  EXPECT_EQ(player.TextAt("Middle/Sunday"), "일");
  // No label may be cut off in this language either.
  EXPECT_EQ(player.CutTexts(), Names());
}

// The bubble of a chest.

TEST(ChestPanel, SharesItsRewardsOutEvenly) {
  using Rows = std::vector<std::int32_t>;
  // Takes as few rows as a limit of 4 allows, then evens them out: 9 need three rows and become 3,
  // 3, 3 instead of 4, 4, 1.
  for (const auto& [total, rows] : {std::pair{0, Rows{}}, {4, {4}}, {5, {3, 2}}, {7, {4, 3}}, {9, {3, 3, 3}}}) {
    EXPECT_EQ(StreakChestDisplay::GetRewardRows(total, 4), rows);
  }
}

TEST(ChestPanel, ShowsOnlyWhatItWasToldLastAndUprightWhenItHangsBelow) {
  Player player({.Level = 2});
  player.Idle();
  const Ref<StreakChestDisplay> panel = Instantiate(*Layouts::Find<StreakChestDisplay>("ChestPanel"));
  panel->Owner().SetActive(true);
  // Joins the texts that are switched on, in the order of the children. Cells kept in the pool but
  // switched off add nothing, so leftovers of an earlier call would show up.
  const auto shown = [&] {
    std::vector<Text*> texts;
    panel->Owner().GetAllInChildren(texts);
    std::string all;
    for (Text* text : texts) all += text->Owner().IsActive() ? text->Content() + " " : "";
    return all;
  };
  const FeatureRewardModel many{.Currencies = std::vector<FeatureCurrencyModel>(7, {CurrencyType::Coin, 7})};
  // Expected as "1 x2 ": the coin shows its 1 and Undo its x2, while a single booster adds no
  // text.
  const FeatureRewardModel few{.Currencies = {{CurrencyType::Coin, 1}},
                               .GameplayBoosters = {{GameplayBoosterType::Hint, 1}, {GameplayBoosterType::Undo, 2}},
                               .PreBoosters = {{}}};
  panel->Rotate(StreakChestDisplay::Opens::Below);
  panel->InitializeByInstantiating(many);
  panel->InitializeByInstantiating(few);  // while its pool is being filled
  player.Wait(0.5);
  EXPECT_EQ(shown(), "1 x2 ");
  std::vector<DisplayReward*> cells;
  panel->Owner().Children().back()->GetAllInChildren(cells);
  // Corner 0 of a cell lies below corner 1, so it is upright. The panel's own corners are the
  // other way round, which shows that the cells were turned back.
  EXPECT_LT(cells.at(0)->Place().WorldCorners()[0].y, cells.at(0)->Place().WorldCorners()[1].y);
  EXPECT_GT(panel->Place().WorldCorners()[0].y, panel->Place().WorldCorners()[1].y);

  // The pool is filled by now, so the cells must be right at once, without a wait.
  panel->InitializeByInstantiating(many);
  EXPECT_EQ(shown(), "7 7 7 7 7 7 7 ");
  panel->InitializeByInstantiating(few);
  EXPECT_EQ(shown(), "1 x2 ");
}

}  // namespace
}  // namespace quillon
