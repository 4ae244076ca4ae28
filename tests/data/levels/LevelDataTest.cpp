/*
 * Checks level data in memory, with no game running: its JSON form, copying and resizing, the
 * geometry of cells, the way from a level number to a bundle, and the search for faults that
 * decides whether a level is playable. Tile and Level build small sound levels, which the tests
 * then change in one respect at a time. Phases and layers are numbered from 1 in methods and
 * messages, but the lists that hold them are indexed from 0.
 */
#include <gtest/gtest.h>

#include "data/levels/LevelCreateBundleData.h"
#include "data/levels/LevelProblems.h"
#include "engine/core/json/Json.h"

namespace quillon {
namespace {

using enum Direction;

// Layer and phase are stored in the tile itself and have to match the place where it is put, or
// FindLevelProblems reports it.
std::shared_ptr<TileItemData> Tile(std::int32_t x, std::int32_t y, std::int32_t layer = 1, std::int32_t phase = 1) {
  TileItemData tile;
  tile.GridData = {x, y, {}};
  tile.Layer = layer;
  tile.Phase = phase;
  return std::make_shared<TileItemData>(tile);
}

/// Phases with this many layers each, and one tile in each layer.
LevelCreateData Level(const std::vector<std::int32_t>& layerCounts) {
  auto level = LevelCreateData::Instantiate(7, std::int32_t(layerCounts.size()), layerCounts);
  for (PhaseData& phase : level.LevelData->PhaseList) {
    // The tiles share one cell, which is no overlap because each lies in a different layer.
    for (const LayerData& layer : phase.Layers) level.AddTileItem(Tile(4, 4, layer.Id, phase.Index));
  }
  return level;
}

std::vector<std::int32_t> LayerCounts(const LevelCreateData& level) {
  std::vector<std::int32_t> counts;
  for (std::int32_t phase = 1; phase <= level.GetTotalPhaseCount(); phase++) {
    counts.push_back(level.GetTotalLayerCount(phase));
  }
  return counts;
}

using Counts = std::vector<std::int32_t>;

TEST(LevelData, ComesBackByteForByte) {
  const std::string text =
      R"({"bl":[null,{"led":null,"cul":0,"cup":0,"tic":[],"gis":[],"uci":false,"scr":false,"rcr":0,"uvs":"","lct":0},)"
      R"({"led":{"le":3,"phl":[{"in":1,"la":[{"id":1,"tii":[null,{"grd":{"x":4,"y":6},"la":1,"ph":1,"id":17,)"
      R"("std":{"stc":1,"std":2,"sti":3},"tt":10,"ti":[{"tix":5,"tiy":6,"til":2}],"fi":16,"ic":true},)"
      R"({"grd":{"x":22,"y":28},"la":1,"ph":1,"id":0,"std":null,"tt":99,"ti":[],"fi":0,"ic":false}]}]}],)"
      R"("lt":2,"let":1,"lco":20,"ls":[60,90000000000],"ci":4},"cul":1,"cup":1,"tic":[8],"gis":[1,2],"uci":true,)"
      R"("scr":true,"rcr":5,"uvs":"LDS001_001","lct":1735689600}]})";
  // Comparing the text and not the objects also fixes the order of fields, the null entries and
  // the defaults that are written out.
  const auto bundle = FromJson<LevelCreateBundleData>(text);
  ASSERT_TRUE(bundle);
  EXPECT_EQ(ToJson(*bundle), text);
  // The list holds a null, an empty level and then the full one, hence index 2.
  EXPECT_EQ(bundle->LevelCreateDataList[2]->GetStarCount(), 3);
}

TEST(LevelData, PlaysTheLastPhaseAloneOnACopyOfItsOwn) {
  LevelCreateData level = Level({2, 1, 3});
  level.TotalItemCounts = {4, 5, 9};
  level.LevelData->LevelSeconds = {{60, 70, 80}};

  const LevelCreateData played(level, Stages::LastOnly, "2,5");
  // Of the phases with 2, 1 and 3 layers only the third is left. It is renumbered to 1 and keeps
  // its own time, 80.
  EXPECT_EQ(LayerCounts(played), Counts{3});
  EXPECT_EQ(played.TotalItemCounts, (Counts{11, 11, 11}));
  EXPECT_EQ(played.LevelData->LevelSeconds, std::vector<std::int64_t>{80});
  EXPECT_EQ(played.GetPhaseData(1)->Index, 1);
  // Tiles are held by shared pointers, so a shallow copy would pass this change on to the
  // original. The checks below show that the original keeps its ItemId and its phase number.
  for (const auto& tile : played.GetAllTileDataList()) {
    EXPECT_EQ(tile->Phase, 1);
    tile->ItemId = 12;
  }
  for (const auto& tile : level.GetAllTileDataList()) EXPECT_EQ(tile->ItemId, 0);
  EXPECT_EQ(level.GetPhaseData(3)->Layers[0].TileItems[0]->Phase, 3);

  const LevelCreateData whole(level, Stages::All);
  EXPECT_TRUE(AreEqual(whole, level));
}

TEST(LevelData, ChangesTheNumberOfPhasesAndLayers) {
  // Each row gives the layers before, the new phase count, the layers wanted and the result. In
  // the first row the phase count stays at 2, and the second phase keeps its 3 layers though 1 is
  // wanted. In the others the phase count changes and the wanted numbers hold exactly, fewer
  // layers included.
  for (const auto& [layers, phaseCount, wanted, result] : std::vector<std::tuple<Counts, int, Counts, Counts>>{
           {{2, 3}, 2, {3, 1}, {3, 3}},
           {{2, 3, 1}, 2, {3, 1}, {3, 1}},
           {{2, 3}, 3, {1, 3, 2}, {1, 3, 2}},
       }) {
    LevelCreateData level = Level(layers);
    level.ReadjustPhaseAndLayer(phaseCount, wanted);
    EXPECT_EQ(LayerCounts(level), result);
  }
  LevelCreateData level = Level({2, 3});
  EXPECT_FALSE(level.SetCurrentPhase(0));
  EXPECT_FALSE(level.SetCurrentPhase(3));
  EXPECT_FALSE(level.IsLastLayerAndPhase());
  // The phase has to be set first: phase 1 has just two layers, so layer 3 exists only in phase 2.
  EXPECT_TRUE(level.SetCurrentPhase(2) && level.SetCurrentLayer(3));
  EXPECT_TRUE(level.IsLastLayerAndPhase());
  EXPECT_THROW(LevelCreateData::Instantiate(0, 1, {}), std::invalid_argument);
  EXPECT_THROW(LevelCreateData::Instantiate(1, 0, {}), std::invalid_argument);
}

TEST(LevelData, TellsNeighboursFramesAndFreeCells) {
  const GridData cell{4, 4, {}};
  // A tile is two units wide and high. At a distance of 2 on one axis and less on the other the
  // cells touch along a side, as with (5, 2); below 2 on both they overlap, and (6, 6) meets only
  // the corner. Note the horizontal sense: the smaller x gives Right.
  EXPECT_EQ(cell.IsNeighbour(4, 6), Up);
  EXPECT_EQ(cell.IsNeighbour(5, 2), Down);
  EXPECT_EQ(cell.IsNeighbour(2, 5), Right);
  EXPECT_EQ(cell.IsNeighbour(6, 3), Left);
  EXPECT_EQ(cell.IsNeighbour(5, 5), Over);
  EXPECT_EQ(cell.IsNeighbour(6, 6), std::nullopt);

  TileItemData tile;
  // This one value stands for three framed sides, so it cannot be read as one bit per side.
  tile.FrameInt = 16;
  EXPECT_TRUE(tile.IsFramed(Left) && tile.IsFramed(Down) && tile.IsFramed(Right));
  EXPECT_FALSE(tile.IsFramed(Up));

  LayerData layer(1);
  layer.AddTileItem(Tile(4, 4));
  EXPECT_FALSE(layer.IsValidPositionForSpawn(5, 5));
  EXPECT_TRUE(layer.IsValidPositionForSpawn(6, 4));
}

TEST(LevelData, FindsTheBundleAndTheLevelBehindTheLast) {
  // Bundles count from 1 and places from 0: level 51 gives 50 / 50 + 1 = 2 and place 0. Level 0
  // lands at the end of bundle 0 instead of at a negative place, and a size of 0 is treated like
  // 50.
  for (auto [level, size, place] : {std::tuple(1, 50, LevelPlace{1, 0}),
                                    {50, 50, {1, 49}},
                                    {51, 50, {2, 0}},
                                    {100, 50, {2, 49}},
                                    {101, 50, {3, 0}},
                                    {0, 50, {0, 49}},
                                    {51, 0, {2, 0}}}) {
    EXPECT_EQ(GetLevelBundleIndexes(level, size), place) << level;
  }
  // Behind level 1600 the 1000 levels from 601 to 1600 repeat, so 2600 is the end of the first
  // round and 2601 begins the next.
  for (auto [level, played] : {std::pair(1600, 1600), {1601, 601}, {2600, 1600}, {2601, 601}}) {
    EXPECT_EQ(CalculateLoopLevel(level, 1600, 600), played);
  }
  const Counts excluded{700, 800};
  // Excluded levels are left out of the count. Level 1799 is the 199th of the loop: 601 to 699 and
  // 701 to 799 give 198, so the next is 801, as 800 is excluded too.
  EXPECT_EQ(CalculateLoopLevel(1700, 1600, 600, excluded), 701);
  EXPECT_EQ(CalculateLoopLevel(1799, 1600, 600, excluded), 801);
  // Settings that make no loop give the same results as 1600 and 600: 600 + (1700 - 1600) = 700.
  for (auto [maxLevel, loopStart] : {std::pair(-5, 600), {1, 99'999'999}, {1, -1}, {INT32_MIN, INT32_MAX}}) {
    EXPECT_EQ(CalculateLoopLevel(3, maxLevel, loopStart), 3) << maxLevel << ", " << loopStart;
    EXPECT_EQ(CalculateLoopLevel(1700, maxLevel, loopStart), 700) << maxLevel << ", " << loopStart;
  }
}

TEST(LevelProblems, NamesEveryFaultAndItsPlace) {
  LevelCreateData level = Level({3, 3});
  level.TotalItemCounts = {1, 1};
  EXPECT_TRUE(FindLevelProblems(level).empty());

  // Phase 1 now has four tiles instead of three, and two of them overlap. These faults are
  // reported, yet the level stays playable.
  level.GetPhaseData(1)->Layers[1].TileItems = {Tile(4, 4, 2), Tile(5, 5, 2)};
  auto problems = FindLevelProblems(level);
  ASSERT_EQ(problems.size(), 2u);
  EXPECT_EQ(problems[0].Place, "phase 1");
  EXPECT_EQ(problems[1].Place, "phase 1, layer 2, tile 2");
  EXPECT_EQ(problems[1].Text, "overlaps tile 1");
  EXPECT_TRUE(IsPlayable(level));

  // In turn: too far right, below zero, the wrong layer, the wrong phase, and a null pointer.
  for (const auto& tile :
       {Tile(23, 0, 3, 2), Tile(0, -1, 3, 2), Tile(0, 0, 2, 2), Tile(0, 0, 3, 1), decltype(Tile(0, 0))()}) {
    level = Level({3, 3});
    level.TotalItemCounts = {1, 1};
    level.GetPhaseData(2)->Layers[2].TileItems[0] = tile;
    problems = FindLevelProblems(level);
    ASSERT_FALSE(problems.empty());
    // Faults of a whole phase come earlier in the list, so the one about the tile is read from the
    // back.
    EXPECT_EQ(problems.back().Place, "phase 2, layer 3, tile 1");
    EXPECT_FALSE(IsPlayable(level));
  }
  EXPECT_FALSE(IsPlayable(LevelCreateData()));

  // Numbers that no designer has written.
  level = Level({1});
  level.TotalItemCounts = {1};
  LayerData& layer = level.GetPhaseData(1)->Layers[0];
  // The distance between 4 and INT32_MIN does not fit into 32 bits, so these coordinates also try
  // the overlap check at its limits.
  layer.TileItems = {Tile(INT32_MIN, INT32_MAX), Tile(4, 4), Tile(8, 8)};
  EXPECT_FALSE(IsPlayable(level));
  layer.TileItems[0] = Tile(0, 0);
  EXPECT_TRUE(IsPlayable(level));
  level.UseCustomItemIds = true;
  layer.TileItems[0]->ItemId = INT32_MAX;
  EXPECT_FALSE(IsPlayable(level));
}

TEST(LevelProblems, BeginWithWhatConcernsAWholePhase) {
  for (const auto& [faces, fault] : {std::pair(0, "asks for 0 faces"),
                                     {2, "has no tile"},
                                     {3, "asks for 3 faces, with tiles for only 2"},
                                     {99, "asks for 99 faces, more than the 21 of a tile set"}}) {
    // Six layers give six tiles, enough for two faces of three. The empty layers in phase 1 are
    // faults too, but even a fault in the face count of phase 2 comes before them. 99 breaks both
    // limits and is reported against the 21.
    LevelCreateData level = Level({6, 6});
    level.TotalItemCounts = {2, faces};
    for (int empty = 0; empty < 4; empty++) level.GetPhaseData(1)->AddLayer();
    EXPECT_EQ(FindLevelProblems(level).at(0).Text, fault);
  }
}

TEST(LevelData, ClearsACellAndWhatIsMissing) {
  LevelCreateData level = LevelCreateData::Instantiate(1, 1, std::array{2});
  const TileItemData first{.GridData = {.X = 2, .Y = 2}, .Layer = 2, .Phase = 1}, second{.Layer = 2, .Phase = 1};
  level.GetLayerData(1, 2)->AddTileItems(
      {std::make_shared<TileItemData>(first), nullptr, std::make_shared<TileItemData>(second)});
  const auto& tiles = *level.GetTileDataList(1, 2);
  // The tile in this cell survives, as it has no stacked items; the null entry is gone by now.
  level.RemoveAllTileItemsOfGrid(first, /*removeOnlyStackedItems=*/true);
  EXPECT_EQ(tiles.size(), 2u);
  level.RemoveAllTileItemsOfGrid(first);
  ASSERT_EQ(tiles.size(), 1u);
  EXPECT_EQ(tiles[0]->GridData.X, 0);
  // A layer that does not exist gives null, not an exception.
  EXPECT_EQ(level.GetTileDataList(1, 3), nullptr);
}

}  // namespace
}  // namespace quillon
