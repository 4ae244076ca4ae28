#pragma once
#include <cstdint>

namespace quillon {

/// How a level is played, and how hard it is. The levels of this game are of the first three types.
enum class LevelType : std::int32_t {
  Default,
  Hard,
  SuperHard,
  TimeAttack,
  FullTileRush,
  FullTileRushHard,
  FullTileRushSuperHard,
  Boss,
};

/// Where a win leads: home, or on to the next level. All levels of this game lead home.
enum class LevelEndType : std::int32_t { Home, Continue };

}  // namespace quillon
