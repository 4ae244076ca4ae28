// Tiles under the finger, in the air, and back in their pool.
#include "engine/core/Random.h"
#include "engine/tween/Tweens.h"
#include "events/SceneLevelCreatorEvents.h"
#include "gameplay/board/BoardTest.h"
#include "gameplay/rules/BoardLayout.h"
#include "support/Heard.h"

namespace quillon {
namespace {

// Tiles are pressed here by calling OnClick and OnClickRelease directly; a press counts as a tap
// only once ClickActionTileItem is raised, which Taps hears.
class TileTest : public BoardTest {
 protected:
  using Taps = Heard<SceneLevelCreatorEvents::ClickActionTileItem>;

  /// Whether every tile is locked just when the rules say so.
  void ExpectLocksOfRules() {
    TileList tiles = Tiles->GetTileItemsOfCurrentPhase();
    for (const Ref<TileItem>& tile : tiles) {
      // The tile itself is among the others, so this counts on Covers being false for a place and
      // itself.
      bool isCovered = std::ranges::any_of(tiles, [&](const Ref<TileItem>& other) {
        return Covers(PlaceOf(*other->TileItemData), PlaceOf(*tile->TileItemData));
      });
      // A failed ASSERT ends this helper only; the test that called it goes on.
      ASSERT_EQ(tile->IsLocked, isCovered) << tile->Key();
    }
  }
  // The tile leaves the board but stays usable, so a test can still animate it. RemoveTileObject
  // without the second argument gives it up, and the next layout may get the same object again.
  void Take(TileItem& tile) {
    tile.CollectItem({});
    Tiles->RemoveTileObject(tile, TileGenerator::Leave::Board);
  }
  static void ExpectAt(const TileItem& tile, Vec3 place) {
    EXPECT_NEAR(tile.Place().Position().x, place.x, 1e-4);
    EXPECT_NEAR(tile.Place().Position().y, place.y, 1e-4);
  }
};

TEST_F(TileTest, ABoardIsClearedByPressesThatHitWhatIsSeen) {
  std::vector<Cell> cells;
  // Each layer starts one column further in than the one below, so its tiles lie across the seams
  // between those columns. Layer 1 has x from 1 to 17 and y from 2 to 22, layer 4 has x from 4 to
  // 14 and y from 8 to 18.
  for (int layer = 1; layer <= 4; ++layer) {
    for (int x = layer; x + layer < 20; x += 2) {
      for (int y = 2 * layer; y < 24 - layer; y += 2) cells.push_back({x, y, layer});
    }
  }
  LayOut(cells);
  Random random(7);
  std::size_t left = cells.size();
  while (left > 0) {
    ExpectLocksOfRules();
    TileList free = Tiles->GetSortedTilesOfPhase(0);
    std::erase_if(free, [](const Ref<TileItem>& tile) { return tile->IsLocked; });
    TileItem& wanted = *free[std::size_t(random.Int(0, std::int32_t(free.size())))];

    // Near its edge, and lifted while the tile sways.
    Vec2 finger = wanted.TileInitialPosition.Flat() + Vec2{random.Float(-0.32f, 0.32f), random.Float(-0.32f, 0.32f)};
    ASSERT_EQ(QuadTreeManager::FindTile(finger), &wanted);
    wanted.OnClick(ClickType::LEFT);
    Play(random.Float(0, 0.2f));
    Taps taps;
    // The finger stays where it was while the tile has moved, and the lookup must still give the
    // same tile.
    QuadTreeManager::FindTile(finger)->OnClickRelease(ClickType::LEFT);
    ASSERT_EQ(taps.Events.size(), 1u);
    ASSERT_EQ(taps.Events[0].TileItem.Get(), &wanted);
    Take(wanted);
    --left;
  }
  EXPECT_EQ(QuadTreeManager::FindTile({0, 0}), nullptr);
}

TEST_F(TileTest, ATileIsFreeOnceAllThatCoveredItAreGone) {
  LayOut({{10, 10}, {9, 9, 2}, {11, 11, 2}});
  TileItem& lower = At(10, 10);
  EXPECT_TRUE(lower.IsLocked);
  Take(At(9, 9, 2));
  EXPECT_TRUE(lower.IsLocked);
  Take(At(11, 11, 2));
  EXPECT_FALSE(lower.IsLocked);
  EXPECT_EQ(lower.PickPriority, 0);
}

TEST_F(TileTest, ACoveredTileShakesAndStays) {
  LayOut({{10, 10}, {11, 11, 2}});
  TileItem& tile = At(10, 10);
  Taps taps;
  tile.OnClick(ClickType::LEFT);
  float farthest = 0;
  // Fifteen steps of 0.02 make 0.3 seconds. The widest point is noted on the way, as the tile is
  // back in its place at the end.
  for (int i = 0; i < 15; ++i) {
    Game.Step(0.02);
    farthest = std::max(farthest, std::abs(tile.Place().Position().x - tile.TileInitialPosition.x));
  }
  EXPECT_GT(farthest, 0.03f);
  ExpectAt(tile, tile.TileInitialPosition);
  tile.OnClickRelease(ClickType::LEFT);
  EXPECT_TRUE(taps.Events.empty());
}

TEST_F(TileTest, ATileThatStillShakesCanBeTaken) {
  LayOut({{10, 10}, {11, 11, 2}});
  TileItem& tile = At(10, 10);
  tile.OnClick(ClickType::LEFT);
  Take(At(11, 11, 2));
  Take(tile);
  const Vec3 near = tile.TileInitialPosition - Vec3{0, 2, 0};
  tile.AnimationHolder->CollectAnimation(near, {.Jump = true});
  // A shake that went on after the tile was taken could draw it back to its place on the board.
  Play(1);
  ExpectAt(tile, near);
}

TEST_F(TileTest, APressThatEndsElsewhereLeavesNoTrace) {
  LayOut({{10, 10}});
  TileItem& tile = At(10, 10);
  tile.OnClick(ClickType::LEFT);
  Play(0.3);
  EXPECT_NE(tile.Place().Position(), tile.TileInitialPosition);
  tile.ClickReleasedOutside();
  Play(0.3);
  ExpectAt(tile, tile.TileInitialPosition);
  EXPECT_NEAR(tile.Place().LocalScale().x, tile.DefaultScale, 1e-4);
  EXPECT_NEAR(tile.Place().LocalRotation().z, 0, 1e-3);
}

TEST_F(TileTest, ATileInTheAirFollowsItsSlot) {
  LayOut({{10, 10}});
  TileItem& tile = At(10, 10);
  tile.Collecting = true;
  Take(tile);
  tile.AnimationHolder->CollectAnimation({-2, -5, 0}, {.Jump = true});
  int landings = 0;
  // Both callbacks are set before the flight gets its new target, so they show that the change
  // neither drops them nor makes them fire twice.
  tile.SetWaitingMoveCallback([&] { ++landings; });
  int verdicts = 0;
  tile.AnimationHolder->GetMoveTween().OnCompleted([&] { ++verdicts; });
  Play(0.1);
  Vec3 before = tile.Place().Position();
  tile.AnimationHolder->CollectAnimation({1, -5, 0}, {});
  // A step of a millisecond: the tile must go on from where it is, though its target has moved
  // three units to the right.
  Game.Step(0.001);
  EXPECT_LT((tile.Place().Position() - before).Length(), 0.2f) << "it doesn't jump";
  Play(0.6);
  ExpectAt(tile, {1, -5, 0});
  EXPECT_EQ(landings, 1);
  EXPECT_EQ(verdicts, 1);
  EXPECT_FALSE(tile.Collecting);
  EXPECT_NEAR(tile.Place().LocalScale().x, TileItem::CollectedScale(), 1e-3);
}

TEST_F(TileTest, NothingOfItsLastLifeMovesATileFromThePool) {
  LayOut({{10, 10}});
  TileItem& tile = At(10, 10);
  tile.SetWaitingMoveCallback([] { FAIL() << "nobody waits for it any more"; });
  // Leaves much undone: a press without a release, a waiting move and a flight.
  tile.OnClick(ClickType::LEFT);
  tile.Collecting = true;
  tile.AnimationHolder->CollectAnimation({3, -5, 0}, {});  // waits for its landing
  tile.AnimationHolder->CollectAnimation({0, -5, 0}, {.Jump = true});
  Tiles->RemoveTileObject(tile);

  LayOut({{4, 4}});
  ASSERT_EQ(&At(4, 4), &tile) << "there is only one";
  Play(1);
  ExpectAt(tile, tile.BoardPosition());
  EXPECT_NEAR(tile.Place().LocalScale().x, tile.DefaultScale, 1e-4);
}

TEST_F(TileTest, TheEndOfATripleIsToldOnce) {
  for (bool isLast : {false, true}) {
    SCOPED_TRACE(isLast);
    Tiles->ResetTiles(false);
    LayOut({{2, 2}, {4, 2}, {6, 2}});
    Heard<GameplayEvents::PlayMatchParticleNew> bursts;
    int told = 0;
    // All three tiles get the same callback, but it may run once only. For the last triple one
    // burst stands for the three.
    for (int i = 0; i < 3; ++i) At(2 + 2 * i, 2).Match3Animation(i, [&] { ++told; }, isLast);
    EXPECT_EQ(told, 0);
    Play(1.5);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(bursts.Events.size(), isLast ? 1u : 3u);
  }
}

}  // namespace
}  // namespace quillon
