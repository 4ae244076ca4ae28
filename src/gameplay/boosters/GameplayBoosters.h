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

/// It does nothing to the board, and is never unlocked. No layout has its button.
class RevertBooster final : public GameplayBooster {
 public:
  RevertBooster() : GameplayBooster(GameplayBoosterType::Revert) {}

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
