#pragma once
#include <optional>
#include <vector>

#include "gameplay/board/TileItem.h"

namespace quillon {

/// A tile that the player took. It knows itself where it lay.
struct LastMove {
  Ref<TileItem> Tile;
  std::int32_t SortingOrder = 0;
};

/// The moves that can be undone, the newest last. One whose tile has cleared, or is about to, is forgotten.
class LastMoves {
 public:
  void Add(const LastMove& move) { moves_.push_back(move); }
  std::optional<LastMove> TryPeekValidLastMove();
  std::optional<LastMove> TryDequeueValidLastMove();
  const std::vector<LastMove>& All() const { return moves_; }

 private:
  std::vector<LastMove> moves_;
};

}  // namespace quillon
