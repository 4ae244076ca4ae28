#pragma once
#include <cstdint>

namespace quillon {

/// What the game remembers for its services. It remembers the servers' time yet.
struct AnalyticsEntity {
  std::int64_t LastServerTime = 0;
  bool CanGetRemoteTime = false;
  bool IsTester = false;
};

}  // namespace quillon
