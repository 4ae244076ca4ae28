#pragma once
#include <cstdint>

namespace quillon {

/// The last moment at which a special offer may open by itself.
enum class TriggerPoint : std::int32_t { None, LevelWin, LevelFail, LevelEnter };

}  // namespace quillon
