/*
 * Plays the game through a simulated player and checks what the ranks show, store, pay and send.
 * Most tests start from RankedStart, enter the running week with Join, then shift the clock, cut
 * the network or script an answer, and read the result from the account entity and from the texts
 * on screen. Two tests at the top exercise the ranking rule and the simulated rivals without any
 * player. The fixture near the end puts a real HTTP server between game and backend to try broken
 * answers and altered requests. Order matters throughout: likes count for the ranks only once the
 * week has been joined, and coins are noted before the step that may pay.
 */
#include <gtest/gtest.h>

#include "../support/QuietHome.h"
#include "app/CombinedSceneController.h"
#include "competitions/leaderboard/LeaderboardClient.h"
#include "competitions/leaderboard/LeaderboardController.h"
#include "competitions/leaderboard/LeaderboardIconOuter.h"
#include "competitions/leaderboard/Ranking.h"
#include "config/VeskClient.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/shop/ActiveSeason.h"
#include "engine/Run.h"
#include "engine/core/json/Json.h"
#include "engine/scene/World.h"
#include "engine/system/Files.h"
#include "engine/system/Folders.h"
#include "engine/ui/Canvas.h"
#include "framework/utils/UtilsData.h"
#include "outside/MakersServers.h"
#include "outside/ranks/SimulatedPlayers.h"
#include "popups/tutorial/TutorialHelper.h"
#include "support/GameTest.h"
#include "support/Journey.h"
#include "support/LoopbackServer.h"

namespace quillon {
namespace {

using Row = ApiModels::LeaderboardItem;
const std::vector<std::string> Nothing;

/// He knows how likes are counted, too.
PlayerStart RankedStart() {
  PlayerStart start = AtQuietHome(21);
  // The earlier Arrange is copied into the capture before the member is overwritten. Calling
  // start.Arrange inside the lambda instead would no longer reach the quiet set-up.
  start.Arrange = [quiet = start.Arrange](Game& game) {
    quiet(game);
    // Marks the lesson on the ranks as already begun by a tap, so that it does not cover the list.
    // TheLessonOnLikes starts from AtQuietHome without this step and does get to see the lesson.
    game.TutorialEntity->AddFeatureTutorial(std::int32_t(FeatureID::Leaderboard), TutorialStep::FeatureClicked);
  };
  return start;
}

// The reference follows the live entity. Take a copy to compare with an earlier state, as joined
// and good do below, and ask anew after a Restart.
LeaderboardEntity& AccountOf(const Player& player) { return *player.Game().LeaderboardEntity; }

void OpenRanks(Player& player) {
  player.Idle();
  player.Tap("LeaderboardIcon/Inner");
  player.Idle();
}

/// With the name that the backend suggests.
void Join(Player& player) {
  OpenRanks(player);
  player.Tap("Save");
  // A failed ASSERT here leaves Join alone and not the test that called it, so the caller runs on
  // and fails further down as well. Look at the first failure.
  ASSERT_TRUE(player.Await([&] { return AccountOf(player).IsWeek(WeekState::Active); }));
  player.Idle();
}

// Adds likes straight to the currency, without a level being played. The half second lets the
// ranks react before the caller reads them.
void EarnLikes(Player& player, std::int32_t likes) {
  player.Game().MainCurrencyEntity->ChangeLikes(likes, {.Trigger = "test"});
  player.Wait(0.5);
}

using RankingTest = GameTest;

// Each case gives a rule, the player's own value, and the rank and order to expect. With 30 he
// ties with a and is put behind him, at 2. With 10 he ties with c and is told rank 4, though a
// list of three has no room for him. With 5 he is below every row, so his rank is unknown and
// stays as it was. When the rule's flag is true his row is kept in the list: with 10 and a limit
// of three, he takes the place of c.
TEST_F(RankingTest, PlacesThePlayerBehindAllWhoAreAsGood) {
  struct Case {
    RankingRule Rule;
    std::int32_t Own, Rank;
    std::string Order;
  };
  const Case cases[] = {{{false, 3}, 99, 1, "me a b"}, {{false, 3}, 30, 2, "a me b"}, {{false, 3}, 10, 4, "a b c"},
                        {{false, 3}, 5, 77, "a b c"},  {{true, 3}, 10, 3, "a b me"},  {{true, 5}, 0, 5, "a b c me"}};
  for (const Case& c : cases) {
    const auto row = [](std::string id, std::string name, std::int32_t value) {
      return Row{.id = id, .display_name = name, .level = value, .score = value};
    };
    // Row 0 is the player's own outdated entry and row 9 is another entry under his present name.
    // Both have to go when the new row is placed, or the first case would read "me me a".
    LeaderboardRows rows{row("3", "c", 10), row("0", "old name", 1), row("1", "a", 30), row("9", "me", 50),
                         row("2", "b", 20)};
    // 77 is a rank that no case can produce, so finding it afterwards proves that the rank was
    // left untouched.
    std::int32_t rank = 77;
    SortAndUpdateRanking(rows, rank, row("0", "me", c.Own), c.Rule);
    std::string order;
    for (const Row& placed : rows) order += (order.empty() ? "" : " ") + placed.display_name;
    EXPECT_EQ(std::pair(rank, order), std::pair(c.Rank, c.Order)) << c.Own;
  }
}

// Compares rivals with a player who wins the same number of levels every day. Ten wins make 7 * 10
// * 29 = 2030 likes, which no rival may reach. Seven make 1421, which fewer than three may reach,
// so he is third or better. One makes 203, which at least three must reach, so he gets no chest.
TEST(SimulatedPlayers, TenWinsADayWinTheWeekSevenAChestAndOneNothing) {
  constexpr std::int32_t likesOfAWin = 29;  // as played, from level 20 on
  for (int group = 0; group < 30; ++group) {
    const auto rivals = SimulatedRivals(JoinText("w", group), 0, RanksServer::Week);
    const auto above = [&](int winsADay) {
      // Rivals with exactly as many likes count as above, because the ranking puts the player
      // behind those who are as good.
      return std::ranges::count_if(rivals,
                                   [&](const auto& rival) { return rival.Likes >= 7 * winsADay * likesOfAWin; });
    };
    EXPECT_EQ(above(10), 0) << group;
    EXPECT_LT(above(7), 3) << group;
    EXPECT_GE(above(1), 3) << group;
  }
}

// The numbers 11, 12, 13 and 112 end in 1, 2 or 3 and still take "th", while 21 and 101 go back to
// "st". A suffix chosen by the last digit alone would fail here.
TEST(Leaderboard, ItsFlagEndsEachRankAsItIsSpoken) {
  Player player(RankedStart());
  player.Idle();
  for (const std::string spoken : {"1st", "2nd", "3rd", "4th", "11th", "12th", "13th", "21st", "101st", "112th"}) {
    // stoi stops at the first character that is no digit, so "112th" gives 112 and the expected
    // text serves as input too.
    const std::int32_t rank = std::stoi(spoken);
    EXPECT_EQ(JoinText(rank, LeaderboardRank::GetOrdinalSuffix(rank)), spoken);
  }
}

class LeaderboardWeek : public testing::TestWithParam<bool> {};
// Runs the whole week twice, with the parameter false and then true, so both backends have to
// satisfy the same expectations.
INSTANTIATE_TEST_SUITE_P(OnBothBackends, LeaderboardWeek, testing::Bool());

TEST_P(LeaderboardWeek, LeadsFromJoiningToTheChestAndTheNextGroup) {
  PlayerStart start = RankedStart();
  const std::string shipped = ReadWholeFile(Folders::Assets() / "remote/default_leaderboard_config.json").value();
  start.Remote.push_back({"ql_leaderboard_config", shipped});
  // The same key is given twice: first the whole shipped configuration, then a piece that carries
  // nothing but the field under test.
  start.Remote.push_back({"ql_leaderboard_config", JoinText(R"({"UseNewBackend":)", GetParam(), "}")});
  Player player(start);
  player.Idle();
  const std::int32_t coins = player.Coins();
  Join(player);
  // Joining pays 100 coins. The balance was noted before Join, so this also shows that nothing
  // else was paid on the way.
  EXPECT_EQ(player.Coins(), coins + 100);
  EXPECT_EQ(AccountOf(player).weekly_leaderboard_items.size(), 20u);
  EXPECT_EQ(player.TextAt("Own/Ground/Rank"), "20");
  EXPECT_EQ(player.CutTexts(), Nothing);
  // A copy, since the live entity changes with the level, the restart and the next group. The
  // names of the rivals, the own name and the group id are compared with it later.
  const LeaderboardEntity joined = AccountOf(player);

  // The same button serves each stage: in a running week it leads to a level, and in a finished
  // one it claims the chest or leads on.
  player.Tap("Shelf/Go");
  player.Win();
  player.Idle();
  player.Wait(2);
  EXPECT_EQ(AccountOf(player).WeeklyScore, player.Likes());
  EXPECT_LT(AccountOf(player).rank_weekly, 20);
  EXPECT_TRUE(player.TextAt("Flag/Rank/Place").starts_with(std::to_string(AccountOf(player).rank_weekly)));
  EXPECT_TRUE(AreEqual(AccountOf(player).BotNames, joined.BotNames));
  // 2500 likes are more than the 2030 of ten wins a day, which the test of the rivals above lets
  // none of them reach, so the player should finish first.
  EarnLikes(player, 2500);

  player.Restart(7 * Player::Day);
  OpenRanks(player);
  EXPECT_EQ(player.TextAt("First/Card/Ground/Name"), joined.display_name);
  // Noted after the finished week is opened and before the chest, so that the difference is the
  // prize alone.
  const std::int32_t before = player.Coins();
  player.Tap("Shelf/Go");
  OpenChest(player);
  player.Idle();
  EXPECT_EQ(player.Popups(), Nothing);
  EXPECT_FALSE(player.IsBlocked());

  // A second start shows that the prize and the new group were stored and not merely displayed.
  // The coins must have grown by 500 once, and the new week begins with a score of 0.
  player.Restart();
  player.Idle();
  EXPECT_EQ(player.Coins(), before + 500);
  EXPECT_TRUE(AccountOf(player).IsWeek(WeekState::Active));
  EXPECT_NE(AccountOf(player).WeeklyId, joined.WeeklyId);
  EXPECT_EQ(AccountOf(player).WeeklyScore, 0);
  EXPECT_EQ(player.Warnings(), Nothing);
}

TEST(Leaderboard, AWeekThatEndsBeforeThePlayersEyesLeadsOnWithoutAChest) {
  PlayerStart start = RankedStart();
  // A Sunday, 25 seconds before midnight UTC. The week turns while the list is open, without a
  // restart or a pause.
  start.Date = "2027-01-10T23:59:35Z";
  Player player(start);
  Join(player);
  const std::string group = AccountOf(player).WeeklyId;
  // Taken after Join, so the 100 coins for joining are already in. The equal balance at the end
  // shows that the next group neither pays them again nor gives a chest.
  const std::int32_t coins = player.Coins();
  ASSERT_TRUE(player.Await([&] { return player.Sees("Finished"); }));
  EXPECT_EQ(player.TextAt("Go/Content/Label"), "Continue");
  player.Tap("Shelf/Go");
  player.Wait(3);
  EXPECT_NE(AccountOf(player).WeeklyId, group);
  EXPECT_EQ(player.Coins(), coins);
  EXPECT_TRUE(player.CanTap("Shelf/Go"));
}

// The first place held on Monday is out of date a week later, because the rivals went on
// collecting. The rank has to be worked out anew when the game resumes, or the old 1 would earn a
// chest.
TEST(Leaderboard, ALeadOfMondayWinsNothingForWhoResumesAWeekLater) {
  Player player(RankedStart());
  Join(player);
  EarnLikes(player, 300);
  ASSERT_EQ(AccountOf(player).rank_weekly, 1);
  player.Tap("Shelf/Go");
  player.Idle();
  player.Tap("TopView/Back");  // he comes home with nothing new, so nothing is fetched
  player.Idle();
  player.ClosePopups();

  player.Away(7 * Player::Day);
  ASSERT_TRUE(player.Await([&] { return AccountOf(player).IsWeek(WeekState::GiveReward); }));
  player.ClosePopups();
  OpenRanks(player);
  EXPECT_GT(AccountOf(player).rank_weekly, 3);
  EXPECT_EQ(player.TextAt("Go/Content/Label"), "Continue");
  EXPECT_TRUE(player.Sees("Finished"));
  // The sign of loading must be gone once the final list is there, even though the refresh began
  // while the game was resuming.
  EXPECT_FALSE(World::Find<LeaderboardController>()->LoadingAnim->IsActive());
}

TEST(Leaderboard, StandingsThatWereKeptHoldWhenTheirWeekIsOver) {
  Player player(RankedStart());
  Join(player);
  LeaderboardEntity& account = AccountOf(player);
  account.SaveLastSeenWeeklyItems();
  const std::string first = account.weekly_leaderboard_items.at(0).display_name;
  // The braces hold copies of both ids, so the loop still compares with the original group after
  // the account has been handed a new profile.
  for (const std::string& group : {account.WeeklyId, std::string("another")}) {
    // For the player's own group the kept standings win over the late list, so the first name
    // stays. For another group they are worthless, and "Late" has to appear.
    account.SetWeeklyLeaderboardProfile({.items = {{.id = "1", .display_name = "Late"}}, .group_id = group}, true);
    EXPECT_TRUE(account.IsWeek(WeekState::GiveReward));
    EXPECT_EQ(account.weekly_leaderboard_items.at(0).display_name, group == "another" ? "Late" : first);
  }
}

TEST(Leaderboard, TheIconTellsOfEachFinishedWeekOfALongRunAlsoAfterALevel) {
  Player player(RankedStart());
  Join(player);
  // Two rounds, as a notice that is given once per run would pass the first and fail the second.
  // The player never earns a like, so he ends 20th both times.
  for (int week = 1; week <= 2; week++) {
    SCOPED_TRACE(week);
    ComeHome(player);
    player.Away(7 * Player::Day);
    ASSERT_TRUE(player.Await([&] { return AccountOf(player).IsWeek(WeekState::GiveReward); }));
    player.EnterLevel();
    player.Tap("TopView/Back");
    ComeHome(player);
    player.Wait(2);
    EXPECT_EQ(player.TextAt("Flag/Rank/Place"), "20th");

    OpenRanks(player);
    // Leads on to the next group. Without it the second round would start in a week that is
    // already over.
    player.Tap("Shelf/Go");
    ASSERT_TRUE(player.Await([&] { return AccountOf(player).IsWeek(WeekState::Active); }));
  }
}

TEST(Leaderboard, TheWeekGoesOnWithoutItsIcon) {
  Player player(RankedStart());
  Join(player);
  ComeHome(player);
  // With the icon destroyed, the score of a win and the end of the week still have to reach the
  // account, so neither may depend on a component of the icon.
  World::Find<LeaderboardIconOuter>()->Owner().Destroy();
  player.EnterLevel();
  player.Win();
  ComeHome(player);
  EXPECT_LT(AccountOf(player).rank_weekly, 20);
  player.Away(7 * Player::Day);
  EXPECT_TRUE(player.Await([&] { return AccountOf(player).IsWeek(WeekState::GiveReward); }));
}

TEST(Leaderboard, ItsFlagIsBackSoonAfterTheNetwork) {
  // In the first round the network is back before home appears, in the second only afterwards. The
  // later SetNetwork(true) changes nothing in the first round.
  for (const bool isBackAtHome : {false, true}) {
    SCOPED_TRACE(isBackAtHome);
    Player player(RankedStart());
    Join(player);
    ComeHome(player);
    player.EnterLevel();
    player.SetNetwork(false);
    player.Win();
    if (!isBackAtHome) player.SetNetwork(true);
    ComeHome(player);
    player.SetNetwork(true);
    // Leaves 8 seconds for home to ask again by itself, since the test does nothing more to prompt
    // it.
    player.Wait(8);
    EXPECT_TRUE(World::Find<LeaderboardRank>()->RankContainer->IsActive());
    EXPECT_TRUE(player.TextAt("Flag/Rank/Place").starts_with(std::to_string(AccountOf(player).rank_weekly)));
  }
}

TEST(Leaderboard, TheFlagOfAGameThatIsLeftOpenDoesNotShowYesterdaysRank) {
  using Night = void (*)(Player&);
  // The plus signs turn the lambdas into plain function pointers. Each lambda has its own type,
  // and a braced list in a loop needs one common type.
  for (const Night night : {+[](Player& player) { player.Away(10 * Player::Hour); },
                            +[](Player& player) { player.Sleep(10 * Player::Hour); }}) {
    Player player(RankedStart());
    Join(player);
    // A few likes lift the player to a place that the rivals can take from him within ten hours.
    // In last place the rank could not change.
    EarnLikes(player, 60);
    ComeHome(player);
    const std::string yesterdays = player.TextAt("Flag/Rank/Place");
    night(player);
    EXPECT_TRUE(player.Await([&] { return player.TextAt("Flag/Rank/Place") != yesterdays; }, 10));
  }
}

TEST(Leaderboard, AWeekThatCouldNotBeHadIsAskedForAgainWhileHomeIsShown) {
  Player player(RankedStart());
  Join(player);
  ComeHome(player);
  player.SetNetwork(false);
  player.Away(7 * Player::Day);
  player.Wait(3);
  ASSERT_TRUE(AccountOf(player).IsWeek(WeekState::NoSuccess));
  player.SetNetwork(true);
  // Home itself has to repeat the request once the network is back, here within 8 seconds and
  // without a tap.
  EXPECT_TRUE(player.Await([&] { return AccountOf(player).IsWeek(WeekState::GiveReward); }, 8));

  player.Restart();
  // Now the network works and the backend answers with an error. The repeat may take longer in
  // this case, up to 70 seconds.
  player.Servers().Script("/backend*/leaderboard/competition/group", {500, "{}"});
  ComeHome(player);
  ASSERT_TRUE(AccountOf(player).IsWeek(WeekState::NoSuccess));
  EXPECT_TRUE(player.Await([&] { return AccountOf(player).IsWeek(WeekState::GiveReward); }, 70));
}

TEST(Leaderboard, ItsFlagComesOutAgainAfterTheEditScreen) {
  Player player(RankedStart());
  Join(player);
  ComeHome(player);
  player.Wait(2);
  const Transform& flag = World::Find<LeaderboardRank>()->Place();
  const float out = flag.AnchoredPosition().y;
  player.Tap("EditIcon/Inner");
  player.Idle();
  // The edit screen pushes the flag up by more than 50 units. Afterwards it has to return to
  // exactly the height noted before, without drift.
  EXPECT_GT(flag.AnchoredPosition().y, out + 50);
  player.Tap("BackPlace/Back");
  player.Idle();
  player.Wait(2);
  EXPECT_FLOAT_EQ(flag.AnchoredPosition().y, out);
}

TEST(Leaderboard, AWeekThatWasJoinedByAWrongClockLeavesRoomForTodays) {
  Player player(RankedStart());
  Join(player);
  EarnLikes(player, 300);
  const std::string joined = AccountOf(player).WeeklyId;
  // Enters whatever week the present clock calls for, leaving a finished one first. The limit, 7 *
  // 86,400,000 = 604,800,000 milliseconds, catches a week left over from a clock far ahead, whose
  // end would lie years away.
  const auto enterRunningWeek = [&] {
    OpenRanks(player);
    if (AccountOf(player).IsWeek(WeekState::GiveReward)) player.Tap("Shelf/Go");
    ASSERT_TRUE(player.Await([&] { return AccountOf(player).IsWeek(WeekState::Active); }));
    EXPECT_LE(AccountOf(player).end_date - LeaderboardServerTime().value(), 7 * 86'400'000);
  };
  // Thirty days behind, then thirteen years ahead. Restart takes a shift relative to the present
  // clock, so -off brings back the true day.
  for (const double off : {-30 * Player::Day, 13 * 365 * Player::Day}) {
    SCOPED_TRACE(off);
    player.Restart(off);
    enterRunningWeek();
    EXPECT_NE(AccountOf(player).WeeklyId, joined);
    player.Restart(-off);
    enterRunningWeek();
    EXPECT_EQ(AccountOf(player).WeeklyId, joined);
    // Checked only for the clock that was behind. Under the clock ahead the joined week counts as
    // over and may have been settled, so its score is not compared.
    if (off < 0) EXPECT_EQ(AccountOf(player).WeeklyScore, 300) << "its prize is still to be won";
  }
}

TEST(Leaderboard, AWeekThatEndedByAClockAheadCanStillBeWonButNotTwice) {
  Player player(RankedStart());
  Join(player);
  const std::string joined = AccountOf(player).WeeklyId;
  // Each round ends the same week with a clock a week ahead and then turns the clock back. First
  // he has no likes and may merely continue, then 5000 likes earn a chest, and in the third round
  // nothing may be due although he earned 5000 more.
  for (const char* due : {"Continue", "Claim", ""}) {
    SCOPED_TRACE(due);
    player.Restart(7 * Player::Day);
    OpenRanks(player);
    // The empty string begins with the terminating zero, so *due != 0 is false in the last round,
    // and the old week must not be up for settlement again.
    ASSERT_EQ(AccountOf(player).IsWeek(WeekState::GiveReward) && AccountOf(player).WeeklyId == joined, *due != 0);
    if (!*due) break;
    EXPECT_EQ(player.TextAt("Go/Content/Label"), due);
    player.Tap("Shelf/Go");
    if (due == std::string("Claim")) OpenChest(player);
    ASSERT_TRUE(player.Await([&] { return AccountOf(player).IsWeek(WeekState::Active); }));

    player.Restart(-7 * Player::Day);
    OpenRanks(player);
    ASSERT_EQ(AccountOf(player).WeeklyId, joined);
    EarnLikes(player, 5000);
  }
}

TEST(Leaderboard, AGoldPassIsToldToTheBackendAndGildsTheOwnRow) {
  PlayerStart start = RankedStart();
  start.Level = 40;
  Player player(start);
  Join(player);
  // Looks the controller up at each call, because the list is closed and the game restarted
  // between the two checks.
  const auto isGilded = [] { return World::Find<LeaderboardController>()->LeaderBoardSelf->FrameShine->IsActive(); };
  EXPECT_FALSE(isGilded());
  player.ClosePopups();
  player.Tap("SeasonIcon/Inner");
  player.Tap("Gold/Activate");
  player.Tap("SeasonGoldPassOffer/Buy");
  player.Tap("Sheet/Confirm");
  player.Wait(3);
  player.ClosePopups();
  // The start of the season in whole minutes, with the remaining seconds cut off. This is the form
  // in which the account keeps its last pass.
  const std::int64_t mark = player.Game().ActiveSeason->SeasonPassItemEntity->StartSeconds / 60;

  player.Restart();  // the log-in brings back what the backend knows
  player.Idle();
  EXPECT_EQ(AccountOf(player).last_pass, mark);
  OpenRanks(player);
  EXPECT_TRUE(isGilded());
}

TEST(Leaderboard, ATokenIsNotShownToOtherServers) {
  Player player(RankedStart());
  // Changes the stored key and then reports a new score, which makes the game talk to the backend
  // under that key.
  const auto turnTo = [&](const std::string& clientKey) {
    UtilsData::SaveString(VeskClient::PrefsKeyClientKey, clientKey);
    EventBus<MetaEvents::ScoreUpdated>::Raise({.IsSuccess = true});
    player.Wait(1);
  };
  player.Idle();
  turnTo(VeskClient::ClientKeyProd());
  turnTo(VeskClient::ClientKeyDev());
  int creations = 0;
  for (const ServiceRequest& request : player.Servers().Asked()) {
    if (!request.Path.ends_with("/user/create")) continue;
    ++creations;
    // A token belongs to the server that issued it. The account created under the second key must
    // therefore be asked for without the one from the first.
    EXPECT_FALSE(request.Headers.contains("Authorization"));
  }
  // Without this count the test would also pass if no account had been created and the loop had
  // checked nothing.
  EXPECT_EQ(creations, 2);
}

/// Stands between a list and its rows, and counts what the list asks for.
class CountingSource : public Component, public RowSource {
 public:
  // Must be set before the list asks for anything, since each call is passed on to it.
  Ref<RowSource> Real;
  int Calls = 0;
  // A set, so a row object that is handed out again counts once and the size tells how many
  // different objects exist.
  std::set<Object*> Rows;

  // insert gives the position of the pointer whether it was new or already there, so the list
  // receives the very object that the real source returned.
  Object* GetObject(int index) override { return *Rows.insert(Counted().GetObject(index)).first; }
  void ReturnObject(Object& row) override { Counted().ReturnObject(row); }
  void ProvideData(Object& row, int index) override { Counted().ProvideData(row, index); }
  Vec2 GetItemSize(int index) override { return Counted().GetItemSize(index); }
  Vec2 GetItemsSizeUntil(int index) override { return Counted().GetItemsSizeUntil(index); }

 private:
  RowSource& Counted() {
    ++Calls;
    return *Real;
  }
};

TEST(Leaderboard, AHundredRowsAreNoMoreWorkToScrollThanTen) {
  Player player(RankedStart());
  Join(player);
  struct Work {
    int BusiestFrame = 0;
    std::size_t RowObjects = 0;
    int LastRow = 0;
  };
  const auto scrollThrough = [&](std::size_t rows) {
    player.ClosePopups();
    // Cuts the stored list to the wanted length. Ten rows come after a hundred, as the cut throws
    // the remaining entries away.
    AccountOf(player).leaderboard_items->resize(rows);
    OpenRanks(player);
    player.Tap("AllTime");
    RecyclingScrollView& list = *World::Find<LeaderboardController>()->SingleRecyclingController->LoopListBase;
    CountingSource& source = list.Owner().Add<CountingSource>();
    // exchange puts the counter into the list and returns the former source in one step, so the
    // counter has its target before the next frame.
    source.Real = std::exchange(list.Source, &source);
    Work work;
    // At a third of a row per frame, three frames per row would do. Four leave some to spare, so
    // 100 rows get 400 frames.
    for (std::size_t frame = 0; frame < 4 * rows; ++frame) {
      source.Calls = 0;
      // Set again in each frame, so that the list does not slow down on its way to the end.
      list.Velocity = {0, 3000};  // a third of a row in a frame
      player.Frame();
      work.BusiestFrame = std::max(work.BusiestFrame, source.Calls);
    }
    // Rows that were built before the counter took its place never passed through it, so they are
    // added from the content.
    for (Object* row : list.Content->Children()) source.Rows.insert(row);
    work.RowObjects = source.Rows.size();
    work.LastRow = list.LastVisible();
    return work;
  };
  const Work hundred = scrollThrough(100), ten = scrollThrough(10);
  ASSERT_EQ(hundred.LastRow, 100);
  ASSERT_EQ(ten.LastRow, 10);
  // The work in the busiest frame must not grow with the length of the list. Ten rows set the
  // measure for a hundred.
  EXPECT_LE(hundred.BusiestFrame, ten.BusiestFrame);
  EXPECT_LE(hundred.RowObjects, 12u) << "a screenful is used over and over";
}

TEST(Leaderboard, PinsTheOwnRowUntilItIsSeen) {
  PlayerStart start = RankedStart();
  start.Level = 300;
  Player player(start);
  Join(player);
  player.Tap("AllTime");
  EXPECT_EQ(player.TextAt("Own/Ground/Rank"), std::to_string(AccountOf(player).rank));
  // Beyond 100 the own row lies outside the list of all times, so the pinned row is the only one
  // to show his rank.
  EXPECT_GT(AccountOf(player).rank, 100);
  player.Tap("Country");
  // A tap on the pinned row scrolls the list to his place. The pinned copy then gives way to the
  // real row, which is why it can no longer be tapped.
  player.Tap("Foot/Own");
  player.Wait(0.5);
  EXPECT_FALSE(player.CanTap("Foot/Own"));
  EXPECT_TRUE(player.Sees(AccountOf(player).display_name));
}

TEST(Leaderboard, ItsFlagComesInWithTheFirstRank) {
  Player player(RankedStart());
  player.Idle();
  player.Tap("Profile/Avatar");  // the ranks themselves would lie over the flag
  player.Tap("Save");
  const LeaderboardRank& flag = *World::Find<LeaderboardRank>();
  ASSERT_TRUE(player.Await([&] { return flag.RankContainer->IsActive(); }));
  EXPECT_EQ(flag.RankText->Content(), "20th");
}

/// Each answer takes so long that home asks again before the last one has come.
TEST(Leaderboard, RefreshesThatOverlapLeaveTheFlagInPeace) {
  Player player(RankedStart());
  Join(player);
  player.ClosePopups();
  player.Servers().SetDelay(1.3);
  player.EnterLevel();
  player.Win();
  ASSERT_TRUE(player.Await([&] { return player.Screen() == "home"; }));
  std::vector<int> shown;
  const Ref<LeaderboardRank> flag =
      CombinedSceneController::Instance()->MetaScene->Owner().GetInChildren<LeaderboardRank>();
  // Returns false on purpose, so Await runs for its whole time and serves to sample the flag. A
  // rank is noted only while the flag is shown and when it differs from the last one: 20, 20, 12
  // leaves 20, 12.
  const auto watch = [&] {
    const int rank = std::atoi(flag->RankText->Content().c_str());
    if (flag->RankContainer->IsActive() && (shown.empty() || shown.back() != rank)) shown.push_back(rank);
    return false;
  };
  // Visits of 1.7, 2.7 and 3.7 seconds with 0.7 between them, set against answers that take 1.3,
  // make requests and answers cross in different ways.
  for (int visit = 0; visit < 3; ++visit) {
    player.Tap("LeaderboardIcon/Inner");
    std::ignore = player.Await(watch, 1.7 + visit);
    player.Back();
    std::ignore = player.Await(watch, 0.7);
  }
  player.ClosePopups();
  std::ignore = player.Await(watch, 12);
  ASSERT_GT(shown.size(), 1u);
  // After a win the rank may only improve, as in 20, 12, 8. An older answer that overwrote a newer
  // one would show up as a rise, such as 8 followed by 20.
  EXPECT_TRUE(std::ranges::is_sorted(shown, std::greater())) << testing::PrintToString(shown);
  EXPECT_EQ(shown.back(), AccountOf(player).rank_weekly);
}

TEST(Leaderboard, TheLessonOnLikesKeepsItsHeartWhileTheListIsFetchedAnew) {
  Player player(AtQuietHome(21));
  OpenRanks(player);
  player.Servers().SetDelay(1.3);
  player.Tap("Save");
  ASSERT_TRUE(player.Await([&] { return player.Sees("More likes mean a higher rank."); }));
  // The reference turns empty when the canvas is destroyed, so the wait below notices both a heart
  // that was removed and one that was merely switched off.
  const Ref<Canvas> heart = TutorialHelper::LiftedCanvas();
  ASSERT_TRUE(heart);
  EventBus<MetaEvents::ScoreUpdated>::Raise({.IsSuccess = true});
  // Expects the wait to run out: for 12 seconds, long enough for the delayed answers to arrive and
  // the list to be rebuilt, the heart must stay.
  EXPECT_FALSE(player.Await([&] { return !heart || !heart->Owner().IsActive(); }, 12));
  EXPECT_TRUE(player.Sees("More likes mean a higher rank."));
  player.TapAt({360, 200});
  player.Idle();
  EXPECT_FALSE(player.Sees("More likes mean a higher rank."));
  EXPECT_TRUE(player.Sees(AccountOf(player).display_name));
}

TEST(Leaderboard, AWishToTakePartOutlastsARequestThatIsOnItsWay) {
  Player player(RankedStart());
  Join(player);
  player.Back();
  player.Idle();
  // Holds the answer back for 3 seconds, so that the request set off by the new likes is still on
  // its way when the player opens the ranks.
  player.Servers().Script("/backend*/leaderboard/competition/group", {200, "{}", 3});
  EarnLikes(player, 5);
  OpenRanks(player);
  player.Wait(2.5);
  // The last request must carry the player's own wish. Had the wish been dropped because another
  // request was running, the last body would still be the automatic one.
  EXPECT_TRUE(FromJson<ApiModels::CompetitionRequest>(player.Servers().Asked().back().Body)->is_user_request);
  EXPECT_TRUE(player.CanTap("Shelf/Go"));
}

// Both parameters are taken by value, since the coroutine may still be waiting after the call has
// returned and the caller's temporaries are gone.
Task<> NoteEnd(Task<bool> request, std::function<void(bool)> note) { note(co_await request); }

/// The shipped game, whose backend is a real server on this machine.
class LeaderboardOverHttp : public testing::Test {
 protected:
  static RunSurroundings Shipped() {
    RunSurroundings surroundings;
    surroundings.Values.Read(ReadWholeFile(Folders::Assets() / "settings.json").value(), "settings.json");
    // The backend has its own clock, which must stand at the player's date, or the two would
    // disagree about the running week.
    surroundings.Clock = std::make_shared<HandClock>(1'799'056'800'000);  // the player's day
    return surroundings;
  }
  PlayerStart Start() const {
    PlayerStart start = RankedStart();
    start.Settings = {{"api_url_new", server->Address() + "/backend-new"}};
    return start;
  }
  // Looks in two places: no warning may quote the token, the password or the value of GetX, and no
  // request outside the backend's paths may carry the headers that prove who the player is.
  void ExpectNoSecretLeft() {
    const LeaderboardEntity& account = AccountOf(player);
    for (const std::string& warning : player.Warnings()) {
      for (const std::string& secret : {account.GetActiveToken(), account.password, account.GetX()})
        EXPECT_EQ(warning.find(secret), warning.npos) << warning;
    }
    for (const ServiceRequest& request : player.Servers().Asked()) {
      if (request.Path.starts_with("/backend")) continue;
      EXPECT_FALSE(request.Headers.contains("Authorization") || request.Headers.contains("KWZ")) << request.Path;
    }
  }

  // The order of these members matters. The server needs the backend's service, Start reads the
  // server's address, and destruction runs backwards, so the player goes first.
  MakersServers backend{Shipped()};
  // Optional, so that a test can shut the server down with reset while the player goes on.
  std::optional<LoopbackServer> server{std::in_place, backend.Service()};
  Player player{Start()};
};

TEST_F(LeaderboardOverHttp, ANameThatIsNotTakenIsAskedForAgain) {
  OpenRanks(player);
  const std::int32_t coins = player.Coins();
  // Sent back inside the body of the 401, so that a warning which copied the answer would be
  // caught by the check for secrets at the end.
  const std::string token = AccountOf(player).GetActiveToken();
  const char *refused = "ANOTHER NAME", *unreachable = "CONNECTION";
  // Pairs each answer with the words the player should read. An error status or broken JSON asks
  // for another name, while "null", half an answer or one that takes 600 seconds is reported as a
  // matter of the connection.
  const std::pair<ServiceAnswer, const char*> cases[] = {{{401, "unknown token " + token}, refused},
                                                         {{406, "no"}, refused},
                                                         {{500, ""}, refused},
                                                         {{200, "null"}, unreachable},
                                                         {{200, "{\"tok"}, refused},
                                                         {{200, "{}", 0, Arrives::Half}, unreachable},
                                                         {{200, "{}", 600}, unreachable}};
  for (const auto& [answer, words] : cases) {
    backend.Service().Script("/backend*/user/update", answer);
    player.Tap("Save");
    EXPECT_TRUE(player.Await([&] { return player.Sees(words); }, 9)) << answer.Status << answer.Body;
    // Gives the message time to leave. Several cases in a row expect the same words, and a message
    // left standing would satisfy the next one.
    player.Wait(2);
  }
  server.reset();
  player.Tap("Save");
  EXPECT_TRUE(player.Await([&] { return player.Sees(unreachable); }, 9));
  // One warning for each of the seven cases and one for the server that is gone, eight in all.
  EXPECT_EQ(player.Warnings().size(), std::size(cases) + 1);
  EXPECT_EQ(player.Coins(), coins);
  EXPECT_FALSE(AccountOf(player).is_display_name_changed);
  ExpectNoSecretLeft();
}

TEST_F(LeaderboardOverHttp, TheLastGoodListsStayAndHostileOnesAreTamed) {
  Join(player);
  player.Back();
  const LeaderboardRows good = AccountOf(player).leaderboard_items.value();
  ASSERT_EQ(good.size(), 100u);
  // Scripts one answer and then reports a new score, which makes the game fetch the lists. A
  // failed refresh must not leave the screen blocked either.
  const auto refresh = [&](const char* route, ServiceAnswer answer) {
    backend.Service().Script(route, std::move(answer));
    EventBus<MetaEvents::ScoreUpdated>::Raise({.IsSuccess = true});
    player.Wait(1);
    EXPECT_FALSE(player.IsBlocked());
  };
  player.Idle();
  for (const ServiceAnswer& answer : std::vector<ServiceAnswer>{
           {401, "who?"}, {500, "{}"}, {200, "null"}, {200, R"({"items":null})"}, {200, R"({"items":[{"le)"}}) {
    const std::size_t warnings = player.Warnings().size();
    refresh("/backend*/leaderboard/limit/*", answer);
    EXPECT_EQ(player.Warnings().size(), warnings + 1) << answer.Body;
    // A failed refresh has to keep the last good list whole, neither emptied nor partly
    // overwritten.
    EXPECT_TRUE(AreEqual(*AccountOf(player).leaderboard_items, good)) << answer.Body;
  }

  backend.Service().Script("/backend*/user/profile", {200, R"({"rank":2147483647,"rank_country":-2147483648})"});
  // The country becomes part of a path, so anything but letters must drop out: "../D/E" is asked
  // for as DE.
  AccountOf(player).country_code = "../D/E";
  // The first name mixes markup, a line break and a control character, and is shown as "bAbc". The
  // second has 5000 letters and is cut to 32.
  const LeaderboardRows hostile{{.id = "1", .display_name = "<b>A\nb\ac", .level = 900, .picture = -4},
                                {.id = "2", .display_name = std::string(5000, 'w'), .level = 800, .picture = 999}};
  refresh("/backend*/leaderboard/limit/*", {200, ToJson(ApiModels::LeaderboardResponse{hostile})});
  EXPECT_EQ(backend.Service().Asked().back().Path, "/backend-new/leaderboard/country/DE/limit/100");
  OpenRanks(player);
  player.Tap("AllTime");
  EXPECT_TRUE(player.Sees("bAbc"));
  EXPECT_EQ(AccountOf(player).leaderboard_items->at(1).display_name, std::string(32, 'w'));

  player.Restart();
  player.Idle();
  ExpectNoSecretLeft();
}

TEST_F(LeaderboardOverHttp, EachRequestEndsOnceHoweverItFails) {
  Join(player);
  player.ClosePopups();
  const LeaderboardEntity good = AccountOf(player);
  LeaderboardClient& client = *World::Find<LeaderboardClient>();
  // Each entry starts a fresh request when called, so all six failures can be tried on each of the
  // four routes.
  const std::pair<const char*, std::function<Task<bool>()>> requests[] = {
      {"/backend*/user/profile", [&] { return client.GetProfile(); }},
      {"/backend*/leaderboard/competition/group", [&] { return client.GetCompetition({}); }},
      {"/backend*/leaderboard/country/*", [&] { return client.GetCountryLeaderboard(); }},
      {"/backend*/user/login", [&] { return client.AuthenticateUser(); }}};
  const ServiceAnswer failures[] = {
      {401, "who is " + good.GetActiveToken()}, {406, "no"}, {500, "{}"}, {200, "null"}, {200, "[1,"},
      {200, "{}", 0, Arrives::Nothing}};
  for (const auto& [route, ask] : requests) {
    for (const ServiceAnswer& failure : failures) {
      const std::size_t warnings = player.Warnings().size();
      backend.Service().Script(route, failure);
      // A list and not a single flag: an end that never came would leave it empty, and a second
      // one would leave two entries.
      std::vector<bool> ends;
      const Task<> waiting = NoteEnd(ask(), [&](bool isSuccess) { ends.push_back(isSuccess); });
      ASSERT_TRUE(player.Await([&] { return !waiting.IsRunning(); }, 9));
      EXPECT_EQ(ends, std::vector{false}) << route << failure.Status << failure.Body;
      EXPECT_EQ(player.Warnings().size(), warnings + 1) << route << failure.Status << failure.Body;
      EXPECT_FALSE(player.IsBlocked());
    }
  }
  // After all the failed requests the account must equal the copy taken before them, so a failure
  // changes no field halfway.
  EXPECT_TRUE(AreEqual(AccountOf(player), good));
  EXPECT_TRUE(AreEqual(AccountOf(player).weekly_leaderboard_items, good.weekly_leaderboard_items));
  ExpectNoSecretLeft();
}

TEST_F(LeaderboardOverHttp, TheBackendRefusesWhatIsNotProved) {
  player.Idle();
  // A copy of the record, so the iterator found in it stays valid while Answer handles further
  // requests.
  const auto asked = backend.Service().Asked();
  const auto create = std::ranges::find(asked, "/backend-new/user/create", &ServiceRequest::Path);
  ASSERT_NE(create, asked.end());
  using Body = ApiModels::SigninRequest;
  const std::pair<std::function<void(ServiceRequest&, Body&)>, int> cases[] = {
      {[](auto&, Body&) {}, 200},
      {[](auto&, Body& body) { body.password[0] ^= 1; }, 401},
      {[](auto&, Body& body) { body.level++, body.xp += 10; }, 400},
      {[](auto& request, Body&) { request.Headers.erase("KWZ"); }, 401},
      {[](auto& request, Body&) { request.Headers["App-Key"] = "other"; }, 403},
      {[](auto& request, Body&) { request.Path = "/backend-new/user/score/submit"; }, 401}};
  for (const auto& [change, status] : cases) {
    ServiceRequest request = *create;
    Body body = FromJson<Body>(request.Body).value();
    change(request, body);
    request.Body = ToJson(body);
    EXPECT_EQ(backend.Service().Answer(request).Status, status);
  }
}

}  // namespace
}  // namespace quillon
