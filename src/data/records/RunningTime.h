#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/Fields.h"

namespace quillon {

/// The device's clocks at one moment.
struct ClockReading {
  std::string BootId;
  std::int64_t UtcMs = 0;
  std::int64_t UptimeMs = 0;

  using Members =
      Fields<Field<&ClockReading::BootId, "id">, Field<&ClockReading::UtcMs, "t">, Field<&ClockReading::UptimeMs, "u">>;
};

/// Where the clock stood when somebody set it, or the device went off, and until when the player's time ran by it.
struct LeftStretch {
  std::int64_t LeftMs = 0, EndMs = 0;

  using Members = Fields<Field<&LeftStretch::LeftMs, "b">, Field<&LeftStretch::EndMs, "e">>;
};

/// From one look at the clock to the next.
struct ClockStep {
  std::int64_t Now = 0;
  std::int64_t Moved = 0;   ///< by so much the clock has gone on
  std::int64_t Passed = 0;  ///< by so much the player's time runs down
  bool WasOff = false;      ///< so the clock may be wrong

  /// Somebody has set it, or may have.
  bool IsNewClock() const;
};

/// A stretch of time that is the player's own, by a clock that may be set: it runs down by the device's uptime. All
/// times are in milliseconds, moments since 1970.
struct RunningTime {
  bool Active = false;
  std::int64_t StartTimeStampMs = 0;  ///< moves on while it runs
  std::int64_t EndTimeStampMs = 0;
  std::int64_t UnspentMs = 0;              ///< of all that was given, without what ran down while the device was on
  std::vector<LeftStretch> LeftStretches;  ///< the last ones; they go on if the clock is back there

  /// Starts it, or lets it run longer.
  void AddTime(std::int64_t now, std::int64_t milliseconds);
  /// Lets it run down, or out. True if that is to be saved.
  bool FollowClock(const ClockStep& step);

 private:
  void TakeBack(std::int64_t now);
};

}  // namespace quillon
