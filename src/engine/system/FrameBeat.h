#pragma once
#include <chrono>

namespace quillon {

/// The moments at which frames begin, evenly, like those of the screen. A frame that begins late makes none of the next
/// ones later; beats that have passed altogether are left out.
class FrameBeat {
 public:
  using Clock = std::chrono::steady_clock;

  /// When the next frame is due. It may have been due a little while ago.
  Clock::time_point Next(Clock::time_point now, int framesASecond) {
    const Clock::duration length = std::chrono::nanoseconds(1'000'000'000 / framesASecond);
    next_ += length;
    if (next_ < now) next_ += (now - next_) / length * length;
    return next_;
  }

 private:
  Clock::time_point next_;
};

}  // namespace quillon
