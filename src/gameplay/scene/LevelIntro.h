#pragma once
#include <vector>

#include "engine/core/Task.h"
#include "engine/tween/Ease.h"
#include "gameplay/board/TileItem.h"

namespace quillon {

class GameplayBottomView;
class GameplayCollectionArea;
class GameplayTopView;

// How a level comes in, and how it goes.

struct LevelScenery {
  Ref<GameplayTopView> TopView;
  Ref<GameplayBottomView> BottomView;
  Ref<GameplayCollectionArea> Tray;
  std::vector<TileList> Layers;  ///< of the board, the lowest first
  TileList HeldTiles;
};

/// First the bars and the tray, one after the other; then popups that can't wait; and at last the tiles, layer by
/// layer. `layerDurations` tells how many seconds a layer takes: the lowest at 0, the tenth and all above it at 1. All
/// of it ends with the board.
Task<> InitialAnimation(LevelScenery level, Curve layerDurations, bool opensSplash, Token board);
/// The tiles go at once.
Task<> QuitAnimation(LevelScenery level);

}  // namespace quillon
