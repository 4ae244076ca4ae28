#pragma once
#include <chrono>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Fields.h"

// The calendar of the daily challenge, without its pictures. Its days are those of the servers' clock, read as UTC.
namespace quillon {

using CalendarDay = std::chrono::year_month_day;
using CalendarMonth = std::chrono::year_month;

CalendarDay DayOf(std::int64_t unixSeconds);
/// Of its first moment.
std::int64_t UnixSecondsOf(CalendarDay day);
inline CalendarMonth MonthOf(CalendarDay day) { return day.year() / day.month(); }
std::int32_t DaysIn(CalendarMonth month);
/// Seconds since 1970; none until a server has told them.
std::optional<std::int64_t> ServerSeconds();

/// The day in a cell of the month's sheet, whose rows begin with Sunday; none for an empty cell.
std::optional<CalendarDay> DayInCell(CalendarMonth month, std::int32_t cell);
/// The latest one from `first` to `last` that isn't completed.
std::optional<CalendarDay> FindFirstNonCompletedDay(CalendarDay first, CalendarDay last,
                                                    const std::function<bool(CalendarDay)>& isCompleted);

/// Where the first chest stands on the bar, whichever day it is for.
inline constexpr float MinSliderValue = 0.493f;
/// How full the bar is, from 0 to 100.
std::int32_t CalculateSliderValue(std::int32_t completed, std::int32_t firstChest, std::int32_t daysInMonth);

/// How dates are written in a culture, as they stand at the beginning of a line.
struct Culture {
  std::string Name;
  std::vector<std::string> Months;
  std::vector<std::string> Weekdays;  ///< short, from Monday on
  std::string MonthAndYear;           ///< with "{month}" and "{year}"
  using Members =
      Fields<Field<&Culture::Name>, Field<&Culture::Months>, Field<&Culture::Weekdays>, Field<&Culture::MonthAndYear>>;

  /// The one that the player's language names; the first one for a name that isn't known.
  static const Culture& OfPlayer();
  std::string Heading(CalendarMonth month) const;
};

}  // namespace quillon
