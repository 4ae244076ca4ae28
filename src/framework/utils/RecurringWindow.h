#pragma once
#include <cstdint>

namespace quillon {

/// A stretch of time that comes again and again with pauses between, like a season or an offer. All is in seconds.
struct RecurringWindow {
  std::int64_t FirstStart = 0;
  std::int64_t Duration = 0;
  std::int64_t Pause = 0;

  /// When the one began that runs now, or else when the next begins. Its end doesn't belong to it. Without a period
  /// there is only the first.
  constexpr std::int64_t StartAt(std::int64_t now) const {
    const std::int64_t period = Duration + Pause, firstEnd = FirstStart + Duration;
    return now < firstEnd || period <= 0 ? FirstStart : FirstStart + ((now - firstEnd) / period + 1) * period;
  }
};

}  // namespace quillon
