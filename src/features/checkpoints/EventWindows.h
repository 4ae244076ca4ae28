#pragma once
#include <cstdint>
#include <string>

namespace quillon {

/// The times at which an event runs: windows of one length, with gaps of one length between them. All in milliseconds.
struct EventWindows {
  std::int64_t First = 0;  ///< when the first one opens
  std::int64_t Duration = 0;
  std::int64_t Interval = 0;

  /// Whether the very moment of a window's end still belongs to it.
  enum class End : bool { Outside, Inside };
  /// Which one runs now, or else comes next, from 0. Without a period there is only the first.
  std::int64_t IndexAt(double now, End end) const;
  std::int64_t StartOf(std::int64_t index) const { return First + index * (Duration + Interval); }
  std::int64_t StartAt(double now) const { return StartOf(IndexAt(now, End::Inside)); }
};

/// Whole seconds until the end of a window, by the game's clock.
std::int64_t SecondsLeft(std::int64_t startMs, std::int64_t durationSeconds);
/// "2d4h" for more than a day, else "05:09" and the like.
std::string CountdownWords(std::int64_t seconds);

}  // namespace quillon
