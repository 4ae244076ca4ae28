#pragma once
#include <cstdint>

namespace quillon {

/// What is collected in levels. Only the fireworks are awake.
enum class FeverType : std::int32_t { Bubble, Balloon, Firework };

}  // namespace quillon
