#pragma once

namespace quillon {

/// The main page is in front, nothing lies over it or moves on it, and the player has his hands free: what home does by
/// itself may begin.
bool IsHomeAtRest();
/// The same with any of the pages or the edit screen in front: the counters are above them all.
bool IsAnyPageAtRest();

}  // namespace quillon
