#pragma once
#include <algorithm>
#include <cstdint>
#include <limits>

namespace quillon {

/// What a balance becomes: never below 0, and never so much that it would turn over.
inline std::int32_t ChangedAmount(std::int64_t balance, std::int64_t change) {
  return std::int32_t(std::clamp<std::int64_t>(balance + change, 0, std::numeric_limits<std::int32_t>::max()));
}

}  // namespace quillon
