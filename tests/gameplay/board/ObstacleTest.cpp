// Obstacles on tiles: what has to happen until they can be taken.
#include "engine/draw/ScaledPictures.h"
#include "events/SoundEvents.h"
#include "gameplay/board/BoardTest.h"
#include "gameplay/board/TilePicture.h"
#include "gameplay/board/obstacles/ObstacleTiles.h"
#include "gameplay/fever/FeverTile.h"
#include "gameplay/fever/TileBalloon.h"
#include "support/FindRoot.h"
#include "support/Heard.h"

namespace quillon {
namespace {

// Puts a single obstacle on a single tile and tells it directly, or by events, what happened
// around it. What a test sees of it is mostly the tile's own state: whether it is collectable and
// its pick priority.
class ObstacleTest : public BoardTest {
 protected:
  template <class T>
  T& Put(ObstacleData data = {}) {
    LayOut({{10, 10}});
    Tile = &At(10, 10);
    // Has to be set before the obstacle is built and initialized, as a frame takes its sides from
    // it.
    Tile->TileItemData->FrameInt = 12;  // left and right
    auto obstacle = std::make_unique<T>(std::make_shared<ObstacleData>(std::move(data)), *Tile);
    // The reference stays good when the pointer moves, since the obstacle itself stays where it
    // is.
    T& made = *obstacle;
    obstacle_ = std::move(obstacle);
    made.Init();
    made.SetPickPriority(true);
    return made;
  }

  // Returns a copy, so a test can change the data without touching the shared asset.
  static ObstacleData Designed(std::string_view kind) { return *Assets::Find<ObstacleData>(kind); }

  TileItem* Tile = nullptr;

 private:
  // Goes before the members of BoardTest, so the obstacle is gone while the run and its tile still
  // exist.
  std::unique_ptr<ObstacleBehaviour> obstacle_;
};

TEST_F(ObstacleTest, LayersBreakWithTheTilesBesideThem) {
  auto& layers = Put<SeeThroughObstacleTileX2>();
  EXPECT_EQ(Tile->PickPriority, 6);
  // The same side may count twice here, as two tiles can be taken there one after the other; a
  // frame is stricter.
  layers.NeighbourCollected(Direction::Left);
  EXPECT_FALSE(Tile->Collectable);
  layers.NeighbourCollected(Direction::Left);
  EXPECT_TRUE(Tile->Collectable);
  EXPECT_EQ(Tile->PickPriority, 0);
}

TEST_F(ObstacleTest, AMaskCutsTheFaceToItsShapeUntilItBreaks) {
  // The face is white all over. Of the mask only the upper left quarter is there, and that like glass.
  const std::vector<std::uint32_t> white(16 * 16, 0xFFFFFFFF), corner = {0x60606060, 0, 0, 0};
  // Both sprites measure 100 by 100, and the last number is the share of that which is stored: 16
  // pixels are 0.16 and 2 are 0.02. The pixels are only pointed to, so the vectors have to live as
  // long as the sprites are drawn.
  const Sprite face{"face", {100, 100}, {0, 0, 100, 100}, {}, {white.data(), 16, 16, 16, NextPictureId()}, 0.16f};
  const Sprite mask{"mask", {100, 100}, {0, 0, 100, 100}, {}, {corner.data(), 2, 2, 2, NextPictureId()}, 0.02f};
  ObstacleData data;
  data.ObstacleSprites = {&mask};
  data.UseObstacleMask = true;
  auto& jelly = Put<SeeThroughObstacleTileX1>(data);
  Tile->SetSingleSprite(&face);

  ScaledPictures pictures;
  auto quarters = [&] {
    std::vector<DrawItem> items;
    Brush brush{Affine::Stretch({100, -100}), 1, Everywhere, pictures, items};
    pictures.BeginFrame();
    Tile->TileImageNew->Draw(brush);
    const PixelView drawn = items.back().Picture;
    std::vector<bool> seen;
    for (int y : {1, 3}) {
      // Looks at the middle of each quarter, at 1/4 and 3/4 of both sides. The top byte is the
      // opacity, and above 250 counts as solid.
      for (int x : {1, 3}) seen.push_back(drawn.Row(drawn.Height * y / 4)[drawn.Width * x / 4] >> 24 > 250);
    }
    return seen;
  };
  // The mask's own opacity is only 0x60, or 96 of 255, yet the face has to be solid there: the
  // mask gives the shape, not the strength.
  EXPECT_EQ(quarters(), (std::vector{true, false, false, false}));
  jelly.NeighbourCollected(Direction::Left);
  EXPECT_EQ(quarters(), std::vector(4, true));
}

TEST_F(ObstacleTest, ACrateIsHeardAndSeenToBreak) {
  auto& crate = Put<MatteObstacleTileX2>(Designed("MatteObstacleX2"));
  const SpriteRenderer& picture = *Tile->Owner().GetInChildren<SpriteRenderer>();
  Heard<SoundEvents::PlayOneShot> sounds;
  crate.NeighbourCollected(Direction::Up);
  EXPECT_EQ(picture.Sprite, SpriteRef("obstacle/crate-broken"));
  EXPECT_TRUE(FindRoot("ObstacleShards"));
  crate.NeighbourCollected(Direction::Up);
  // The crate has only two layers, so a third tile beside it must change nothing and make no third
  // sound.
  crate.NeighbourCollected(Direction::Up);
  EXPECT_FALSE(picture.IsEnabled());
  ASSERT_EQ(sounds.Events.size(), 2u);
  EXPECT_EQ(sounds.Events[1].Sound, Sounds::Crate2);
  // The shards clear themselves away within a second.
  Play(1);
  EXPECT_FALSE(FindRoot("ObstacleShards"));
}

TEST_F(ObstacleTest, AFlippedTileTurnsOverWithTheLayerAboveIt) {
  auto& flipped = Put<FlippedObstacleTile>(Designed("FlippedObstacle"));
  EXPECT_FALSE(Tile->Collectable);
  // The tile can be taken at once, while its cover is only gone when the turn has been played.
  flipped.HigherLayerCleared();
  EXPECT_TRUE(Tile->Collectable);
  Play(1);
  EXPECT_FALSE(Tile->Owner().GetInChildren<SpriteRenderer>()->IsEnabled());
}

TEST_F(ObstacleTest, AMysteryShowsItsFaceWhenItIsTaken) {
  auto& mystery = Put<MysteryTile>(Designed("MysteryTile"));
  const SpriteRenderer& cover = *Tile->Owner().GetInChildren<SpriteRenderer>();
  EXPECT_TRUE(Tile->Collectable);
  EXPECT_TRUE(cover.IsEnabled());
  mystery.Collect();
  EXPECT_FALSE(cover.IsEnabled());
}

TEST_F(ObstacleTest, ZippersClocksAndBalloonsOnlyChangeWhatIsPickedFirst) {
  Put<TetheredObstacleTile>(Designed("TetheredTile"));
  EXPECT_TRUE(Tile->Collectable);
  EXPECT_EQ(Tile->PickPriority, 12);
  // The priority is replaced, not added to: 2, not 12 + 2. It is kept by the tile, so it outlasts
  // this temporary.
  ChronoTile(*Tile).SetPickPriority(true);
  EXPECT_EQ(Tile->PickPriority, 2);

  const Ref<TileBalloon> balloon = Instantiate(*Layouts::Find("TileBalloon")).Get<TileBalloon>();
  FeverTile carrier(*Tile, *balloon);
  carrier.SetPickPriority(true);
  EXPECT_EQ(Tile->PickPriority, 14);
  EXPECT_EQ(balloon->Owner().Parent(), &Tile->Owner());
  // Letting go of the balloon does not remove it at once. It needs a moment of play, after which
  // the reference turns false.
  carrier.Dispose();
  Play(0.1);
  EXPECT_FALSE(balloon);
}

TEST_F(ObstacleTest, GlassCountsEveryTileTakenWhileItIsUncovered) {
  // Three tiles have to count. The undone one, the second of a zipper and the one taken while the
  // glass is locked do not; the hint and the two plain ones do.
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
  auto& frame = Put<FrameObstacleTile>(Designed("FrameObstacle"));
  // Names the sides that still show something, in a fixed order, so the result can be compared as
  // one word.
  auto shown = [&sides = *Tile->Owner().GetInChildren<SkeletonView>()] {
    std::string names;
    for (const char* side : {"left", "up", "right", "down"}) names += sides.ShownIn(side).empty() ? "" : side;
    return names;
  };
  EXPECT_EQ(shown(), "leftright");
  frame.NeighbourCollected(Direction::Left);
  EXPECT_EQ(shown(), "right");
  // Left is already broken and there was never a side above, so neither of these brings the tile
  // closer to being free.
  frame.NeighbourCollected(Direction::Left);
  frame.NeighbourCollected(Direction::Up);
  EXPECT_FALSE(Tile->Collectable);
  frame.NeighbourCollected(Direction::Right);
  EXPECT_TRUE(Tile->Collectable);
}

TEST_F(ObstacleTest, CagesOpenAndCloseWithEveryTile) {
  auto& cage = Put<CageTile>(Designed("CageSeeThroughTile"));
  SkeletonView& skeleton = *Tile->Owner().GetInChildren<SkeletonView>();
  // The height of the foot when closed is the measure for the rest: higher means open.
  const float closed = skeleton.PlaceOf("foot").y;
  EXPECT_FALSE(Tile->Collectable);
  auto take = [](GameplayEvents::TileCollected e) { EventBus<GameplayEvents::TileCollected>::Raise(e); };
  // The rule changes at once and the picture follows, so the foot is still down until time is
  // played.
  take({});
  EXPECT_TRUE(Tile->Collectable);
  EXPECT_EQ(skeleton.PlaceOf("foot").y, closed) << "it is seen to move";
  Play(1);
  EXPECT_GT(skeleton.PlaceOf("foot").y, closed);
  take({.Undo = true});
  take({.Hint = true});
  EXPECT_TRUE(Tile->Collectable);
  take({});
  EXPECT_FALSE(Tile->Collectable);
  Play(1);
  EXPECT_EQ(skeleton.PlaceOf("foot").y, closed);
  // A disposed cage no longer listens. Otherwise the next tile would open it again.
  cage.Dispose();
  take({});
  EXPECT_FALSE(Tile->Collectable);
}

}  // namespace
}  // namespace quillon
