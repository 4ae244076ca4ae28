#pragma once
#include <vector>

#include "engine/core/Ref.h"

namespace quillon {

class GameplayScene;
class TileItem;

// The tiles to tap, one after the other, from where the board stands. None when no such way was found.
std::vector<Ref<TileItem>> FindWayToWin(const GameplayScene& scene);
std::vector<Ref<TileItem>> FindWayToLose(const GameplayScene& scene);

}  // namespace quillon
