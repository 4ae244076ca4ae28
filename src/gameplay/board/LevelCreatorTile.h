#pragma once
#include "gameplay/board/TileItem.h"

namespace quillon {

/// A tile in the level editor. It shows nothing more yet.
class LevelCreatorTile : public TileItem {
 public:
  using Members = TileItem::Members;

  void AdjustOpacity(bool /*upLayer*/) {}
};

}  // namespace quillon
