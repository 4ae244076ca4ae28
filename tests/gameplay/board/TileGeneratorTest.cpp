// Where a level's tiles lie, and who gets them.
#include "gameplay/board/BoardTest.h"
#include "gameplay/board/GridGenerator.h"
#include "gameplay/board/TilePicture.h"

namespace quillon {
namespace {

using TileGeneratorTest = BoardTest;

// A key is made of phase, layer and a number that runs on through the layers of a phase, so the
// only tile of layer 2 is number 3. The cells are given out of order to show that their position
// decides, and only the last tile of the phase is marked as such.
TEST_F(TileGeneratorTest, LaysOutEveryPhaseFromTheLowestLayerUp) {
  LayOut({{4, 2, 1}, {2, 2, 1}, {3, 3, 2}, {0, 0, 1, 1, 2}});
  std::vector<std::string> keys;
  for (const Ref<TileItem>& tile : Tiles->GetTileItemsOfCurrentPhase()) {
    keys.push_back(tile->Key());
    EXPECT_EQ(tile->Last, tile->Key() == "1_2_3");
  }
  EXPECT_EQ(keys, (std::vector<std::string>{"1_1_1", "1_1_2", "1_2_3"}));
  EXPECT_EQ(At(2, 2).Key(), "1_1_1") << "the lower left comes first";
  EXPECT_EQ(Tiles->GetTileItemsOfPhase(2).size(), 1u);
  EXPECT_GT(At(3, 3, 2).TileImageNew->Order, At(4, 2).TileImageNew->Order);
  EXPECT_GT(At(3, 3, 2).Shadow->Order, At(4, 2).TileImageNew->Order) << "it falls on the layer below";
  EXPECT_LT(At(4, 2).Shadow->Order, At(2, 2).TileImageNew->Order) << "but not on its neighbours";

  // Half a tile to a cell, whatever the board is moved by.
  Tiles->TileHolder().Place().SetPosition({1, 2, 0});
  // The tiles are one column and one row apart, and a cell is half of the 0.65 that LayOut sets as
  // tile size: 0.325 each way.
  Vec3 apart = At(4, 2).BoardPosition() - At(3, 3, 2).BoardPosition();
  EXPECT_NEAR(apart.x, 0.325f, 1e-4);
  EXPECT_NEAR(apart.y, 0.325f, 1e-4);
  EXPECT_NEAR(At(4, 2).BoardPosition().x, At(4, 2).Place().Position().x, 1e-4);
}

TEST_F(TileGeneratorTest, PicksFreeTilesFirst) {
  // The tile on layer 2 lies over the one at 10, 10, which therefore comes last of its face
  // although it was laid out earlier.
  LayOut({{2, 2, 1, 5}, {10, 10, 1, 5}, {11, 11, 2, 5}, {16, 2, 1, 7}});
  std::vector<std::string> keys;
  for (const Ref<TileItem>& tile : Tiles->GetSortedTilesOfPhase(5)) keys.push_back(tile->Key());
  EXPECT_EQ(keys, (std::vector<std::string>{At(2, 2).Key(), At(11, 11, 2).Key(), At(10, 10).Key()}));
  // Face 0 asks for all of them.
  EXPECT_EQ(Tiles->GetSortedTilesOfPhase(0).size(), 4u);
}

TEST_F(TileGeneratorTest, TakesBackWhateverIsOutOfThePool) {
  LayOut({{2, 2}, {6, 2}, {10, 2}, {4, 4, 1, 1, 2}});
  Tiles->RemoveTileObject(At(2, 2), TileGenerator::Leave::Board);  // in the tray, say
  auto countActive = [&] {
    return std::ranges::count_if(Tiles->TileHolder().Children(), [](Object* tile) { return tile->IsActive(); });
  };
  // The tile that left the board is still active in the holder, so it counts with the two others
  // and the one of phase 2.
  EXPECT_EQ(countActive(), 4);
  Level->CurrentPhase = 2;
  // With true the tiles of the current phase stay, with false none do.
  Tiles->ResetTiles(true);
  EXPECT_EQ(countActive(), 1);
  EXPECT_EQ(Tiles->GetTileItemsOfCurrentPhase().size(), 1u);
  Tiles->ResetTiles(false);
  EXPECT_EQ(countActive(), 0);
}

TEST_F(TileGeneratorTest, SmallBoardsAreShownLargerButNotTooLarge) {
  auto ratio = [](std::vector<GridData> cells) {
    std::vector<std::shared_ptr<TileItemData>> tiles;
    for (const GridData& cell : cells) tiles.push_back(std::make_shared<TileItemData>(TileItemData{.GridData = cell}));
    return TileGenerator::CalculateTileAreaRatio(tiles);
  };
  EXPECT_NEAR(ratio({{0, 0, {}}, {12, 17, {}}}), 18 / 29.f, 1e-5);
  // A single tile gets the same ratio as the larger board above, so 18 / 29 is the lower limit.
  EXPECT_NEAR(ratio({{8, 8, {}}}), 18 / 29.f, 1e-5);
  EXPECT_NEAR(ratio({{0, 5, {}}, {22, 5, {}}}), 1, 1e-5);
}

TEST_F(TileGeneratorTest, TheGridCountsFromTheTopLeft) {
  GridGenerator& grid = Object::Make("grid").Add<GridGenerator>();
  // Before a grid is made, the bounds hold the starting values of a search for the least and the
  // greatest.
  EXPECT_EQ(grid.GetGridBoundaries(), (GridGenerator::Boundaries{0, 999, 0, 999}));
  const std::vector<GridData>& cells = grid.GenerateGrids(8, 10, {8, 9}, GridGenerator::Points::None);
  // Cells lie half a step apart, so 8 columns give 2 * 8 - 1 = 15 and 10 rows give 19.
  ASSERT_EQ(cells.size(), 15u * 19u);
  EXPECT_EQ(grid.GetGridBoundaries(), (GridGenerator::Boundaries{18, 0, 14, 0}));
  EXPECT_EQ(grid.GetFirstGridPosition(), (Vec2{-3.5f, 4.5f}));
  // Cell 16 is 15 + 1, the second of the second row: half a step right of and below the first,
  // from -3.5, 4.5 to -3, 4.
  EXPECT_EQ(cells[16].TransformPosition, (Vec2{-3, 4}));
}

}  // namespace
}  // namespace quillon
