#include <gtest/gtest.h>

#include <cstdlib>
#include <map>
#include <set>

#include "app/GameController.h"
#include "data/records/BoosterEntity.h"
#include "data/records/UserEntity.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Task.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/scene/World.h"
#include "gameplay/scene/GameplayScene.h"
#include "playtest/Player.h"
#include "scenarios/Scatterbrain.h"
#include "support/Heard.h"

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

/// From wherever he is to the main page at rest, as somebody would who has come to his senses.
void GoHome(Player& player) {
  Log::Info("Scatterbrain looks for the way home");
  for (int steps = 0; steps < 20; steps++) {
    player.ClosePopups();
    const std::string screen = player.Screen();
    if (screen == "home" && player.CanTap("Play")) return;
    if (screen == "home") {
      player.Tap("HomeTab");
    } else if (screen == "edit") {
      const std::vector<std::string> buttons = player.Buttons();
      player.Tap(player.CanTap("BackPlace/Back") || buttons.empty() ? "BackPlace/Back" : buttons.back());
    } else if (player.Level() == 1) {  // home isn't open yet
      try { player.Win(); } catch (const CannotBeDone&) { player.Lose(); }
    } else {
      player.Tap("Settings/Button");
      player.Wait(1);
      player.Tap("Options/Leave");
      player.Idle();
      if (player.IsOpen("level_quit")) player.Tap("Quit");
    }
  }
  FAIL() << "there is no way home from " << player.Screen();
}

/// How many objects there are of each path.
using Census = std::map<std::string, int>;

void Count(const Object& object, const std::string& above, Census& census) {
  const std::string path = above + "/" + object.Name();
  census[path]++;
  for (const Object* child : object.Children()) Count(*child, path, census);
}

Census TakeCensus() {
  Census census{{"tasks", int(Tasks::Waiting())}};
  for (const Object* root : World::Roots()) Count(*root, "", census);
  return census;
}

PlayerStart StartOf(int number) {
  constexpr std::int32_t levels[] = {24, 1, 15, 120, 7, 39, 19, 1000, 3, 59, 11};
  constexpr std::int32_t coins[] = {5000, 0, 950};
  constexpr const char* languages[] = {"en", "ko", "en", "ja"};
  PlayerStart start{.Language = languages[number % 4], .Seed = std::uint64_t(number) * 1000};
  const std::int32_t level = levels[number % std::size(levels)];
  if (level > 1) start.Level = start.Stars = level, start.Coins = coins[number % 3];
  const int day = 1 + (6 + number * 5) % 31;
  start.Date = JoinText("2027-01-", day < 10 ? "0" : "", day, number % 2 == 0 ? "T10:00:00Z" : "T23:57:00Z");
  return start;
}

class CarelessDay : public testing::TestWithParam<int> {};

TEST_P(CarelessDay, LeavesTheGameInOrder) {
  const char* seed = std::getenv("QUILLON_SEED");
  const int number = GetParam() + (seed ? std::atoi(seed) : 0);
  const double seconds = std::getenv("SECS") ? std::atoi(std::getenv("SECS")) : 600;
  Player player(StartOf(number));
  Scatterbrain scatterbrain(player, std::uint64_t(number));
  Random dice{std::uint64_t(number)};
  try {
    auto isInOrder = [&] { return !HasFailure() && player.Errors().empty(); };
    while (player.SecondsPlayed() < seconds && isInOrder()) {
      scatterbrain.Restarts = player.SecondsPlayed() < seconds / 2;
      for (int deeds = dice.Int(20, 300); deeds > 0 && isInOrder(); deeds--) {
        scatterbrain.Act();
        ExpectWholeTriples();
      }
      if (!isInOrder()) break;
      scatterbrain.LetGo();
      GoHome(player);
    }
    if (isInOrder()) {
      player.Wait(10);
      GoHome(player);
      Census end = TakeCensus();
      player.Restart();
      GoHome(player);
      player.Wait(10);
      GoHome(player);
      Census fresh = TakeCensus();
      for (auto& [path, n] : fresh) end[path] -= n;
      std::string last = "?";
      for (auto& [path, n] : end) if (n && !path.starts_with(last + "/")) std::cout << "CENSUS " << (last = path) << " " << n << "\n";
    }
  } catch (const CannotBeDone& failure) {
    ADD_FAILURE() << failure.what();
  }
  for (auto& w : player.Warnings()) std::cout << "WARN " << w << "\n";
  std::cout << "LEVEL " << player.Level() << "\n";
  if (HasFailure() || !player.Errors().empty()) {
    if (!player.HasQuit()) player.Shot(JoinText("/tmp/month/shot", number, ".png"));
  }
}

INSTANTIATE_TEST_SUITE_P(Hours, CarelessDay, testing::Range(0, 96));

}  // namespace
}  // namespace quillon
