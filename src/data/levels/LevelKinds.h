#pragma once
#include "events/kinds/LevelType.h"

// Levels are of one of three degrees, whether or not a clock runs.
namespace quillon {

constexpr bool IsHard(LevelType type) { return type == LevelType::Hard || type == LevelType::FullTileRushHard; }
constexpr bool IsSuperHard(LevelType type) {
  return type == LevelType::SuperHard || type == LevelType::FullTileRushSuperHard;
}

constexpr bool IsFullTileRush(LevelType type) {
  return type >= LevelType::FullTileRush && type <= LevelType::FullTileRushSuperHard;
}

}  // namespace quillon
