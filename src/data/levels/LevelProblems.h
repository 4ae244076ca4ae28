#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "data/levels/LevelCreateData.h"

namespace quillon {

// The size of the board, in cells.
inline constexpr std::int32_t BoardColumns = 23;
inline constexpr std::int32_t BoardRows = 29;
inline bool IsOnBoard(const GridData& cell) {
  return cell.X >= 0 && cell.X < BoardColumns && cell.Y >= 0 && cell.Y < BoardRows;
}

/// How many faces tiles can have for their own: the ids 1 to 21.
inline constexpr std::int32_t OwnFaces = 21;

/// Something wrong with a level, and where: "phase 1, layer 2, tile 4", each from 1, as far as it goes.
struct LevelProblem {
  enum class Weight {
    Unplayable,  ///< the board could not be laid out
    Flaw,        ///< it can be played, but not as it was meant
  };

  std::string Place;
  std::string Text;
  Weight Weight;
};

/// Everything that is wrong with a level, wherever it came from.
std::vector<LevelProblem> FindLevelProblems(const LevelCreateData& level);

/// Whether the board can be laid out: levels from outside are asked this once, before anything relies on their numbers.
bool IsPlayable(const LevelCreateData& level);

}  // namespace quillon
