#pragma once
#include <vector>

#include "engine/core/Ref.h"

namespace quillon {

class GameplayScene;
class Random;
class TileItem;

// The tiles to tap, one after the other, from where the board stands. None when no such way was found.
std::vector<Ref<TileItem>> FindWayToWin(const GameplayScene& scene);
std::vector<Ref<TileItem>> FindWayToLose(const GameplayScene& scene);

/// What somebody takes next who thinks. One time in five he also looks at the dark tiles, and digs for what he needs;
/// else he sees only the tray and the free ones.
Ref<TileItem> FindCarefulMove(const GameplayScene& scene, Random& random);

}  // namespace quillon
