#pragma once
#include <cstdint>
#include <string>

namespace quillon {

/// What the hour of a date and time means.
enum class DateTimeKind : std::uint8_t { Unspecified, Utc, Local };

/// A date and a time of day, as they stand on a calendar and a clock.
struct DateTime {
  int Year = 1970, Month = 1, Day = 1;
  int Hour = 0, Minute = 0, Second = 0, Millisecond = 0;
  DateTimeKind Kind = DateTimeKind::Unspecified;

  /// The reading of a clock that showed the first moment of 1970 so many milliseconds ago. Throws an out_of_range
  /// outside of the years 1 to 9999.
  static DateTime FromMilliseconds(std::int64_t milliseconds, DateTimeKind kind);
  /// The way back, whatever the kind.
  std::int64_t Milliseconds() const;
  /// "2025-03-05 11:00".
  std::string ToMinute() const;

  bool operator==(const DateTime&) const = default;
};

}  // namespace quillon
