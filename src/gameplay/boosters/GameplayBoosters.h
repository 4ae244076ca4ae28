#pragma once
#include "gameplay/boosters/GameplayBooster.h"

namespace quillon {

// The buttons of the boosters below the tray. Each knows when it could help.

/// Takes back the last move.
class UndoBooster final : public GameplayBooster {
 public:
  UndoBooster() : GameplayBooster(GameplayBoosterType::Undo) {}

 private:
  bool CheckUsability(const TileList& tiles, const TileList& heldTiles) const override;
};

/// Gives the last three tiles of the tray back to the board. As the game ships, no level unlocks it.
class RevertBooster final : public GameplayBooster {
 public:
  RevertBooster() : GameplayBooster(GameplayBoosterType::Revert) {}
  bool IsInGame() const override;

 private:
  bool CheckUsability(const TileList& tiles, const TileList& heldTiles) const override;
};

/// Completes a triple.
class HintBooster final : public GameplayBooster {
 public:
  HintBooster() : GameplayBooster(GameplayBoosterType::Hint) {}

 private:
  bool CheckUsability(const TileList& tiles, const TileList& heldTiles) const override;
};

/// Deals the places of the tiles anew.
class ShuffleBooster final : public GameplayBooster {
 public:
  ShuffleBooster() : GameplayBooster(GameplayBoosterType::Shuffle) {}

 private:
  bool CheckUsability(const TileList& tiles, const TileList& heldTiles) const override;
};

}  // namespace quillon
