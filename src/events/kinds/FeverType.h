#pragma once
#include <cstdint>

namespace quillon {

enum class FeverType : std::int32_t { Bubble, Balloon, Firework };

}  // namespace quillon
