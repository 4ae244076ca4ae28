#pragma once
#include <cstdint>

namespace quillon {

/// What the player looks at.
enum class GameScreenType : std::int32_t {
  None,
  Main,  ///< home
  MetaEdit,
  Gameplay,
  DailyChallenge,
  LevelWin,  ///< on the way home from a level that was won
};

}  // namespace quillon
