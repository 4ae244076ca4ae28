#pragma once
#include <vector>

#include "framework/core/MorvelSubscriber.h"

namespace quillon {

class TileItem;

/// The level in play. There is none yet.
class GameplayScene : public MorvelSubscriber {
 public:
  static GameplayScene* Instance() { return nullptr; }
  static inline ClassState<bool> IsStarted;
  static inline ClassState<bool> IsShuffling;

  /// How much of the level is done, from 0 to 1.
  float ProgressPercentage() const { return 0; }
  /// The tiles in the tray, from left to right.
  std::vector<Ref<TileItem>>& GetHeldTilesReference() { return heldTiles_; }
  /// The places of the tray's slots.
  std::vector<Vec3> GetCollectionPositions() const { return {}; }

 private:
  std::vector<Ref<TileItem>> heldTiles_;
};

}  // namespace quillon
