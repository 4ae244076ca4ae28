/*
 * Finds the newest move that can still be undone and drops stale ones from the end on the way, so
 * even a peek may shorten the list.
 */
#include "gameplay/level/LastMoves.h"

namespace quillon {

std::optional<LastMove> LastMoves::TryPeekValidLastMove() {
  while (!moves_.empty()) {
    const LastMove& move = moves_.back();
    if (move.Tile && move.Tile->IsCollected && !move.Tile->PreMatching && !move.Tile->Matching) return move;
    moves_.pop_back();
  }
  return {};
}

std::optional<LastMove> LastMoves::TryDequeueValidLastMove() {
  const std::optional<LastMove> move = TryPeekValidLastMove();
  if (move) moves_.pop_back();
  return move;
}

}  // namespace quillon
