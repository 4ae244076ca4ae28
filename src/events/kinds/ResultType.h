#pragma once
#include <cstdint>

namespace quillon {

/// How a level ended. Nothing ends it with `TimeOut` yet.
enum class ResultType : std::int32_t { None, Win, CapacityExceed, TimeOut, OutOfMoves };

}  // namespace quillon
