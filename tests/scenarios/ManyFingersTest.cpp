/*
 * Plays levels with random, overlapping touches and checks that the board survives them. The seed
 * picks the starting level and the frame rate and feeds the dice. PlayLevel repeats a random deed,
 * checks the tray after each one, and at every thirtieth lets the board settle and compares the
 * locks with how the tiles lie. A failed check ends the level, and with it the loop over levels.
 */
#include <gtest/gtest.h>

#include "config/models/VeskGeneralEconomyConfig.h"
#include "data/Game.h"
#include "data/assets/GameData.h"
#include "data/records/BoosterEntity.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/draw/View.h"
#include "engine/system/Input.h"
#include "gameplay/rules/BoardLayout.h"
#include "gameplay/scene/GameplayScene.h"
#include "playtest/Player.h"
#include "playtest/Sight.h"
#include "playtest/Solver.h"
#include "support/QuietHome.h"
#include "support/Seeds.h"

namespace quillon {
namespace {

/// Plays with both hands: up to five tiles at once, and boosters while they still fly. Whatever he hits, the board
/// holds together, and once all has landed there is a way on.
class ManyFingers {
 public:
  explicit ManyFingers(int seed) : player_(Start(seed)), dice_(std::uint64_t(seed)) {}

  void PlayLevel() {
    player_.EnterLevel();
    // Counting from 1 puts the first full check after thirty deeds, and the bound of 299 ends a
    // level that is neither won nor lost.
    for (int deeds = 1; player_.Screen() == "level" && deeds < 300; deeds++) {
      Act();
      ExpectNoMoreThanFits();
      if (deeds % 30 == 0) ExpectWayOn();
      if (testing::Test::HasFailure()) return;
    }
    player_.ClosePopups();
  }

 private:
  static PlayerStart Start(int seed) {
    constexpr std::int32_t levels[] = {30, 1300, 60, 1000, 150, 700};
    constexpr int framesASecond[] = {60, 100, 30};
    PlayerStart start = AtQuietHome(levels[seed % 6]);
    start.Seed = std::uint64_t(seed);
    // Halving first gives each rate two of six levels: seeds 0 and 1 play at 60 frames a second, 2
    // and 3 at 100, 4 and 5 at 30. The seed must not be negative, or the index would be too.
    start.FramesASecond = framesASecond[seed / 2 % 3];
    // The old arrangement is copied into the new one and runs first, so this adds to the quiet
    // home and doesn't replace it.
    start.Arrange = [quiet = start.Arrange](Game& game) {
      quiet(game);
      for (auto& booster : game.BoosterEntity->GameplayBoosterEntities) booster.Quantity = 1000;
      for (auto& booster : VeskGeneralEconomyConfig::GetConfig()->BoosterConfig.GameplayBoosterModels)
        booster.UnlockLevel = 1;
    };
    return start;
  }

  void Act() {
    // Int leaves out its upper bound, so an open popup is closed in one deed of eight; otherwise
    // he taps on in spite of it.
    if (!player_.Popups().empty() && dice_.Int(0, 8) == 0) return player_.ClosePopups();
    dice_.Int(0, 4) > 0 ? TapTiles(dice_.Int(1, 6)) : TapBooster();
    // From 0 to 11 frames. With none, the next deed falls into the same frame.
    for (int frames = dice_.Int(0, 12); frames > 0; frames--) player_.Frame();
  }

  /// More often than not a way to win begins with them.
  void TapTiles(int count) {
    const GameplayScene& board = *GameplayScene::Instance();
    if (!*GameplayScene::IsStarted) return;
    TileList tiles = dice_.Int(0, 3) > 0 ? FindWayToWin(board) : TileList();
    // Reached in one case of four, and also when no way to win is found: then any uncovered tiles
    // will do.
    if (tiles.empty()) std::ranges::copy_if(board.TilesInPlay(), std::back_inserter(tiles), std::not_fn(&IsCovered));
    Log::Info("Frame ", Time::Frame(), ": taps ", count, " tiles");
    // No frame passes between these touches, so they arrive together, each tile under a finger
    // number of its own.
    for (int finger = 0; finger < std::min(count, int(tiles.size())); finger++)
      Touch(View::ToScreen(tiles[std::size_t(finger)]->Place().Position().Flat()), finger);
  }

  void TapBooster() {
    constexpr std::string_view names[] = {"Undo/Button", "Revert/Button", "Hint/Button", "Shuffle/Button",
                                          "ExtraSlot/Button"};
    const std::string_view name = names[dice_.Int(0, 5)];
    Log::Info("Frame ", Time::Frame(), ": taps ", name);
    for (const Sight::Target& button : Sight::Named(Sight::Targets(), name)) Touch(button.Point, 0);
  }

  static void Touch(Vec2 at, int finger) {
    Input::Press(at, finger);
    Input::Release(at, finger);
  }

  // What must be true.

  static bool IsCovered(const Ref<TileItem>& tile) { return tile->IsLocked; }
  // Tiles that are about to match take no room. With a capacity of 7, the extra slot, and 6 held
  // tiles of which 3 are matching, 7 + 1 - 3 = 5 places are left.
  int RoomInTray() const {
    const GameplayScene& board = *GameplayScene::Instance();
    const auto held = std::ranges::count_if(
        board.HeldTiles(), [](const Ref<TileItem>& tile) { return !tile->PreMatching && !tile->Matching; });
    return player_.Game().GameData->TileCollectionAreaCapacity + board.IsPlusOneActive() - int(held);
  }
  void ExpectNoMoreThanFits() const {
    // RoomInTray reads the scene, so it is asked only while the level is on the screen.
    if (player_.Screen() == "level") EXPECT_GE(RoomInTray(), 0);
  }

  void ExpectWayOn() {
    player_.Wait(5);
    // The level may have ended during the wait, and then there is no board to judge.
    if (player_.Screen() != "level") return;
    EXPECT_FALSE(player_.IsBlocked());
    if (!player_.Popups().empty()) return;
    const TileList& tiles = GameplayScene::Instance()->TilesInPlay();
    EXPECT_GT(RoomInTray(), 0);
    // all_of is true of an empty list, so this also demands that a tile is still in play.
    EXPECT_FALSE(std::ranges::all_of(tiles, IsCovered));
    for (const Ref<TileItem>& tile : tiles) {
      // The tile itself is among the others, so this relies on Covers being false for a place and
      // itself.
      const bool isUnderAnother = std::ranges::any_of(tiles, [&](const Ref<TileItem>& other) {
        return Covers(PlaceOf(*other->TileItemData), PlaceOf(*tile->TileItemData));
      });
      EXPECT_EQ(IsCovered(tile), isUnderAnother) << tile->Key();
    }
  }

  Player player_;
  Random dice_;
};

class ManyFingersAtOnce : public testing::TestWithParam<int> {};

TEST_P(ManyFingersAtOnce, LeaveAWayOn) {
  // Six seeds in a row start once at each of the six levels, whichever seed comes first.
  ManyFingers player(FirstSeed() + GetParam());
  for (int levels = IsLongCheck() ? 200 : 10; levels > 0 && !HasFailure(); levels--) player.PlayLevel();
}

INSTANTIATE_TEST_SUITE_P(Seeds, ManyFingersAtOnce, testing::Range(0, 6));

}  // namespace
}  // namespace quillon
