#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <set>

#include "app/CombinedSceneController.h"
#include "config/RemoteValues.h"
#include "config/models/MetaTaskData.h"
#include "config/models/VeskAutoPopupConfig.h"
#include "data/Game.h"
#include "data/records/MetaEntity.h"
#include "engine/core/Log.h"
#include "engine/core/Task.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/scene/World.h"
#include "events/CoreEvents.h"
#include "events/FirebaseEvents.h"
#include "events/MetaEvents.h"
#include "events/ShopEvents.h"
#include "features/streak/StreakIcon.h"
#include "framework/popups/BaseFeaturePopup.h"
#include "framework/popups/PopupManager.h"
#include "gameplay/scene/GameplayScene.h"
#include "home/HomeAtRest.h"
#include "home/frame/MetaTopView.h"
#include "outside/LocalService.h"
#include "playtest/Player.h"
#include "playtest/Sight.h"
#include "popups/AutoPopupManager.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/RewardMechanicController.h"
#include "scenarios/Ledger.h"
#include "scenarios/Scatterbrain.h"
#include "shop/ShopIcon.h"
#include "support/Heard.h"
#include "support/Journey.h"
#include "support/Seeds.h"

namespace quillon {
namespace {

/// Every face is there three, six or nine times, in the tray and on the board together, and no tile is in both.
void ExpectWholeTriples() {
  const GameplayScene* scene = GameplayScene::Instance();
  if (!scene || !*GameplayScene::IsStarted) return;
  std::map<std::int32_t, int> counts;
  std::set<const TileItem*> seen;
  for (const TileList* tiles : {&scene->TilesInPlay(), &scene->HeldTiles()}) {
    for (const Ref<TileItem>& tile : *tiles) {
      ASSERT_TRUE(seen.insert(tile.Get()).second) << "a tile is there twice";
      if (!tile->PreMatching && !tile->Matching) counts[tile->ItemId()]++;
    }
  }
  for (const auto& [face, count] : counts) ASSERT_EQ(count % 3, 0) << "face " << face;
}

/// On the way into a level.
bool OpensThereByItself(const std::string& name) {
  const auto config = Remote<VeskAutoPopupConfig>();
  return std::ranges::any_of(World::FindAll<BaseFeaturePopup>(), [&](const BaseFeaturePopup* popup) {
    return popup->GetName() == name && std::ranges::any_of(EnumValues<AutoPopupOpenRule>(), [&](auto moment) {
             return std::ranges::count(config->GetSortedFeatures(GameScreenType::Gameplay, moment), popup->FeatureID);
           });
  });
}

/// Nothing of home comes along into a level, or opens there late.
void ExpectPopupsWhereTheyBelong(const Player& player) {
  if (player.Screen() != "level") return;
  constexpr std::string_view beginnings[] = {"level_",
                                             "gameplay_",
                                             "GameplayIntro",
                                             "booster_",
                                             "obstacle_",
                                             "shop",
                                             "purchase_",
                                             "rewarded",
                                             "loading",
                                             "tile_rush_",
                                             "daily_challenge",
                                             "seasonpass_purchase_gameplay",
                                             "seasonpass_purchase_success_gameplay"};
  for (const std::string& popup : player.Popups()) {
    EXPECT_TRUE(OpensThereByItself(popup) ||
                std::ranges::any_of(beginnings, [&](std::string_view name) { return popup.starts_with(name); }))
        << popup << " is open in a level";
  }
}

/// What opens by itself covers neither another popup nor another page.
class Doorkeeper final : public IEventReceiver<FirebaseEvents::ScreenStatus> {
  void OnEvent(FirebaseEvents::ScreenStatus e) override {
    // Others he may have asked for.
    if (e.IsDismiss || !(e.Name == "rate_us" || e.Name.starts_with("booster_unlock_"))) return;
    EXPECT_TRUE(IsMainPageInFront()) << e.Name << " lies over another page";
    EXPECT_EQ(PopupManager::Instance()->ActivePopups().size(), 1u) << e.Name << " lies over another popup";
  }
};

/// The counter shows the purse less what is in flight.
void ExpectTrueCounter(const Player& player) {
  const std::string screen = player.Screen();
  if (screen != "home" && screen != "edit") return;
  const Game& game = player.Game();
  const std::int32_t held = game.RewardMechanicController->CoinDisplayMargin;
  const Object& home = CombinedSceneController::Instance()->MetaScene->Owner();
  const auto* counter = home.GetInChildren<MetaTopView>()->ShopCoin->Get<ShopIcon>();
  EXPECT_EQ(counter->CoinCount->Content(), std::to_string(std::max(0, player.Coins() - held)));
}

/// One step towards home, from a screen without popups.
void StepTowardsHome(Player& player) {
  if (player.Screen() == "home") return player.Tap("HomeTab");
  if (player.Screen() == "edit") {  // a look may have to be picked first
    const std::vector<std::string> buttons = player.Buttons();
    return player.Tap(player.CanTap("BackPlace/Back") || buttons.empty() ? "BackPlace/Back" : buttons.back());
  }
  if (player.Level() == 1) return player.Win();  // home isn't open yet
  player.Tap("Settings/Button");
  player.Wait(1);
  player.Tap("Options/Leave");
  player.Idle();
  if (player.IsOpen("level_quit")) player.Tap("Quit");
}

/// From wherever he is to the main page at rest, as somebody would who has come to his senses.
void GoHome(Player& player) {
  Log::Info("Scatterbrain looks for the way home");
  for (int steps = 0; steps < 20; steps++) {
    player.ClosePopups();
    player.Wait(2);
    const bool isInTheWay = !player.Popups().empty() || player.CanTap("Popups/Dim") || player.Screen() == "outside";
    if (isInTheWay || player.IsBlocked()) continue;
    if (player.Screen() == "home" && player.CanTap("Play")) {
      if (player.CanTap("Coins/Counter")) return;
      continue;  // slow servers let the counters wait
    }
    StepTowardsHome(player);
  }
  throw CannotBeDone("there is no way home from " + player.Screen());
}

/// How many there are: of tasks, and of the objects of each name.
using Census = std::map<std::string, int>;

/// What may be there after playing and not after a start, with all that is in it, and how many of it.
const Census KeptFromPlay = {
    {"BoardTile", 300},          // their pool is as large as the largest board so far
    {"FireworkRainSpot", 3},     // in the tray of the last level
    {"FireworkRainTooltip", 1},  // an offer that stands until it is taken
    {"PlayButtonHit", 1},        // in the place of its other glitter
    {"StreakSparks", 1},         // they stand still with an icon whose round has ended
    {"VisitCard", 7},            // rows that a list has needed once
};

void Count(const Object& object, Census& census) {
  const std::string& name = object.Name();
  census[name.substr(0, name.find_last_not_of("0123456789") + 1)]++;  // a start may bring the next person
  if (KeptFromPlay.contains(name)) return;
  for (const Object* child : object.Children()) Count(*child, census);
}

/// What home counts, except for ranks, which go on changing, and wins that are at stake in a level that was left: a new
/// start loses them.
std::string CountersAtHome() {
  std::string all;
  for (const auto& [path, words, isCut] : Sight::Writings()) {
    const bool isCount = words.find_first_not_of("0123456789/") == words.npos;
    if (isCount && !path.ends_with("/Wins") && path.find("/Rank/") == path.npos)
      all += JoinText(path, " ", words, "\n");
  }
  return all;
}

Census TakeCensusAtHome(Player& player) {
  GoHome(player);
  player.EnterLevel();  // lists are made anew on the way back
  GoHome(player);
  player.Wait(40);  // until the last ad is loaded
  GoHome(player);
  Census census{{"tasks", int(Tasks::Waiting())}};
  for (const Object* root : World::Roots()) Count(*root, census);
  return census;
}

/// He has come far meanwhile, and home has changed with him. So it is held against a new start on the same records.
void ExpectHomeAsAfterAStart(Player& player) {
  player.SetNetwork(true);
  // Until half past an hour: neither a day nor the race for fireworks ends between the two counts.
  player.Away(2.5 * Player::Hour - std::fmod(double(Time::Device().UtcMilliseconds()) / 1000, Player::Hour));
  const Census used = TakeCensusAtHome(player);
  const std::string belongings = Goods::InRecords(player.Game()).Text(), counters = CountersAtHome();
  player.Restart();
  player.Idle();
  EXPECT_EQ(Goods::InRecords(player.Game()).Text(), belongings) << "after a restart";
  Census fresh = TakeCensusAtHome(player);
  EXPECT_EQ(CountersAtHome(), counters);
  for (const auto& [name, count] : KeptFromPlay) fresh[name] = std::max(fresh[name], count);
  fresh["tasks"]++;  // a start without a network goes on waiting for its downloads
  std::string surplus;
  for (const auto& [name, count] : used) {
    if (count > fresh[name]) surplus += JoinText(count - fresh[name], " ", name, ", ");
  }
  EXPECT_EQ(surplus, "") << "are left over";
}

/// Levels just before something new, all days of the week, and every other time just before midnight.
PlayerStart StartOf(int number) {
  constexpr std::int32_t levels[] = {24, 1, 15, 120, 7, 39, 19, 1000, 3, 59, 11};
  constexpr std::int32_t coins[] = {5000, 0, 950};
  constexpr const char* languages[] = {"en", "ko", "en", "ja"};
  PlayerStart start{.Language = languages[number % 4], .Seed = std::uint64_t(number) * 1000};
  const std::int32_t level = levels[std::size_t(number) % std::size(levels)];
  if (level > 1) start.Level = start.Stars = level, start.Coins = coins[number % 3];
  const int day = 1 + (6 + number * 5) % 31;
  start.Date = JoinText("2027-01-", day < 10 ? "0" : "", day, number % 2 == 0 ? "T10:00:00Z" : "T23:57:00Z");
  return start;
}

/// Spells of carelessness, and after each the way home. All of the second half is one run, for leftovers to pile up.
void SpendCarelessly(int number, double seconds) {
  SCOPED_TRACE(JoinText("QUILLON_SEED=", number, " makes this the first stretch"));
  Player player(StartOf(number));
  Heard<FirebaseEvents::LevelWin> wins;
  Heard<CoreEvents::MorvelButtonPressed> buttons;
  Doorkeeper doorkeeper;
  player.InEveryRun([&] {
    for (IEventReceiverBase* one : std::initializer_list<IEventReceiverBase*>{&wins, &buttons, &doorkeeper})
      EventBus<>::Register(*one);
  });
  // A start that lacks the pack of the present person waits for it. Its way out is the network, with quick servers.
  player.AnswerPopups([&](const std::string& popup) {
    if (popup == "download" && player.Screen() == "splash") player.SetNetwork(true), player.Servers().SetDelay(0);
    return false;
  });
  Scatterbrain scatterbrain(player, std::uint64_t(number));
  Random dice{std::uint64_t(number)};
  auto isInOrder = [&] { return !testing::Test::HasFailure() && player.Errors().empty(); };
  player.Idle();
  const std::int32_t firstLevel = player.Level();
  while (player.SecondsPlayed() < seconds) {
    scatterbrain.Restarts = player.SecondsPlayed() < seconds / 2;
    for (int deeds = dice.Int(20, 300); deeds > 0; deeds--) {
      scatterbrain.Act();
      ExpectWholeTriples();
      ExpectPopupsWhereTheyBelong(player);
      ExpectTrueCounter(player);
      if (!isInOrder()) return;
    }
    scatterbrain.LetGo();
    GoHome(player);
    if (player.Level() > 1) EXPECT_EQ(player.TextAt("Coins/Counter/Amount"), std::to_string(player.Coins()));
    if (!isInOrder()) return;
  }

  EXPECT_GT(double(buttons.Events.size()), seconds / 60) << "his taps land on buttons";
  auto isOfTheJourney = [](const FirebaseEvents::LevelWin& win) { return win.DailyChallengeParams.empty(); };
  EXPECT_EQ(player.Level(), firstLevel + std::ranges::count_if(wins.Events, isOfTheJourney));
  ExpectHomeAsAfterAStart(player);
}

class ScatterbrainMinutes : public testing::TestWithParam<int> {};
TEST_P(ScatterbrainMinutes, LeaveTheGameInOrder) { SpendCarelessly(FirstSeed() + GetParam(), 2 * Player::Minute); }
INSTANTIATE_TEST_SUITE_P(FromSeveralLevels, ScatterbrainMinutes, testing::Range(0, 6));

class ScatterbrainDay : public testing::TestWithParam<int> {};
TEST_P(ScatterbrainDay, LeavesTheGameInOrder) {
  if (!IsLongCheck()) GTEST_SKIP() << "a whole careless day: ./check --long plays it";
  SpendCarelessly(FirstSeed() + GetParam(), 20 * Player::Minute);
}
INSTANTIATE_TEST_SUITE_P(TwentyMinutesEach, ScatterbrainDay, testing::Range(0, 72));

// What he has found.

TEST(Haste, ALookCanBeChosenInTheFirstSecondAtHome) {
  Player player({.Level = 3, .Stars = 5, .Arrange = [](Game& game) {
                   game.MetaEntity->CompletedMetaTaskItemEntities.emplace_back(MetaTaskItem{.Level = 1, .TaskNo = 1});
                 }});
  ASSERT_TRUE(player.Await([&] { return player.CanTap("EditIcon/Inner") && !player.IsBlocked(); }));
  player.TapNow("EditIcon/Inner");
  player.Wait(0.5);
  player.Tap("Task2");
  player.Tap("Look1");
  player.Tap("Options/Confirm");
  player.Idle();
  EXPECT_EQ(player.Stars(), 4);
}

TEST(Haste, AChestOpensAtHomeHoweverSoonThePlayButtonIsTapped) {
  Player player({.Level = 21});
  for (int wins = 0; wins < 3; wins++) {  // the first chest of the streak
    player.EnterLevel();
    player.Win();
  }
  ASSERT_TRUE(player.Await([&] { return player.Screen() == "home"; }));
  for (int taps = 0; taps < 300 && !player.IsOpen("streak"); taps++) {
    player.CanTap("Play") ? player.TapNow("Play") : player.Frame();
  }
  player.AwaitPopup("chest_anim_popup");
  EXPECT_EQ(player.Screen(), "home");
}

TEST(Haste, AChestThatTheTowerOpensForATapDoesntOpenAgain) {
  Player player({.Level = 21});
  for (int wins = 0; wins < 3; wins++) {
    player.EnterLevel();
    player.Win();
  }
  ASSERT_TRUE(player.Await([&] { return player.Game().AutoPopupManager->IsRewardPopupComing(); }));
  World::Find<StreakIconInner>()->ClickActionIcon();  // a tap in the very frame in which the coins have landed
  ASSERT_TRUE(player.IsOpen("streak"));
  player.AwaitPopup("chest_anim_popup");
  player.ClosePopups();
  player.EnterLevel();
  player.Win();
  ASSERT_TRUE(player.Await([&] { return player.Screen() == "home"; }));
  player.Idle();
  EXPECT_FALSE(player.IsOpen("streak"));
}

TEST(Haste, NothingGivesInputBackOnTheWayIntoALevel) {
  Player player({.Level = 3});
  player.EnterLevel();
  player.Win();
  ASSERT_TRUE(player.Await([&] { return player.Screen() == "home" && !player.IsBlocked() && player.CanTap("Play"); }));
  player.TapNow("Play");  // before the coins have landed and a tooltip has come
  ASSERT_TRUE(player.Await([&] { return player.Screen() == "level" || !player.IsBlocked(); }));
  EXPECT_EQ(player.Screen(), "level");
}

TEST(Haste, TheQuestionForAReviewIsNotAskedOnTheWayIntoALevel) {
  Player player({.Level = 16});
  player.EnterLevel();
  player.Win();
  ASSERT_TRUE(player.Await([&] { return player.Screen() == "home" && !player.IsBlocked(); }));
  player.Back();
  player.Wait(5);
  ASSERT_EQ(player.Popups(), std::vector<std::string>{"meta_quit"}) << "the question waits for its turn";
  player.Tap("MetaQuitPopup/Close");
  EventBus<MetaEvents::StartGameplay>::Raise({});  // as the play button of a popup does, right after closing it
  player.Wait(5);
  EXPECT_EQ(player.Screen(), "level");
  ExpectPopupsWhereTheyBelong(player);
}

TEST(Haste, ThePlayButtonOfAPopupLeadsToThePopupUnderIt) {
  Player player({.Level = 24});
  ComeHome(player);
  player.Back();
  player.AwaitPopup("meta_quit");
  EventBus<MetaEvents::OpenSeasonPassPopup>::Raise({.ActiveSeason = player.Game().ActiveSeason, .IsMain = true});
  player.Tap("PlayOn");
  player.Wait(5);
  EXPECT_EQ(player.Screen(), "home");
  EXPECT_EQ(player.Popups(), std::vector<std::string>{"meta_quit"});
  player.EnterLevel();
}

TEST(Haste, AGoldPassThatComesOnTheWayIntoALevelOpensNoSeason) {
  Player player({.Level = 24});
  ComeHome(player);
  player.Tap("Play");
  EventBus<ShopEvents::OpenSeasonPassPurchaseSuccessPopup>::Raise({});
  player.Wait(5);
  EXPECT_EQ(player.Screen(), "level");
  ExpectPopupsWhereTheyBelong(player);
}

TEST(Haste, APopupThatWaitsForItsTurnAtHomeStaysThere) {
  for (const double secondsInLevel : {0., 0.2}) {
    Player player({.Level = 24});
    ComeHome(player);
    AutoPopupManager& queue = *player.Game().AutoPopupManager;
    auto* popup = PopupManager::Template<BaseFeaturePopup>("SuperDealPopup");
    queue.InsertPopupToQueue(
        queue.GetActiveRule(), *popup, 0, [] { PopupManager::Instance()->ShowSample("StarPopup"); },
        /*checkPrevious=*/false);
    player.Tap("Play");
    ASSERT_TRUE(player.Await([&] { return player.Screen() == "level"; }));
    player.Wait(secondsInLevel);
    queue.IsNextPopupOpened();  // an icon of home whose turn ends late
    player.Wait(5);
    ExpectPopupsWhereTheyBelong(player);
  }
}

TEST(Haste, TheLeaderboardStaysAtHome) {
  for (const bool isPlayFirst : {false, true}) {
    Player player({.Level = 24});
    ComeHome(player);
    player.TapNow(isPlayFirst ? "Play" : "LeaderboardIcon/Inner");
    player.TapNow(isPlayFirst ? "LeaderboardIcon/Inner" : "Play");
    player.Wait(5);
    ExpectPopupsWhereTheyBelong(player);
    player.EnterLevel();
  }
}

}  // namespace
}  // namespace quillon
