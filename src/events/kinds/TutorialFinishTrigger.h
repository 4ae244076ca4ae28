#pragma once
#include <cstdint>

namespace quillon {

/// How the player ended a step of a tutorial, by the names under which it is reported. `TOOLTIP_TAP` never happens.
enum class TutorialFinishTrigger : std::int32_t { NONE, BACKGROUND_TAP, TOOLTIP_TAP, FEATURE_TAP, TILE_TAP };

}  // namespace quillon
