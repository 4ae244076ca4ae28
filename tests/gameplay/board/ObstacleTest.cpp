// Obstacles on tiles: what has to happen until they can be taken.
#include "gameplay/board/BoardTest.h"
#include "gameplay/board/obstacles/ObstacleTiles.h"

namespace quillon {
namespace {

class ObstacleTest : public BoardTest {
 protected:
  template <class T>
  T& Put(ObstacleData data = {}) {
    LayOut({{10, 10}});
    Tile = &At(10, 10);
    Tile->TileItemData->FrameInt = 12;  // left and right
    auto obstacle = std::make_unique<T>(std::make_shared<ObstacleData>(std::move(data)), *Tile);
    T& made = *obstacle;
    obstacle_ = std::move(obstacle);
    made.Init();
    made.SetPickPriority(true);
    return made;
  }

  TileItem* Tile = nullptr;

 private:
  std::unique_ptr<ObstacleBehaviour> obstacle_;
};

TEST_F(ObstacleTest, LayersBreakWithTheTilesBesideThem) {
  auto& layers = Put<SeeThroughObstacleTileX2>();
  EXPECT_EQ(Tile->PickPriority, 6);
  layers.NeighbourCollected(Direction::Left);
  EXPECT_FALSE(Tile->Collectable);
  layers.NeighbourCollected(Direction::Left);
  EXPECT_TRUE(Tile->Collectable);
  EXPECT_EQ(Tile->PickPriority, 0);
}

TEST_F(ObstacleTest, GlassCountsEveryTileTakenWhileItIsUncovered) {
  Put<SeeThroughObstacleTileX3>();
  auto take = [](GameplayEvents::TileCollected e = {}) { EventBus<GameplayEvents::TileCollected>::Raise(e); };
  take({.Undo = true});
  take({.ZipperSecond = true});
  Tile->IsLocked = true;
  take();
  Tile->IsLocked = false;
  take({.Hint = true});
  take();
  EXPECT_FALSE(Tile->Collectable);
  take();
  EXPECT_TRUE(Tile->Collectable);
}

TEST_F(ObstacleTest, EachSideOfAFrameCountsOnce) {
  EXPECT_TRUE(FrameObstacleTile::CheckFrameDirection(Direction::Down, 17));
  EXPECT_FALSE(FrameObstacleTile::CheckFrameDirection(Direction::Down, 12));
  auto& frame = Put<FrameObstacleTile>();
  frame.NeighbourCollected(Direction::Left);
  frame.NeighbourCollected(Direction::Left);
  frame.NeighbourCollected(Direction::Up);
  EXPECT_FALSE(Tile->Collectable);
  frame.NeighbourCollected(Direction::Right);
  EXPECT_TRUE(Tile->Collectable);
}

TEST_F(ObstacleTest, CagesOpenAndCloseWithEveryTile) {
  const Sprite closed, open;
  ObstacleData data;
  data.ObstacleSprites = {&closed, &open};
  auto& cage = Put<CageTile>(data);
  const SpriteRef& picture = Tile->Owner().GetInChildren<SpriteRenderer>()->Sprite;
  EXPECT_FALSE(Tile->Collectable);
  EXPECT_EQ(picture, SpriteRef(&closed));
  auto take = [](GameplayEvents::TileCollected e) { EventBus<GameplayEvents::TileCollected>::Raise(e); };
  take({});
  EXPECT_TRUE(Tile->Collectable);
  EXPECT_EQ(picture, SpriteRef(&open));
  take({.Undo = true});
  take({.Hint = true});
  EXPECT_TRUE(Tile->Collectable);
  take({});
  EXPECT_FALSE(Tile->Collectable);
  EXPECT_EQ(picture, SpriteRef(&closed));
  cage.Dispose();
  take({});
  EXPECT_FALSE(Tile->Collectable);
}

}  // namespace
}  // namespace quillon
