#pragma once

namespace quillon {

/// Makes the components of all the game's folders known to layouts. Those of the engine are known to every run.
void RegisterGameComponents();

}  // namespace quillon
