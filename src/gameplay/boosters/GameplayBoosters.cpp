/*
 * Answers whether undo, revert, hint and shuffle could do anything at the moment, from the lists
 * of tiles they are handed or, for undo, from a flag alone.
 */
#include "gameplay/boosters/GameplayBoosters.h"

#include <algorithm>
#include <map>

#include "data/Game.h"
#include "data/assets/BoosterController.h"
#include "gameplay/board/TileItem.h"

namespace quillon {

bool UndoBooster::CheckUsability(const TileList&, const TileList&) const { return lastMoveAvailable; }

bool RevertBooster::IsInGame() const {
  return PlayedGame().BoosterController->GetBoosterData(type)->GetUnlockLevel() < BoosterData::Never;
}

bool RevertBooster::CheckUsability(const TileList&, const TileList& heldTiles) const { return !heldTiles.empty(); }

/// There are three alike left. Jokers have no partners.
bool HintBooster::CheckUsability(const TileList& tiles, const TileList& heldTiles) const {
  std::map<std::int32_t, int> counts;
  // A collected tile adds 0 here, so it counts through the tray alone. Two on the board and one in
  // the tray that isn't matching yet make 3, which is enough.
  for (const Ref<TileItem>& tile : tiles) counts[tile->ItemId()] += !tile->IsCollected;
  for (const Ref<TileItem>& tile : heldTiles) {
    if (tile) counts[tile->ItemId()] += !tile->PreMatching;
  }
  return std::ranges::any_of(counts, [](const auto& count) { return count.first != 0 && count.second >= 3; });
}

bool ShuffleBooster::CheckUsability(const TileList& tiles, const TileList&) const {
  // Tiles in the tray don't count: three left on the board are too few.
  return std::ranges::count_if(tiles, [](const Ref<TileItem>& tile) { return !tile->IsCollected; }) >= 4;
}

}  // namespace quillon
