/*
 * Lists what is wrong with a level, with the place and weight of each problem. The first two
 * checks end the search at once, so that the later steps can count on phases being there and on a
 * limited number of tiles. Then one pass looks at the phases as wholes and a second walks their
 * layers and tiles. Three counters hold the place of the walk, and each report reads them, so they
 * must be right before anything is added.
 */
#include "data/levels/LevelProblems.h"

#include <algorithm>

#include "engine/core/EnumNames.h"
#include "engine/core/Text.h"

namespace quillon {
namespace {

// Within a layer each tile is compared with those before it, so the work grows with the square of
// the tiles: 2000 in one layer make about two million comparisons.
constexpr std::size_t MostTiles = 2000, MostLayers = 100;
constexpr std::int32_t HighestFace = 9999;  ///< far beyond those of any catalogue

// Good for one run, which moves the problems out and doesn't start the counters again.
class Search {
 public:
  std::vector<LevelProblem> Run(const LevelCreateData& level) {
    if (!level.LevelData || level.LevelData->PhaseList.empty()) {
      Add(Unplayable, "has no phase");
      return std::move(problems_);
    }
    if (std::size_t(level.GetTotalTileDataCount()) > MostTiles) {
      Add(Unplayable, "has too many tiles");
      return std::move(problems_);
    }
    if (level.LevelData->Level < 1) Add(Flaw, "its number is below 1");
    const std::vector<PhaseData>& phases = level.LevelData->PhaseList;
    if (level.TotalItemCounts.size() < phases.size()) Add(Flaw, "doesn't tell how many faces each phase has");
    for (std::size_t i = 0; i < phases.size(); i++) {
      phase_ = std::int32_t(i) + 1;
      // A phase without a count gets null, which skips the checks of its faces.
      SearchPhase(phases[i], i < level.TotalItemCounts.size() ? &level.TotalItemCounts[i] : nullptr);
    }
    for (std::size_t i = 0; i < phases.size(); i++) {
      phase_ = std::int32_t(i) + 1;
      SearchLayers(phases[i], level.UseCustomItemIds);
    }
    return std::move(problems_);
  }

 private:
  using Weight = enum LevelProblem::Weight;
  static constexpr Weight Unplayable = Weight::Unplayable, Flaw = Weight::Flaw;

  /// What concerns a whole phase comes before what is wrong with single tiles, since some only read the first lines.
  void SearchPhase(const PhaseData& phase, const std::int32_t* faces) {
    std::int32_t tiles = 0, open = 0;
    for (const LayerData& layer : phase.Layers) {
      tiles += std::int32_t(layer.TileItems.size());
      // A missing tile counts among the tiles but not among the open ones.
      open += std::int32_t(
          std::ranges::count_if(layer.TileItems, [](const auto& tile) { return tile && tile->ItemId < 1; }));
    }
    if (tiles == 0) Add(Unplayable, "has no tile");
    if (open % 3 != 0)
      Add(Flaw, JoinText("has ", open, " tiles without a face of their own, which is no multiple of three"));
    if (!faces) return;
    if (*faces < 1) Add(Flaw, JoinText("asks for ", *faces, " faces"));
    // Asked before the tiles are, so a phase that breaks both limits gets one line, not two.
    if (*faces > OwnFaces) {
      Add(Flaw, JoinText("asks for ", *faces, " faces, more than the ", OwnFaces, " of a tile set"));
    } else if (*faces > tiles / 3) {
      // A face takes three tiles, so 20 tiles are enough for 6 faces.
      Add(Flaw, JoinText("asks for ", *faces, " faces, with tiles for only ", tiles / 3));
    }
  }

  void SearchLayers(const PhaseData& phase, bool keepsFaces) {
    if (phase.Index != phase_) Add(Unplayable, JoinText("is numbered ", phase.Index));
    if (phase.Layers.size() > MostLayers) return Add(Unplayable, "has too many layers");
    for (const LayerData& layer : phase.Layers) {
      // Empty layers count too, so the ids must run 1, 2, 3 without a gap.
      layer_++;
      if (layer.Id != layer_) Add(Unplayable, JoinText("is numbered ", layer.Id));
      if (layer.TileItems.empty()) Add(Flaw, "has no tile");
      for (const auto& tile : layer.TileItems) {
        tile_++;
        SearchTile(tile.get(), layer);
        if (tile && tile->ItemId > 0 && !keepsFaces) Add(Flaw, "has a face of its own, which this level doesn't use");
        if (tile && tile->ItemId > OwnFaces && keepsFaces)
          Add(Flaw, JoinText("has face ", tile->ItemId, ", but there are only ", OwnFaces, ", so it stays blank"));
      }
      // Otherwise the next layer's own problems would name a tile.
      tile_ = 0;
    }
    layer_ = 0;
  }

  void SearchTile(const TileItemData* tile, const LayerData& layer) {
    if (!tile) return Add(Unplayable, "is missing");
    if (tile->ItemId > HighestFace) Add(Unplayable, JoinText("has face ", tile->ItemId, ", which can't be"));
    if (EnumName(tile->Type).empty()) Add(Flaw, JoinText("is of an unknown kind, ", std::int32_t(tile->Type)));
    const GridData& cell = tile->GridData;
    if (tile->Phase != phase_) Add(Unplayable, JoinText("names phase ", tile->Phase));
    if (tile->Layer != layer_) Add(Unplayable, JoinText("names layer ", tile->Layer));
    if (!IsOnBoard(cell)) return Add(Unplayable, JoinText("lies off the board, at ", cell.X, ", ", cell.Y));
    // Looks only at earlier tiles, so two that overlap are reported once, at the later one.
    for (std::int32_t i = 1; i < tile_; i++) {
      const auto& other = layer.TileItems[std::size_t(i) - 1];
      if (other && cell.IsNeighbour(other->GridData) == Direction::Over) Add(Flaw, JoinText("overlaps tile ", i));
    }
  }

  void Add(Weight weight, std::string text) {
    std::string place;
    // A counter at 0 is left out: 1, 2 and 0 give "phase 1, layer 2", and a problem of the whole
    // level has no place.
    if (phase_) place = JoinText("phase ", phase_);
    if (layer_) place += JoinText(", layer ", layer_);
    if (tile_) place += JoinText(", tile ", tile_);
    problems_.push_back({std::move(place), std::move(text), weight});
  }

  std::int32_t phase_ = 0, layer_ = 0, tile_ = 0;  ///< where the search is, from 1
  std::vector<LevelProblem> problems_;
};

}  // namespace

std::vector<LevelProblem> FindLevelProblems(const LevelCreateData& level) { return Search().Run(level); }

// Flaws alone leave a level playable.
bool IsPlayable(const LevelCreateData& level) {
  return std::ranges::none_of(FindLevelProblems(level), [](const LevelProblem& problem) {
    return problem.Weight == LevelProblem::Weight::Unplayable;
  });
}

}  // namespace quillon
