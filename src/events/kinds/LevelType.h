#pragma once
#include <cstdint>

namespace quillon {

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

/// Where a win leads: home, or on to the next level.
enum class LevelEndType : std::int32_t { Home, Continue };

}  // namespace quillon
