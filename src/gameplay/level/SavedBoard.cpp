/*
 * Turns a level in play into records that can be stored, and checks and reads such records when
 * the player returns. DescribeBoard, DescribeTray and DescribeMoves make the three parts.
 * IsLeftFrom decides whether a stored board fits a level, and ReadLastMoves links the stored moves
 * to the tiles of a tray that has been filled again.
 */
#include "gameplay/level/SavedBoard.h"

#include "data/Game.h"
#include "data/levels/LevelProblems.h"

namespace quillon {

// The reference leads into the player's record itself, so what a caller writes to it changes what
// is kept.
GameplayStateEntity::StateEntity& SavedBoard(bool isDailyChallenge) {
  GameplayStateEntity& boards = *PlayedGame().GameplayStateEntity;
  return isDailyChallenge ? boards.DailyChallengeState : boards.GameplayState;
}

/// Every tile in the tray can return to the board.
static bool IsTrayPlayable(const GameplayStateEntity::StateEntity& saved) {
  auto canReturn = [](const GameplayStateEntity::TileItemState& held) {
    return !held.TileItemData || IsOnBoard(held.TileItemData->GridData);  // without a tile it is passed over
  };
  return !saved.HeldTileList || std::ranges::all_of(*saved.HeldTileList, canReturn);
}

// The pointers are tested before the level number is read through them, so the order of these
// conditions must stay.
bool IsLeftFrom(const GameplayStateEntity::StateEntity& saved, const LevelCreateData& level) {
  return saved.IsSet && saved.StateData && saved.StateData->LevelData &&
         saved.StateData->LevelData->Level == level.LevelData->Level && IsPlayable(*saved.StateData) &&
         IsTrayPlayable(saved);
}

// Works on a copy, so the tile in play keeps its own phase. Phase 1 matches the single phase that
// DescribeBoard builds.
static std::shared_ptr<TileItemData> RecordOf(const TileItem& tile) {
  auto record = std::make_shared<TileItemData>(*tile.TileItemData);
  record->Phase = 1;
  return record;
}

std::shared_ptr<LevelCreateData> DescribeBoard(LevelCreateData& level, const TileList& board) {
  PhaseData phase{.Index = 1};
  // All layers are added first, even those without tiles left, so that each tile finds its own.
  // Layers count from 1: a tile on layer 3 goes to index 2, and a layer outside the range makes
  // at() throw.
  for (std::int32_t i = level.GetTotalLayerCount(level.CurrentPhase); i > 0; i--) phase.AddLayer();
  for (const Ref<TileItem>& tile : board) {
    phase.Layers.at(std::size_t(tile->TileItemData->Layer) - 1).AddTileItem(RecordOf(*tile));
  }
  // A copy of all tiles of the level would take its time, with every move.
  std::vector<PhaseData> phases = std::exchange(level.LevelData->PhaseList, {});
  // The copy is taken while the phase list is moved out, and the list goes back right after. The
  // copy needs a LevelData of its own, or the push below would add a phase to the level in play.
  auto saved = std::make_shared<LevelCreateData>(level);
  level.LevelData->PhaseList = std::move(phases);
  saved->LevelData->PhaseList.push_back(std::move(phase));
  saved->CurrentPhase = 1;
  return saved;
}

std::vector<GameplayStateEntity::HeldTile> DescribeTray(const TileList& tray) {
  std::vector<GameplayStateEntity::HeldTile> held;
  for (const Ref<TileItem>& tile : tray) {
    if (tile->PreMatching || tile->Matching) continue;
    held.push_back({tile->Key(), RecordOf(*tile), tile->TileInitialPosition});
  }
  return held;
}

/// The newest first.
std::vector<GameplayStateEntity::Move> DescribeMoves(const LastMoves& moves) {
  std::vector<GameplayStateEntity::Move> saved;
  // Walks backwards: moves made as A, B, C are stored as C, B, A. Moves without a tile or its data
  // are left out.
  for (auto move = moves.All().rbegin(); move != moves.All().rend(); ++move) {
    if (move->Tile && move->Tile->TileItemData) saved.push_back({move->Tile->Key(), move->SortingOrder});
  }
  return saved;
}

LastMoves ReadLastMoves(const GameplayStateEntity::StateEntity& saved, const TileList& tray) {
  LastMoves moves;
  for (const auto& move : saved.GetMovesToRestore()) {
    // The cast turns a negative index into a huge one, so a single test covers both ends. With
    // four tiles in the tray, -1 and 4 are both skipped.
    if (std::size_t(move.Index) >= tray.size()) continue;
    const Ref<TileItem>& tile = tray[std::size_t(move.Index)];
    moves.Add({tile, move.Sorting});
  }
  return moves;
}

}  // namespace quillon
