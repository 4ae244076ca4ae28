#pragma once
#include "engine/core/Task.h"

namespace quillon {

/// And not another page, the edit screen or a level.
bool IsMainPageInFront();
/// The main page is in front, nothing lies over it or moves on it, and the player has his hands free: what home does by
/// itself may begin.
bool IsHomeAtRest();
/// Waits until then. False if the player goes into a level instead.
Task<bool> UntilHomeRests();
/// The same with any of the pages or the edit screen in front: the counters are above them all.
bool IsAnyPageAtRest();

}  // namespace quillon
