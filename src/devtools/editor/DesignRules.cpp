/*
 * Computes from a level's records alone what the level editor may do with them and what it tells
 * the designer. TilesOf flattens a phase into one list, on which the checks for moving, centring,
 * keys and saving work. StepToCentre proposes a step and CanStep judges one, but neither moves a
 * tile. WriteSettings and WithoutSpareLayers are the two that change a level.
 */
#include "devtools/editor/DesignRules.h"

#include <algorithm>
#include <set>

#include "gameplay/board/TileGenerator.h"
#include "gameplay/rules/BoardLayout.h"

namespace quillon {

// Layer after layer, in the order of phase.Layers. KeysOnLoading uses positions in this list as
// indexes, so the order matters.
TileRecords TilesOf(const PhaseData& phase) {
  TileRecords tiles;
  for (const LayerData& layer : phase.Layers) tiles.insert(tiles.end(), layer.TileItems.begin(), layer.TileItems.end());
  return tiles;
}

bool CanStep(const TileRecords& moved, const PhaseData& phase, GridStep step, const GridData& lastCell) {
  TileRecords staying = TilesOf(phase);
  // Tiles that move together keep their distances, so only those that stay can be run into.
  // Records are told apart by pointer: moved has to hold the phase's own ones, not copies.
  std::erase_if(staying, [&](const auto& tile) { return std::ranges::count(moved, tile) > 0; });
  return std::ranges::all_of(moved, [&](const std::shared_ptr<TileItemData>& tile) {
    const GridData target{.X = tile->GridData.X + step.X, .Y = tile->GridData.Y + step.Y};
    const bool isOnGrid = target.X >= 0 && target.X <= lastCell.X && target.Y >= 0 && target.Y <= lastCell.Y;
    return isOnGrid && std::ranges::none_of(staying, [&](const std::shared_ptr<TileItemData>& other) {
             return other->Layer == tile->Layer && target.IsNeighbour(other->GridData) == Direction::Over;
           });
  });
}

GridStep StepToCentre(const PhaseData& phase, const GridData& lastCell) {
  const TileRecords tiles = TilesOf(phase);
  if (tiles.empty()) return {};
  auto along = [&](std::int32_t GridData::* axis) {
    const auto [low, high] = std::ranges::minmax(tiles, {}, [&](const auto& tile) { return tile->GridData.*axis; });
    // The free cells behind the tiles less those before them. With a last cell of 10 and tiles
    // from 1 to 5 it is 10 - 5 - 1 = 4, so they go 2 on and have 3 free on either side. An
    // imbalance of 1 is taken whole, because 1 / 2 would be 0.
    const std::int32_t imbalance = lastCell.*axis - high->GridData.*axis - low->GridData.*axis;
    return std::abs(imbalance) >= 2 ? imbalance / 2 : imbalance;
  };
  return {along(&GridData::X), along(&GridData::Y)};
}

std::map<const TileItemData*, std::string> KeysOnLoading(const LevelCreateData& level) {
  std::map<const TileItemData*, std::string> keys;
  for (const PhaseData& phase : level.LevelData->PhaseList) {
    const TileRecords tiles = TilesOf(phase);
    const BoardLayout places(phase);
    std::int32_t index = 0;
    // The layout's order decides the number, not the list's, and counting starts again at 1 in
    // each phase.
    for (std::uint16_t place : places.Order()) keys[tiles[place].get()] = TileGenerator::KeyOf(*tiles[place], ++index);
  }
  return keys;
}

LevelCreateData WithoutSpareLayers(LevelCreateData level) {
  // One layer stays even if it is empty, and so does an empty layer below a filled one.
  for (PhaseData& phase : level.LevelData->PhaseList) {
    while (phase.Layers.size() > 1 && phase.Layers.back().TileItems.empty()) phase.Layers.pop_back();
  }
  return level;
}

std::string DescribeKept(const std::string& file) {
  return file.empty() ? "" : JoinText(" The one that it has replaced is kept in ", file, ".");
}

std::string DescribePhase(const PhaseData& phase) {
  const BoardLayout places(phase);
  if (places.Count() == 0) return "No tile yet. Click a point, or load the saved level.";
  // With 10 tiles 1 is over: add 2 or take 1 away.
  const int over = places.Count() % 3;
  return JoinText(
      "Tiles: ", places.Count(), ". Free at the start: ", std::ranges::count(places.CoverCounts(), 0), ".\n",
      over == 0 ? "They come out in threes." : JoinText("For threes, add ", 3 - over, " or take ", over, " away."));
}

std::vector<std::int32_t> SetsOfOwnFaces(const LevelCreateData& level) {
  constexpr std::int32_t facesOfSet = 8;
  std::set<std::int32_t> sets;
  for (const std::shared_ptr<TileItemData>& tile : level.GetAllTileDataList()) {
    // Ids 1 to 8 give set 1, and 9 to 16 give set 2. An id of 0 is no own face.
    if (tile->ItemId > 0) sets.insert((tile->ItemId - 1) / facesOfSet + 1);
  }
  if (sets.empty()) sets.insert(1);
  return {sets.begin(), sets.end()};
}

std::vector<std::string> FindingsBeforeSaving(const LevelCreateData& level, bool useCustomIds) {
  std::vector<std::string> findings, wrongCounts;
  for (std::int32_t stage = 1; stage <= level.GetTotalPhaseCount(); stage++) {
    const TileRecords tiles = TilesOf(*level.GetPhaseData(stage));
    bool hasIds = false, hasKnots = false;
    for (const std::shared_ptr<TileItemData>& tile : tiles) {
      // The exchange stands last, so the flag is set only by a tile that is reported, and a stage
      // is reported once.
      if (!useCustomIds && tile->ItemId != 0 && !std::exchange(hasIds, true)) {
        findings.push_back(JoinText("Custom id is not checked but tiles in stage ", stage, " have custom ids."));
      }
      if (tile->Type == TileType::TetheredTile && tile->TetheredItems.size() >= 2 && !std::exchange(hasKnots, true)) {
        findings.push_back("Check tethered tiles. One or more tethered tiles have more than one tethers.");
      }
    }
    if (tiles.size() % 3 != 0) wrongCounts.push_back(JoinText("Stage ", stage, " tile count not divisible by 3."));
  }
  findings.insert(findings.end(), wrongCounts.begin(), wrongCounts.end());
  return findings;
}

bool IsAgainstTheClock(LevelType type) {
  // Rests on the order in which LevelType declares its values: a type put between these two counts
  // as timed.
  return type >= LevelType::TimeAttack && type <= LevelType::FullTileRushSuperHard;
}

void WriteSettings(LevelCreateData& level, const SceneLevelCreatorEvents::ClickActionSaveLevel& settings) {
  // The three lists that are dereferenced here must not be null.
  level.TotalItemCounts = *settings.TotalItemCounts;
  level.GuaranteedItemSets = *settings.GuaranteedItemSets;
  level.UseCustomItemIds = settings.UseCustomItemIds;
  level.UpdateVersionString = settings.VersionString;
  level.RandomChronoCount = settings.RandomChronoCount;
  level.SetChronoRandom = settings.SetChronoRandom;

  LevelData& rules = *level.LevelData;
  rules.Type = settings.Type;
  rules.EndType = settings.EndType;
  rules.LevelCoin = settings.RewardCoin;
  rules.LevelSeconds = *settings.LevelDurations;
  rules.ChronoTileId = settings.ChronoId;
}

}  // namespace quillon
