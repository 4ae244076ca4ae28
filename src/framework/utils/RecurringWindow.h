#pragma once
#include <cstdint>

// When seasons, offers and events run. Each counts in the unit of its own clock, seconds or milliseconds.
namespace quillon {

/// One stretch of time. Its end doesn't belong to it.
struct TimeWindow {
  std::int64_t Start = 0;
  std::int64_t End = 0;

  constexpr bool Holds(double now) const { return double(Start) <= now && now < double(End); }
  /// Of one that counts in milliseconds.
  constexpr double SecondsLeft(double nowMs) const { return (double(End) - nowMs) / 1000; }
  bool operator==(const TimeWindow&) const = default;
};

/// A stretch of time that comes again and again, with pauses of one length between. Without a period there is only the
/// first.
struct RecurringWindow {
  std::int64_t FirstStart = 0;
  std::int64_t Duration = 0;
  std::int64_t Pause = 0;

  /// Whether the very moment of a window's end still belongs to it.
  enum class End : bool { Outside, Inside };

  /// Which one runs now, or else comes next, from 0.
  constexpr std::int64_t IndexAt(double now, End end) const {
    const std::int64_t period = Duration + Pause;
    const double late = now - double(FirstStart + Duration);
    if (period <= 0 || late < 0) return 0;
    const std::int64_t whole = std::int64_t(late) / period;
    return end == End::Inside && double(whole * period) == late ? whole : whole + 1;
  }
  constexpr std::int64_t StartOf(std::int64_t index) const { return FirstStart + index * (Duration + Pause); }
  constexpr std::int64_t StartAt(double now, End end) const { return StartOf(IndexAt(now, end)); }
};

}  // namespace quillon
