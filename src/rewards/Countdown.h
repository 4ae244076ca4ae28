#pragma once
#include <cstdint>
#include <string>

// How icons, popups and offers write the time that is left, and how long a reward lasts.
namespace quillon {

class Text;

/// Whole seconds until the end of an event's round, by the game's clock.
std::int64_t SecondsLeft(std::int64_t endMs);

/// "2d4h" for more than a day, else "03:59:59", "05:09" or "07".
std::string CountdownWords(double seconds);
/// The same with a clock that keeps its width: "00:00:07".
void ShowWideCountdown(Text& text, double seconds);

/// "1h 30m", "2h" or "45m".
std::string DurationText(std::int64_t minutes);

}  // namespace quillon
