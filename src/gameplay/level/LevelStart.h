#pragma once
#include <cstdint>
#include <memory>

#include "data/levels/LevelCreateData.h"
#include "events/GameplayEvents.h"
#include "gameplay/level/LevelInPlay.h"

namespace quillon {

// Which level is played, and what its beginning changes in the player's records.

/// Reads a level into `SaveManager::LoadedData`; `CommonEvents::DataLoaded` tells when it is there.
void LoadLevel(std::int32_t number, const LevelInPlay& last, bool nextLevel, bool restart);
/// Of the level that was loaded, the board as the player left it, or else a fresh copy. None if there is no level.
std::shared_ptr<LevelCreateData> TakeLevel(LevelInPlay& level, bool isRestart);
/// The level is laid out: the bars, the boosters and the records hear of it. Its phases have no such beginning.
void BeginLevel(LevelInPlay& level, const GameplayEvents::LevelInitialized& initialized);
/// The player has the tray's extra slot for a time, and that runs.
bool IsPlusOneUnlimited();

}  // namespace quillon
