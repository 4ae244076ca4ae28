#pragma once
#include <cstdint>

#include "engine/core/Task.h"

namespace quillon {

struct SupportData;

// Side doors into the game, for the developers' tools.

enum class OpenedFrom { Home, LevelCreator };
/// Straight into any level, from 1. One that can't be loaded leaves the player where he is, with a warning.
Task<> OpenDebugLevel(std::int32_t level, OpenedFrom from);

/// Puts another player's records in the place of this one's, and saves them. The season pass stays, and so does what
/// the snapshot lacks.
void LoadNewEntities(const SupportData& snapshot);

}  // namespace quillon
