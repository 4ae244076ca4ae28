#pragma once
#include "data/records/GameplayStateEntity.h"
#include "gameplay/level/LastMoves.h"

namespace quillon {

// The board as it is kept for a player who leaves, and as he finds it again.

/// Normal levels and the daily challenge have one each.
GameplayStateEntity::StateEntity& SavedBoard(bool isDailyChallenge);
/// It was left in the middle of this level, and can be laid out.
bool IsLeftFrom(const GameplayStateEntity::StateEntity& saved, const LevelCreateData& level);

// What is kept of the tiles on the board, of those in the tray, and of the moves that can be undone.

/// The level as if it had one phase, with these tiles.
std::shared_ptr<LevelCreateData> DescribeBoard(LevelCreateData& level, const TileList& board);
/// Without those that are about to clear.
std::vector<GameplayStateEntity::HeldTile> DescribeTray(const TileList& tray);
std::vector<GameplayStateEntity::Move> DescribeMoves(const LastMoves& moves);
/// The moves of a board that was left, once its tray is filled again.
LastMoves ReadLastMoves(const GameplayStateEntity::StateEntity& saved, const TileList& tray);

}  // namespace quillon
