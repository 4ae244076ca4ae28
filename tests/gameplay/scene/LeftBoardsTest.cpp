/*
 * Drives whole games through a Player, which taps named buttons, waits, and ends and restarts the
 * game, and checks that a board comes back as it was, stays within reach and keeps its size. Tiles
 * are known from one visit to the next by the Cell that CellOf gives them, not by their Refs, and
 * the tests compare maps from cells to faces or to places on the screen. Scene asks for the
 * current scene at each call.
 */
#include "data/levels/LevelCreateData.h"
#include "data/records/BoosterEntity.h"
#include "data/records/UserEntity.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/View.h"
#include "engine/scene/World.h"
#include "engine/system/Input.h"
#include "features/FeatureHandler.h"
#include "gameplay/board/GameplayCollectionArea.h"
#include "gameplay/hud/GameplaySettingsButton.h"
#include "gameplay/scene/GameplayScene.h"
#include "playtest/Solver.h"
#include "services/analytics/LevelInfoBundle.h"
#include "support/Journey.h"
#include "support/QuietHome.h"

// Boards that the player leaves and finds again, plays on, or sees in a window of another shape.
namespace quillon {
namespace {

const GameplayScene& Scene() { return *GameplayScene::Instance(); }

/// With as many boosters as he likes.
PlayerStart WellEquipped(std::int32_t level) {
  PlayerStart start = AtQuietHome(level);
  start.Coins = 50'000;
  // The capture copies the earlier Arrange before the new one takes its place, and runs it first,
  // so the boosters come on top of that start.
  start.Arrange = [before = start.Arrange](Game& game) {
    before(game);
    for (const auto type : {GameplayBoosterType::Undo, GameplayBoosterType::Shuffle})
      game.BoosterEntity->ChangeGameplayBooster(type, 50, {});
  };
  return start;
}

/// By layer, column and row.
using Cell = std::array<std::int32_t, 3>;
Cell CellOf(const Ref<TileItem>& tile) {
  const TileItemData& data = *tile->TileItemData;
  return {data.Layer, data.GridData.X, data.GridData.Y};
}

/// Plays to win until a tile that was taken lies far above or below all that is left.
Ref<TileItem> ClearAllAround(Player& player) {
  auto row = [](const Ref<TileItem>& tile) { return tile->TileItemData->GridData.Y; };
  for (const Ref<TileItem>& tile : FindWayToWin(Scene())) {
    player.Take(tile);
    player.Wait(0.8);
    // Has to come before minmax_element, whose iterators couldn't be dereferenced for an empty
    // board.
    if (Scene().TilesInPlay().empty()) break;
    const auto [highest, lowest] = std::ranges::minmax_element(Scene().TilesInPlay(), {}, row);
    for (const Ref<TileItem>& held : Scene().HeldTiles()) {
      // With rows 10 to 16 left, a held tile in row 1 counts as far, since 1 < 10 - 8, and one in
      // row 2 doesn't.
      if (row(held) < row(*highest) - 8 || row(held) > row(*lowest) + 8) return held;
    }
  }
  return nullptr;
}

/// Between the bar above and the tray, where a tap finds them.
void ExpectAllInReach() {
  const SpriteRenderer& tray = *World::Find<GameplayCollectionArea>()->Renderer;
  // The bounds are local to the tray, so its transform carries the upper edge into the world
  // before the tiles are compared with it.
  const float rim = (tray.Place().World() * tray.LocalBounds().High()).y;
  const float bar = World::Find<GameplaySettingsButton>()->Place().WorldCorners()[0].y;
  for (const Ref<TileItem>& tile : Scene().TilesInPlay()) {
    EXPECT_LT(tile->RestingBounds().High().y, bar) << tile->Key();
    EXPECT_GT(tile->RestingBounds().Low().y, rim) << tile->Key();
  }
}

TEST(LeftBoards, HaveRoomForTheTilesThatReturnFromTheTray) {
  std::optional<Player> someone;
  std::int32_t level = 37;
  Ref<TileItem> far;
  while (!far) {  // not every level has piles far above or below the rest
    ASSERT_LT(++level, 60);
    // Emplace destroys the former player before it makes the next, so two aren't alive at once.
    // Levels 38 to 59 may be tried.
    someone.emplace(WellEquipped(level)).EnterLevel();
    far = ClearAllAround(*someone);
  }
  Player& player = *someone;
  const Cell cell = CellOf(far);
  player.Tap("TopView/Back");
  player.Idle();
  player.EnterLevel();
  auto isBack = [&] { return std::ranges::count(Scene().TilesInPlay(), cell, CellOf) > 0; };
  // Seven undos at most, one for each slot of the tray in which the far tile was held.
  for (int undos = 0; undos < 7 && !isBack(); undos++) {
    player.Tap("Undo/Button");
    player.Wait(1.5);
  }
  EXPECT_TRUE(isBack());
  ExpectAllInReach();
  player.Win();
  player.Idle();
  EXPECT_EQ(player.Level(), level + 1);
}

TEST(LeftBoards, KeepWhatWasPaidForHoweverSoonTheWindowCloses) {
  Player player(WellEquipped(30));
  auto faces = [] {
    std::map<Cell, std::int32_t> faces;
    for (const Ref<TileItem>& tile : Scene().TilesInPlay()) faces[CellOf(tile)] = tile->ItemId();
    return faces;
  };
  // Notes the board as it is at this moment, restarts the game, and expects the same faces in the
  // same cells.
  auto expectAllBack = [&] {
    const auto left = faces();
    player.Restart();
    player.EnterLevel();
    EXPECT_EQ(faces(), left);
  };
  player.EnterLevel();
  player.Lose();
  player.Tap("PlayOnCoin");
  player.Idle();
  expectAllBack();
  const std::size_t before = Scene().TilesInPlay().size();
  player.Tap("Hint/Button");
  // A tenth of a second after the tap the hint's tiles are off the board but may still be flying.
  // The game restarts right then, and they mustn't be back on the board afterwards.
  player.Wait(0.1);
  EXPECT_LT(Scene().TilesInPlay().size(), before);
  expectAllBack();
}

TEST(LeftBoards, AreWonWithTheLastTileWhateverBecomesOfTheGame) {
  const std::vector<std::function<void(Player&)>> ends{
      [](Player& player) { player.Kill(); },
      [](Player& player) { player.Restart(); },
      [](Player& player) {
        player.Away(Player::Hour);
        player.Kill();
      },
  };
  Player player(AtQuietHome(30));
  auto streak = [] {
    return FeatureHandler::GetFeatureHandlerWithId(FeatureID::Streak)->FeatureRuntimeData.FeatureEntity;
  };
  // Each win meets another end and has to count exactly once: after the second the player is at
  // level 32 with a streak of 2.
  for (std::int32_t wins = 1; wins <= std::ssize(ends); wins++) {
    player.EnterLevel();
    const std::int32_t coins = player.Coins(), stars = player.Stars();
    player.Win();
    ends[std::size_t(wins) - 1](player);
    ComeHome(player);
    EXPECT_EQ(player.Level(), 30 + wins);
    EXPECT_EQ(streak()->Points, wins);
    EXPECT_GT(player.Coins(), coins);
    EXPECT_GT(player.Stars(), stars);
  }

  player.Tap("DailyChallenge/Challenge");
  player.Win();
  player.Kill();
  ComeHome(player);
  EXPECT_EQ(player.Game().UserEntity->DailyChallengeEntity.GetCompletedDaysCount(2027, 1), 1);
}

TEST(LeftBoards, TheDaysBoardIsNobodysLevel) {
  // On the day whose board has the number of the player's own level, for which there is a gift.
  constexpr std::int32_t level = 95;
  PlayerStart start = AtQuietHome(level);
  start.Arrange = [before = start.Arrange](Game& game) {
    before(game);
    game.UserEntity->FirstPlayedDailyChallengeDay = 1'700'000'000;  // the first week has boards of its own
  };
  Player player(start);
  ComeHome(player);
  auto isTheDay = [](std::int64_t days) {
    // The remote time is divided by 1000 to match the rest, which is in seconds: two days ahead
    // adds 2 * 86'400 = 172'800.
    const std::int64_t day = *DailyChallengeEntity::GetRemoteTime() / 1000 + days * 86'400;
    const auto board = DailyChallengeEntity::CanCalculateDailyChallengeData(day, DailyChallengeEntity::Day::Today);
    return board && board->Level == level;
  };
  int days = 0;
  while (days < 400 && !isTheDay(days)) days++;
  // Restarts the game as many days later as the search found, so that the day's board has the
  // number 95 too.
  player.Restart(days * Player::Day);
  ComeHome(player);

  auto board = [] {
    std::set<Cell> cells;
    for (const Ref<TileItem>& tile : Scene().TilesInPlay()) cells.insert(CellOf(tile));
    return cells;
  };
  const auto report = [] {
    const LevelInfoBundle level = *LevelInfo::AtHand();
    return JoinText(level.TileCounts, " ", level.ItemCounts, " ", level.LayerCount.value_or(""));
  };
  const std::string ownLevel = report();
  player.Tap("DailyChallenge/Challenge");
  player.Idle();
  EXPECT_EQ((*GameplayScene::CurrentLevelData)->LevelData->Level, level);
  EXPECT_EQ(player.Popups(), std::vector<std::string>()) << "the gift is for the player's own level";
  const auto daysBoard = board();
  // Both boards have the number 95, which can't tell them apart; what the report says of tiles and
  // layers must differ.
  EXPECT_NE(report(), ownLevel);
  player.Tap("TopView/Back");
  ComeHome(player);
  EXPECT_EQ(report(), ownLevel) << "at home one speaks of the next level";
  player.Tap("PlayButton/Play");
  player.AwaitPopup("level_gift");
  EXPECT_NE(board(), daysBoard);
}

TEST(LeftBoards, AreAsLargeAsTheirWindowAllowsHoweverItBegan) {
  using Sight = std::map<Cell, Rect>;
  auto look = [](std::vector<Vec2> windows, bool isAnotherLevel) {
    PlayerStart start = AtQuietHome(30);
    start.Size = windows.front();
    Player player(start);
    player.EnterLevel();
    for (const Vec2 window : windows) player.Resize(window);
    // Leaves and enters again, so the board is also opened with the last window already in place.
    if (isAnotherLevel) {
      player.Tap("TopView/Back");
      player.Idle();
      player.EnterLevel();
    }
    player.Wait(1);
    Sight sight;
    for (const Ref<TileItem>& tile : Scene().TilesInPlay()) {
      const Rect box = tile->RestingBounds();
      // Measured on the screen rather than in the world, as the view may show the same world
      // larger or smaller.
      sight[CellOf(tile)] = Rect::FromCorners(View::ToScreen(box.Low()), View::ToScreen(box.High()));
    }
    return sight;
  };
  for (const Vec2 window : {Vec2{720, 1280}, Vec2{1600, 900}, Vec2{400, 1280}}) {
    const Sight usual = look({window}, false);
    for (const Vec2 first : {Vec2{400, 1280}, Vec2{1600, 900}}) {
      for (const bool isAnotherLevel : {false, true}) {
        // Compares with a game that began in that window, to within one pixel. The lookup throws
        // if a cell is missing there.
        for (const auto& [cell, box] : look({first, window}, isAnotherLevel)) {
          ASSERT_NEAR(box.x, usual.at(cell).x, 1) << first.x << " to " << window.x << ", " << isAnotherLevel;
          ASSERT_NEAR(box.y, usual.at(cell).y, 1) << first.x << " to " << window.x << ", " << isAnotherLevel;
          ASSERT_NEAR(box.width, usual.at(cell).width, 1) << first.x << " to " << window.x << ", " << isAnotherLevel;
        }
      }
    }
  }
}

TEST(LeftBoards, AFingerTakesOnlyTheTileThatItPressed) {
  Player player(WellEquipped(30));
  player.EnterLevel();
  const Ref<TileItem> pressed = FindWayToWin(Scene()).front();
  const Vec2 place = View::ToScreen(pressed->TileInitialPosition.Flat());
  constexpr int thumb = 1;
  Input::Press(place, thumb);
  player.Wait(0.3);
  EXPECT_GT(pressed->Place().LocalScale().x, pressed->DefaultScale);
  player.TapNow("Shuffle/Button");
  player.Wait(1.5);
  for (const Ref<TileItem>& tile : Scene().TilesInPlay())
    EXPECT_FLOAT_EQ(tile->Place().LocalScale().x, tile->DefaultScale) << tile->Key();
  // After the shuffle another tile may lie where the finger goes up, and neither that one nor the
  // pressed one may land in the tray.
  Input::Release(place, thumb);
  player.Wait(1);
  EXPECT_TRUE(Scene().HeldTiles().empty());
}

}  // namespace
}  // namespace quillon
