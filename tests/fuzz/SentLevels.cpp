/*
 * Parses arbitrary text as a bundle of levels and plays those that IsPlayable accepts. A parsed
 * bundle must first survive being written and read again unchanged. After that the phases of a
 * level are dealt faces from a small made-up catalogue and played with random moves, while the
 * board's own counts are checked. The random source is seeded with the length of the text, so the
 * same input replays the same game.
 */
#include <algorithm>
#include <map>
#include <memory>

#include "Fuzz.h"
#include "data/levels/LevelCreateBundleData.h"
#include "data/levels/LevelProblems.h"
#include "engine/core/json/Json.h"
#include "gameplay/rules/Board.h"
#include "gameplay/rules/Faces.h"
#include "gameplay/rules/TrayRules.h"

namespace quillon {

/// Two sets of four faces, some of which come later, and two that levels can ask for.
static TileData MakeCatalogue() {
  // The faces keep pointers into this vector, so it has to outlive the catalogue and must not
  // grow.
  static const std::vector<Sprite> pictures(8);
  TileData catalogue;
  for (std::int32_t set = 0; set < 2; set++) {
    TileData::TileSetData& faces = catalogue.TileSets.emplace_back(1 + set * 10, set);
    for (std::int32_t i = 0; i < 4; i++) faces.TileSetItems.push_back({1 + i * 5, &pictures[std::size_t(set * 4 + i)]});
  }
  catalogue.GuaranteedTileSetData = {{1, 0, 2}, {2, 1, 0}};
  return catalogue;
}

static std::vector<std::int32_t> Deal(const LevelCreateData& level, const BoardLayout& layout, Random& random) {
  static const TileData catalogue = MakeCatalogue();
  std::vector<std::int32_t> ids, numbers;
  for (const LayerData& layer : level.GetCurrentPhaseData()->Layers) {
    for (const auto& tile : layer.TileItems) ids.push_back(tile->ItemId);
  }
  const auto own = level.UseCustomItemIds ? FindOwnFaces(catalogue, ids) : std::vector<ChosenFace>();
  for (const ChosenFace& face : ChooseFaces(level, catalogue, own, 0, random)) numbers.push_back(face.ItemId);
  DealFaces(layout, ids, numbers, FirstTriple::Reachable, random);
  return ids;
}

/// Taps and boosters at random, until all tiles are gone.
static void PlayPhase(const LevelCreateData& level, Random& random) {
  const auto layout = std::make_shared<const BoardLayout>(*level.GetCurrentPhaseData());
  const std::vector<std::int32_t> ids = Deal(level, *layout, random);
  std::map<std::int32_t, int> counts;
  for (const std::int32_t id : ids) counts[id]++;
  // Tiles can be counted in threes only if no id is Joker or below and each face comes in a
  // multiple of three: six of a face leave nothing over, four leave one.
  const bool comesOutEven =
      std::ranges::all_of(counts, [](const auto& face) { return face.first > Joker && face.second % 3 == 0; });

  Board board(layout, ids);
  for (int move = 0; board.Result() != ResultType::Win && move < 1000; move++) {
    Demand(board.Result() != ResultType::OutOfMoves);
    if (board.Result() == ResultType::CapacityExceed) board.PlayOn(random);
    // The upper bound is exclusive, as the index into the free tiles needs. So 8 to 19 take a
    // tile, and 0 to 7 ask for a hint, after another booster for 0, 1 and 2.
    const std::int32_t choice = random.Int(0, 20);
    if (choice == 0) board.Shuffle(random);
    if (choice == 1) board.Undo();
    if (choice == 2) board.OpenExtraSlot();
    if (choice < 8) board.Hint(random);
    if (choice >= 8) board.Take(board.FreeTiles()[std::size_t(random.Int(0, std::int32_t(board.FreeTiles().size())))]);
    // A tile is on the board, in the tray or in a finished triple: of 12 tiles, 5 + 1 + 2 * 3.
    if (comesOutEven) Demand(board.TilesLeft() + std::ssize(board.Tray()) + board.Triples() * 3 == layout->Count());
  }
  if (comesOutEven && board.Result() == ResultType::Win) Demand(board.Tray().empty());
}

/// Levels that the configuration service sends: what passes for playable can be played.
void TryText(std::string_view text) {
  const auto bundle = FromJson<LevelCreateBundleData>(text);
  if (!bundle) return;
  const std::string written = ToJson(*bundle);
  Demand(ToJson(FromJson<LevelCreateBundleData>(written).value()) == written);

  Random random(text.size());
  for (const auto& level : bundle->LevelCreateDataList) {
    if (!level || !IsPlayable(*level)) continue;
    for (const Stages stages : {Stages::All, Stages::LastOnly}) {
      LevelCreateData played(*level, stages);
      for (std::int32_t phase = 1; played.SetCurrentPhase(phase); phase++) PlayPhase(played, random);
    }
  }
}

}  // namespace quillon
