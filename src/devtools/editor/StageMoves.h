#pragma once
#include <cstdint>
#include <string>

#include "engine/core/Task.h"

namespace quillon {

/// A stage of a saved level. An empty group is the player's own.
struct StageAddress {
  std::int32_t Level = 0;
  std::int32_t Stage = 0;
  std::string Group;
};

// Both work on the bundle files alone, and throw what is wrong; the files are then as they were. Within one level, both
// let the two stages change places. Each answers in which file it has kept a designer's level that lost a stage; empty
// if none did.

/// Copies a stage over one of another level, or behind its last. That level takes on the settings of the first.
Task<std::string> MoveStage(StageAddress source, StageAddress target);
/// The two levels exchange a stage, and their settings.
Task<std::string> SwapStages(StageAddress source, StageAddress target);

}  // namespace quillon
