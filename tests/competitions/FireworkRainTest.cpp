/*
 * Plays the firework competition the way a player meets it: joining under a name, collecting in
 * levels, leaving, coming back after some time and claiming a reward, with looks into the saved
 * records in between. The helpers at the top fix the date, the opponents and the usual steps; the
 * time jumps in the tests are measured from that date. Join, CollectSome and WinLevel each leave
 * the player on a certain screen, so the order of the calls matters. Further tests cover the
 * tray's layout, the list of standings, and the arithmetic and strength of the opponents.
 */
#include "competitions/firework/CompetitionRows.h"
#include "competitions/firework/FireworkRainController.h"
#include "competitions/firework/FireworkRainIcon.h"
#include "competitions/firework/FireworkRainSpot.h"
#include "competitions/opponents/UserProfileTestInput.h"
#include "data/assets/CurrencyData.h"
#include "data/records/GameplayStateEntity.h"
#include "data/records/LeaderboardEntity.h"
#include "data/records/TimedBoosterEntity.h"
#include "devtools/Developer.h"
#include "engine/core/Random.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "engine/scene/World.h"
#include "features/FeatureHandler.h"
#include "framework/popups/PopupManager.h"
#include "gameplay/board/TileItem.h"
#include "gameplay/fever/FireworkRainFeverController.h"
#include "gameplay/scene/GameplayScene.h"
#include "playtest/Solver.h"
#include "support/Journey.h"
#include "support/QuietHome.h"

namespace quillon {
namespace {

using Competition = FireworkRainController;
using Initialise = UserProfileHandler::Initialise;
// Tests tap the icon by this path, and they also ask with CanTap whether the competition is on
// offer at all.
constexpr std::string_view Icon = "FireworkRainIcon/Inner";

/// On a Thursday, when a round is open for three and a half more days.
PlayerStart InOpenRound(std::int32_t level = 22) {
  // The jumps in the tests follow from this date: three days later is Sunday with the round still
  // open, four days later is Monday with it over, and seven days later is the next Thursday, in a
  // new round.
  PlayerStart start = AtQuietHome(level);
  start.Date = "2027-01-07T10:00:00Z";
  return start;
}

/// Against one opponent, who gains two fireworks whenever he may and whatever the player does.
PlayerStart AgainstASleeper() {
  // Twelve minutes would bring him constant times minutes times multiplier, 2 x 12 x 10 = 240, but
  // MaxConstantRelatedPoint cuts that to 2 each time. With an ActivePercentage of 100 no chance is
  // involved, so a test can count on beating him.
  PlayerStart start = InOpenRound();
  start.Remote.emplace_back("ql_user_profile_config", R"({"FeatureModels": [{"FeatureID": 9,
      "TimeModel": {"UseTimeCheck": true, "ThresholdMinute": 12, "MinuteMultiplier": 10},
      "UserProfileModels": [{"Constant": 2, "ActivePercentage": 100, "MaxConstantRelatedPoint": 2}]}]})");
  return start;
}

FeatureEntity& Round() {
  // Hands out the live record, so tests can change it as well as read it. It is looked up on each
  // call and therefore also fits after a restart, when a reference kept from before may not.
  return *FeatureHandler::GetFeatureHandlerWithId(FeatureID::FireworkRain)->FeatureRuntimeData.FeatureEntity;
}
BotUserProfileData& Opponents() { return Round().BotUserProfileSavedData.value(); }

/// Ends at the standings.
void Join(Player& player) {
  ComeHome(player);
  player.Tap(Icon);
  player.Tap("Start");
  player.AwaitPopup("change_name");
  EXPECT_EQ(Round().CompetitionStartSeconds, 0) << "nobody joins without a name";
  player.Tap("Save");
  // A failed ASSERT in a helper leaves only the helper; the calling test goes on from there.
  ASSERT_TRUE(player.Await([&] { return player.IsOpen("feature_main_FR"); }));
  player.Wait(0.5);
  EXPECT_FALSE(player.CanTap("Foot/Level")) << "who taps again where \"Save\" was begins no level";
  // From here on Foot/Level reacts, and callers tap it right after Join.
  player.AwaitPopup("feature_main_FR");
}

// Reads the panel of a level, so it needs one in progress, and the text has to be a number because
// stoi throws otherwise.
std::int32_t Collected() { return std::stoi(World::Find<FireworkRainFeverController>()->FeverScoreText->Content()); }

/// The first fireworks of a level.
void CollectSome(Player& player) {
  player.EnterLevel();
  // Follows the solver's way to win but stops as soon as the counter has left zero, which leaves
  // the rest of the level to the caller.
  for (const Ref<TileItem>& tile : FindWayToWin(*GameplayScene::Instance())) {
    if (Collected() > 0) break;
    player.Take(tile);
    player.Wait(0.5);
  }
  player.Wait(1);
  ASSERT_GT(Collected(), 0);
}

/// Answers what the level's panel showed at last.
std::int32_t WinLevel(Player& player) {
  player.EnterLevel();
  // The text is taken during the level and read after the way home, so the answer includes what
  // the win itself added.
  const Ref<Text> score = World::Find<FireworkRainFeverController>()->FeverScoreText;
  player.Win();
  ComeHome(player);
  return std::stoi(score->Content());
}

// Journeys.

TEST(FireworkRain, IsWonAcrossRestartsAndPaysOnce) {
  Player player(AgainstASleeper());
  Join(player);
  EXPECT_EQ(player.CutTexts(), std::vector<std::string>());
  EXPECT_EQ(Competition::GetRank(), 2) << "a tie is lost";
  player.Tap("Foot/Level");
  player.Idle();
  const std::int32_t score = WinLevel(player);
  EXPECT_GT(score, 10);
  EXPECT_EQ(Round().Points, score);

  player.Restart(30 * Player::Minute);
  ComeHome(player);
  EXPECT_EQ(Round().Points, score);
  // The hour goes on while the game is closed: 60 minutes less 30 leaves at most 30, and the range
  // from 26 to 30 allows for the time spent playing.
  EXPECT_NEAR(double(Competition::GetCompetitionTimeLeft()), 28 * 60, 2 * 60);
  EXPECT_EQ(player.TextAt("Inner/Rank/Number"), "1");
  // The second half hour passes without a restart and brings the competition to its end.
  player.Away(30 * Player::Minute);
  player.Wait(2);
  ComeHome(player);
  EXPECT_EQ(player.TextAt("FireworkRainIcon/Inner/Plate/Label"), "Open");
  // The reward's index is the place: 1 for the winner, as at the end of the popup's name.
  EXPECT_EQ(Round().EarnedRewardIndexes, std::vector{1});
  player.Tap(Icon);
  player.AwaitPopup("feature_finish_FR_1");

  // The result has been looked at but not claimed, so it must be waiting again after this restart.
  player.Restart(Player::Minute);
  ComeHome(player);
  const std::int32_t coins = player.Coins();
  player.Tap(Icon);
  player.AwaitPopup("feature_finish_FR_1");
  EXPECT_EQ(player.CutTexts(), std::vector<std::string>());
  Opponents().ShownBotUserData->front().Currency = 9999;  // too late: it pays by what it shows
  player.Back();
  OpenChest(player);
  player.Idle();
  EXPECT_EQ(player.Popups(), std::vector<std::string>());
  // The chest pays 400 coins once. The restart below must find the same balance and no icon left
  // to claim it with.
  EXPECT_EQ(player.Coins(), coins + 400);

  player.Restart();
  ComeHome(player);
  EXPECT_FALSE(player.CanTap(Icon));
  EXPECT_EQ(Round().ClaimedRewardIndexes, std::vector{1});
  EXPECT_EQ(player.Coins(), coins + 400);
}

TEST(FireworkRain, AnHourOfAnOlderVersionGoesOnInEveryTimeZone) {
  // The zones lie on both sides of zero, so a shift in the wrong direction or a shift made twice
  // shows in one of them.
  for (const int zone : {-8, 0, 9}) {
    SCOPED_TRACE(zone);
    PlayerStart start = InOpenRound();
    start.ZoneHours = zone;
    Player player(start);
    Join(player);
    player.Tap("Foot/Level");
    player.Idle();
    CollectSome(player);
    const std::int32_t collected = Collected();
    // A copy, because Opponents() refers to the record that is altered below.
    const BotUserProfileData joined = Opponents();

    // It counted by the clock on the wall, and noted neither the end of the round nor how much was left of the hour.
    Game& game = player.Game();
    Round().SavedEndSeconds = 0;
    // Moves the stored times from UTC to the wall clock: for zone 9 that is 9 x 3600 = 32,400
    // seconds more.
    Round().CompetitionStartSeconds += zone * 3600;
    Opponents().LastUpdatedTime += zone * 3600;
    game.GameplayStateEntity->GameplayState.CompetitionStartSeconds = Round().CompetitionStartSeconds;
    game.TimedBoosterEntity->Competitions.clear();
    // The altered records must be on disk before the restart reads them. The feature's own record
    // goes through a separate call.
    SaveManager::SaveAllEntities();
    SaveManager::SaveFeatureEntity(
        FeatureHandler::GetFeatureHandlerWithId(FeatureID::FireworkRain)->FeatureRuntimeData.FeatureEntity);
    player.Restart(20 * Player::Minute);
    ComeHome(player);
    EXPECT_TRUE(Competition::IsStarted());
    // Twenty minutes are gone, so 37 to 41 must be left; a zone that was not taken out again would
    // be wrong by whole hours.
    EXPECT_NEAR(double(Competition::GetCompetitionTimeLeft()), 39 * 60, 2 * 60);
    // Compared by the hour, so a few minutes do not matter while an uncorrected zone would.
    EXPECT_EQ(Opponents().LastUpdatedTime / 3600, joined.LastUpdatedTime / 3600);
    player.EnterLevel();
    EXPECT_EQ(Collected(), collected);
    player.Restart(Player::Hour);
    ComeHome(player);
    EXPECT_TRUE(Competition::IsFeatureFinishedAndNotClaimedReward()) << "and only for an hour";
  }
}

TEST(FireworkRain, FireworksStayWithTheBoardOnWhichTheyWereCollectedUntilTheirCompetitionEnds) {
  Player player(InOpenRound());
  Join(player);
  player.Tap("Foot/Level");
  player.Idle();
  CollectSome(player);
  const std::int32_t collected = Collected();
  player.Restart(Player::Minute);
  player.EnterLevel();
  EXPECT_EQ(Collected(), collected) << "after the window was closed";
  player.Tap("TopView/Back");
  player.Idle();
  player.EnterLevel();
  EXPECT_EQ(Collected(), collected) << "after a visit at home";

  player.Tap("TopView/Back");
  ComeHome(player);
  // A week ends the hour and opens the next round, yet the old result comes first: the finish
  // popup for place 5 has to be closed before the player can join again.
  player.Away(7 * Player::Day);
  ComeHome(player);
  player.Tap(Icon);
  player.AwaitPopup("feature_finish_FR_5");
  player.Tap("Foot/Continue");
  player.Wait(2);
  player.Tap(Icon);
  // This time no name is asked for, since Join has already saved one.
  player.Tap("Start");
  player.AwaitPopup("feature_main_FR");
  player.Tap("Foot/Level");
  player.Idle();
  EXPECT_EQ(Collected(), 0) << "another competition";
}

TEST(FireworkRain, IsLostByWhoComesTooLateAndTheNextRoundBeginsAnew) {
  Player player(InOpenRound());
  Join(player);
  player.ClosePopups();
  player.Restart(20 * Player::Minute);
  CollectSome(player);
  const std::int32_t collected = Collected();
  // Together with the 20 minutes before, that makes 61: the hour runs out while the level is still
  // open.
  player.Away(41 * Player::Minute);
  player.Wait(2);
  EXPECT_EQ(WinLevel(player), collected) << "there is nothing to collect after the hour";
  EXPECT_EQ(Round().Points, 0) << "it ended during the level";
  EXPECT_EQ(player.TextAt("FireworkRainIcon/Inner/Plate/Label"), "Finished");

  player.Restart(7 * Player::Day);  // the next round waits for this one
  ComeHome(player);
  const std::int32_t coins = player.Coins();
  player.Tap(Icon);
  player.AwaitPopup("feature_finish_FR_5");
  EXPECT_EQ(player.TextAt("Night/Place"), "#5");
  player.Tap("FireworkRainFinishPopup/Close");
  player.Wait(2);
  // The fifth place gets no coins.
  EXPECT_EQ(player.Coins(), coins);
  player.Tap(Icon);
  player.Tap("Start");
  player.AwaitPopup("feature_main_FR");
  EXPECT_EQ(player.TextAt("First/Board/Score/Amount"), "0");
}

TEST(FireworkRain, SettlesARoundThatWasMissedAndInvitesAfterAWin) {
  Player player(InOpenRound());
  ComeHome(player);
  player.Restart(3 * Player::Day);
  ComeHome(player);
  EXPECT_TRUE(player.CanTap(Icon)) << "on a Sunday, when the streak rests";
  player.Restart(Player::Day);
  ComeHome(player);
  // Nobody joined this round, and still it is marked as settled once it is over, and its icon
  // goes.
  EXPECT_TRUE(Round().FinishProcessed);
  EXPECT_FALSE(player.CanTap(Icon));

  // Seven days in all since the start, so a new round is open.
  player.Restart(3 * Player::Day);
  player.EnterLevel();
  // A player who has not joined collects no fireworks in his level.
  EXPECT_FALSE(player.Sees("+1"));
  player.Win();
  player.Tap("FireworkRainTooltip");
  player.Tap("Save");
  player.AwaitPopup("feature_info_FR");  // the popup that he hasn't seen has them too
  player.Tap("Continue");
  player.AwaitPopup("feature_main_FR");
  player.ClosePopups();

  // Offline the rank turns into a question mark and a tap opens nothing. With the network back,
  // the rank is shown again without a restart.
  player.SetNetwork(false);
  player.Wait(2);
  player.Tap(Icon);
  EXPECT_EQ(player.TextAt("Inner/Rank/Number"), "?");
  EXPECT_EQ(player.Popups(), std::vector<std::string>());
  player.SetNetwork(true);
  player.Wait(2);
  EXPECT_EQ(player.TextAt("Inner/Rank/Number"), "5");
}

TEST(FireworkRain, ItsStripCountsTheHourAndLeadsTheWinnerToHisChest) {
  Player player(AgainstASleeper());
  ComeHome(player);
  EventBus<MetaEvents::OpenLevelStartPopup>::Raise({});
  player.Tap("Offer/Action");
  player.Tap("Save");
  ASSERT_TRUE(player.Await(Competition::IsStarted));
  player.Idle();
  // The hour has only just begun, so the clock has to read 59 minutes and some seconds.
  EXPECT_TRUE(player.TextAt("Strip/Clock/Time").starts_with("59:"));
  player.ClosePopups();
  // The opponent gains two at a time, so fifty points keep the player in first place to the end.
  Competition::AddPoints(50);
  player.Restart(2 * Player::Hour);
  ComeHome(player);
  EventBus<MetaEvents::OpenLevelStartPopup>::Raise({});
  player.Tap("Offer/Action");
  player.AwaitPopup("feature_finish_FR_1");
}

TEST(FireworkRain, ItsTooltipOffersTheChestAfterAWin) {
  Player player(AgainstASleeper());
  Join(player);
  WinLevel(player);
  player.EnterLevel();
  // The hour ends while the level is open, so the tooltip after the win has to lead to the finish
  // popup and not to the standings.
  player.Away(Player::Hour);
  player.Win();
  player.Tap("FireworkRainTooltip");
  player.AwaitPopup("feature_finish_FR_1");
}

TEST(FireworkRain, TheInvitationEndsWithItsRound) {
  Player player(InOpenRound());
  WinALevel(player);
  ASSERT_TRUE(player.Await([&] { return player.CanTap("FireworkRainTooltip"); }));
  // Four days lead past the end of the round. An invitation that is already on the screen has to
  // disappear along with the icon.
  player.Away(4 * Player::Day);
  player.Wait(3);
  player.ClosePopups();
  ASSERT_FALSE(player.CanTap(Icon));
  EXPECT_FALSE(player.CanTap("FireworkRainTooltip"));
}

TEST(FireworkRain, WhatIsOpenAtTheEndSaysSo) {
  Player player(AgainstASleeper());
  ComeHome(player);
  player.Tap(Icon);
  player.AwaitPopup("feature_start_FR");
  // The round ends while the start popup is open, and the popup has to go without being closed by
  // the player.
  player.Away(4 * Player::Day);
  player.Wait(3);
  EXPECT_EQ(player.Popups(), std::vector<std::string>()) << "there is nothing to join";

  // Seven days in all, so the next round is open and can be joined.
  player.Away(3 * Player::Day);
  player.Wait(3);
  Join(player);
  Competition::AddPoints(1);  // the sleeper has none yet
  player.Wait(2);
  EXPECT_EQ(player.TextAt("First/Board/Score/Amount"), "1");
  // The standings stay open while the hour runs out. They have to take in the opponent's last
  // gain, which puts him in front with more than the player's single point.
  player.Away(Player::Hour);
  player.Wait(3);
  EXPECT_TRUE(player.Sees("Finished"));
  // Kept so that the finish popup can be held to the same score: what the player saw at the end
  // may not change afterwards.
  const std::string best = player.TextAt("First/Board/Score/Amount");
  EXPECT_GT(std::stoi(best), 1) << "he has gained meanwhile";
  player.ClosePopups();
  player.Tap(Icon);
  player.AwaitPopup("feature_finish_FR_2");
  EXPECT_EQ(player.TextAt("First/Board/Score/Amount"), best);
}

TEST(FireworkRain, AnInvitationThatWasGivenUpDoesNotBeginTheHourLater) {
  Player player(InOpenRound());
  player.EnterLevel();
  player.Win();
  player.Tap("FireworkRainTooltip");
  player.AwaitPopup("change_name");
  // Going back from the name and confirming with Yes gives the invitation up. The name is saved
  // later from the leaderboard's icon, and that must not set off the start which had been waiting
  // for a name.
  player.Back();
  player.Tap("Content/Yes");
  player.Idle();
  ASSERT_EQ(player.Popups(), std::vector<std::string>());

  player.Tap("LeaderboardIcon/Inner");
  player.Tap("Save");
  player.Wait(3);
  EXPECT_TRUE(player.Game().LeaderboardEntity->is_display_name_changed);
  EXPECT_EQ(Round().CompetitionStartSeconds, 0);
}

TEST(FireworkRain, TheIconOfAnAnnouncedRoundShowsNothingOfTheLastOne) {
  PlayerStart start = InOpenRound();
  // Announces a round 86,400 seconds, one day, before it opens. Two hours and six days after
  // Thursday at ten it is Wednesday noon, which lies within that day.
  start.Remote.emplace_back("ql_firework_rain", R"({"TeaserGapSeconds": 86400})");
  Player player(start);
  Join(player);
  player.ClosePopups();
  player.Away(2 * Player::Hour);
  player.Wait(2);
  ComeHome(player);
  player.Tap(Icon);
  player.Tap("Foot/Continue");
  player.Wait(2);
  player.Away(6 * Player::Day);
  player.Wait(3);
  ComeHome(player);
  EXPECT_EQ(player.TextAt("FireworkRainIcon/Inner/Plate/Label"), "Soon");
  EXPECT_FALSE(World::Find<FireworkRainIconInner>()->RankImage->Owner().IsActive());
  player.Tap(Icon);
  player.Wait(1);
  EXPECT_EQ(player.Popups(), std::vector<std::string>());
}

// In the tray.

TEST(FireworkRain, SpotsStandInTheirSlotsAndNothingCoversATile) {
  // Two upright windows, one of them narrow and tall, and one that is wider than it is high.
  for (const Vec2 size : {Vec2{720, 1280}, Vec2{540, 1200}, Vec2{960, 540}}) {
    PlayerStart start = InOpenRound(90);  // as wide and as high as boards get
    start.Size = size;
    Player player(start);
    Join(player);
    player.EnterLevel();
    player.Idle();
    const FireworkRainFeverController& fever = *World::Find<FireworkRainFeverController>();
    EXPECT_EQ(player.TextAt("TrayEnd/Panel/Score"), "0");
    ASSERT_EQ(fever.FireworkRainSpots.size(), 3u);
    // Collects the upper edge of everything in the tray, the panel and the counters of the spots.
    // The lower edge of each active tile has to lie above it.
    float highest = fever.FeverScoreParent->Place().WorldCorners()[1].y;
    for (const Ref<FireworkRainSpot>& spot : fever.FireworkRainSpots)
      highest = std::max(highest, spot->CountText->Place().WorldCorners()[1].y);
    const std::vector<TileItem*> tiles = World::FindAll<TileItem>();
    // Without enough tiles the loop below would pass and prove nothing.
    ASSERT_GT(tiles.size(), 50u);
    for (const TileItem* tile : tiles) {
      if (const auto* body = tile->Owner().GetInChildren<SpriteRenderer>(); body && tile->Owner().IsActive())
        EXPECT_GT((body->Place().World() * Vec2{0, body->LocalBounds().y}).y, highest) << size.x;
    }

    FireworkRainSpot& spot = *fever.FireworkRainSpots[2];
    for (int i = 0; i < 4; i++) spot.SpawnFirework();
    ASSERT_EQ(spot.PoolList.size(), 4u) << "its pool grows";
    EXPECT_EQ(spot.PoolList[3]->CountText->Content(), "+3");
    // Clearing gives the fireworks back to the pool instead of destroying them, so all four are
    // its children again.
    spot.ClearSpawnedFireworks();
    EXPECT_EQ(spot.ItemPool->Owner().Children().size(), 4u);
  }
}

TEST(CompetitionRows, TheOwnRowWaitsUntilTheListHasComeToIt) {
  Player player(InOpenRound());
  ComeHome(player);
  UserProfileHandler::Bots standings;
  // The index begins at -2, so the rows also have to cope with opponents whose number belongs to
  // no picture.
  for (std::int32_t i = 1; i <= 40; i++) standings.push_back({.Name = JoinText("N", i), .AvatarIndex = i - 3});
  const Ref<ScrollableListController> list = Instantiate(
      *Layouts::Find<ScrollableListController>("CompetitionScrollList"), &PopupManager::Instance()->Owner());
  list->Initialize(CompetitionUserModel::Rows(standings, "N20", nullptr));
  // The pinned copy of the player's row is there while place 20 is still further down. With 0 or 5
  // at the top it is to come, at 17 it is in view, and at 30 it has been passed, so the copy is
  // hidden.
  for (const auto& [top, isPinned] : {std::pair(0, true), {17, false}, {30, false}, {5, true}}) {
    list->SingleRecyclingController->Scroller().ScrollCellFromTop(top, -1);
    player.Wait(0.2);
    EXPECT_EQ(list->LeaderBoardSelf->Owner().IsActive(), isPinned) << top;
  }
  EXPECT_EQ(list->LeaderBoardSelf->RankText->Content(), "20");
}

// The opponents.

std::int32_t BestOf(const UserProfileHandler::Bots& bots) {
  // Needs at least one opponent, since std::ranges::max has no answer for an empty range.
  return std::ranges::max(bots, {}, &BotUserProfile::Currency).Currency;
}

/// So many seconds later the player gains so much. Answers the best score that he then sees.
std::int32_t After(std::int64_t seconds, std::int32_t gain, std::int64_t end = 0) {
  // Moves the last update back instead of the clock forward, so the rest of the game stands still.
  // The answer comes from the scores on show, which can lag behind the saved ones. An end of 0
  // sets no limit.
  Opponents().LastUpdatedTime -= seconds;
  return BestOf(
      UserProfileHandler::GetAllBotUserCurrency(FeatureID::FireworkRain, {gain, 0, 0}, end, Initialise::No).value());
}

TEST(Opponents, GainByTheirKindAndAreOnlySeenToAfterSomeMinutes) {
  Player player(AgainstASleeper());
  ComeHome(player);
  UserProfileHandler::AddBots(FeatureID::FireworkRain);
  BotUserProfile& bot = Opponents().SavedBotUserData->at(0);
  // Lifts the limit of 2 so that the whole gain can be seen.
  bot.Model->MaxConstantRelatedPoint = 1000;
  // Eleven minutes are below the threshold of 12, so nothing is gained, but they are not lost
  // either: one more minute makes it 2 x 12 x 10 = 240.
  EXPECT_EQ(After(11 * 60, 0), 0);
  EXPECT_EQ(After(60, 0), 240);
  // The player's own gain brings the opponent his constant of 2 at once, but only in the saved
  // score: that one is 242 while 240 is still on show.
  EXPECT_EQ(After(5 * 60, 30), 240);
  EXPECT_EQ(bot.Currency, 242);
  EXPECT_EQ(After(11 * 60, 0), 240) << "his gain used up the five minutes";
  // After() first moves the last update back by a day, so this end lies 15 minutes behind that
  // update. The gain is 2 x 15 x 10 = 300, and 242 + 300 = 542, although a whole day has passed.
  // Asking once more adds nothing.
  const std::int64_t end = Opponents().LastUpdatedTime - 86'400 + 15 * 60;
  EXPECT_EQ(After(86'400, 0, end), 542) << "only the minutes up to the end count";
  EXPECT_EQ(After(0, 0, end), 542);

  // A half goes to the even neighbour: 2.5 gives 2 and 3.5 gives 4. An ActivePercentage of 0 gives
  // nothing, however large the constant is.
  for (const auto& [constant, active, gain] : {std::tuple(2.5f, 100.f, 2), {3.5f, 100.f, 4}, {50.f, 0.f, 0}}) {
    bot.Currency = 0;
    bot.Model->Constant = constant;
    bot.Model->ActivePercentage = active;
    After(0, 1);
    EXPECT_EQ(bot.Currency, gain) << constant;
  }
  // The part that follows the player's 50 is cut to 7, and the constant 3 stays below its own
  // limit of 9, so the two add up to 10.
  bot.Model = {.Constant = 3, .MaxCurrencyRelatedPoint = 7, .MaxConstantRelatedPoint = 9, .ActivePercentage = 100};
  EXPECT_EQ(UserProfileHandler::CalculateBotUserCurrency({}, *bot.Model, {.Currency = 50}, 0), 7 + 3);
  const FeatureUserProfileModel inLeagues{.LeagueModel = {true, 2, 2}};
  EXPECT_EQ(UserProfileHandler::CalculateBotUserCurrency(inLeagues, *bot.Model, {.Currency = 50}, 0), 0);
}

TEST(Opponents, AreNoMoreThanThereAreNamesFor) {
  PlayerStart start = InOpenRound();
  // Four entries are enough for two opponents only: Ada is listed twice, and Me is the player's
  // own name, which is set before the opponents are added.
  start.Remote.emplace_back("ql_leaderboard_config", R"({"Names": ["Ada", "Ben", "Me", "Ada"]})");
  Player player(start);
  ComeHome(player);
  player.Game().LeaderboardEntity->display_name = "Me";
  UserProfileHandler::AddBots(FeatureID::FireworkRain);
  // A multiset keeps repeats, so a name given to two opponents would fail the comparison, where a
  // set would hide it.
  std::multiset<std::string> names;
  for (const BotUserProfile& bot : Opponents().ShownBotUserData.value()) names.insert(bot.Name);
  EXPECT_EQ(names, (std::multiset<std::string>{"Ada", "Ben"}));
}

TEST(Opponents, HavePicturesOfTheirOwnAsLongAsThereAreSome) {
  Player player(InOpenRound());
  ComeHome(player);
  const std::size_t pictures = player.Game().AvatarData->AvatarSprites.size();
  std::set<std::int32_t> taken{player.Game().LeaderboardEntity->picture};
  UserProfileHandler::Bots bots;
  // The player's own picture counts as taken, so there are enough for one opponent fewer than
  // there are pictures. Each new one is chosen with a view to those in the list.
  while (bots.size() + 1 < pictures) {
    bots.push_back({.AvatarIndex = UserProfileHandler::GetRandomAvatar(bots)});
    taken.insert(bots.back().AvatarIndex);
  }
  EXPECT_EQ(taken.size(), pictures);
  // With no picture left the function still has to answer with one that exists, even though
  // somebody has it already.
  EXPECT_TRUE(taken.contains(UserProfileHandler::GetRandomAvatar(bots)));
}

TEST(Opponents, LoseToAGoodHourAndBeatAnIdleOne) {
  Player player(InOpenRound());
  ComeHome(player);
  // What levels from 22 on brought a player who thinks before he taps, in equal shares of 750 wins. Each took him a
  // minute and a half. For the rest of the hour he is away.
  static constexpr std::int32_t played[] = {16, 17, 18, 19, 20, 21, 21, 22, 23, 23, 24, 25,
                                            26, 26, 27, 28, 29, 30, 31, 32, 34, 35, 38, 43};
  constexpr std::int32_t secondsALevel = 90;
  // Plays 400 hours with new opponents each time. Each level draws one of the gains at random and
  // takes 90 seconds; the rest of the hour then passes in one step, which for six levels is 3600 -
  // 540 = 3060 seconds. The answer is a whole percentage, rounded down.
  const auto percentOfHoursWon = [](std::int32_t levels) {
    constexpr int hours = 400;
    std::int32_t wins = 0;
    for (int hour = 0; hour < hours; hour++) {
      Opponents() = {};
      UserProfileHandler::AddBots(FeatureID::FireworkRain);
      std::int32_t points = 0;
      for (std::int32_t level = 0; level < levels; level++) {
        const std::int32_t gain = played[Random::Shared().Int(0, std::int32_t(std::size(played)))];
        points += gain;
        After(secondsALevel, gain);
      }
      // The player needs more points than the best opponent; a tie counts as lost, as it does in
      // the ranking.
      wins += points > After(3600 - secondsALevel * levels, 0);
    }
    return wins * 100 / hours;
  };
  // The draws are random, so the middle cases get a margin of 10 or 15 points, and the outer ones
  // only a limit on one side.
  EXPECT_LE(percentOfHoursWon(2), 2);
  EXPECT_NEAR(percentOfHoursWon(6), 32, 10) << "who plays ten minutes a day";
  EXPECT_NEAR(percentOfHoursWon(8), 55, 15);
  EXPECT_GE(percentOfHoursWon(15), 90);
}

TEST(FireworkRain, DevelopersCanAddPointsDuringALevel) {
  PlayerStart start = InOpenRound();
  start.Settings = {{"developer", "true"}};
  Player player(start);
  Join(player);
  // The points are added while a level is open and must be in the record at once, without a win or
  // a way home.
  player.EnterLevel();
  OpenDebugPanel(player, "02-Feature");
  FillIn(player, "AddedFireworkRainCurrency/Input", "77");
  player.Tap("Rows/UpdateFeatures");
  EXPECT_EQ(Round().Points, 77);
}

TEST(Opponents, CanBeTriedOutByDevelopers) {
  PlayerStart start = InOpenRound();
  start.Settings = {{"developer", "true"}};
  Player player(start);
  ComeHome(player);
  OpenDebugPanel(player, "08-UserProfile");
  player.Tap("OpenUserProfileTest");
  FillIn(player, "Levels/Value", "10");
  FillIn(player, "Gain/Value", "50");
  player.Tap("Calculate");
  EXPECT_EQ(player.TextAt("Page/Round"), "No round") << "no feature is chosen";

  World::Find<UserProfileTestInput>()->FeatureTypeDropdown->SetIndex(2);
  player.Tap("Calculate");
  player.Tap("Previous");
  // Ten levels make eleven rounds because the start counts as one. The tenth therefore stands
  // after nine levels, with 9 x 50 = 450 points, and the last one leaves the saved 500.
  EXPECT_EQ(player.TextAt("Page/Round"), "Round 10 of 11");
  EXPECT_EQ(Opponents().SavedPlayerCurrency, 500);
  EXPECT_TRUE(player.Sees("450"));
  player.Tap("As the player sees it/Value");
  EXPECT_FALSE(player.Sees("450")) << "no minute has passed";
  player.Tap("Buttons/Clear");
  // Clear has to empty the record itself, not just the page that shows it.
  EXPECT_FALSE(Opponents().SavedBotUserData);
  player.Tap("UserProfileTestPopup/Close");
  player.Wait(0.2);
  EXPECT_FALSE(World::Find<UserProfileTestPopup>());
}

}  // namespace
}  // namespace quillon
