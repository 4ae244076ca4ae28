/*
 * Converts between milliseconds since 1970 and calendar fields, by splitting off whole days and
 * reading the rest as a clock. No time zone is applied; the kind is only carried along.
 */
#include "framework/utils/DateTime.h"

#include <chrono>
#include <cstdio>
#include <stdexcept>

namespace quillon {

using namespace std::chrono;

// 64 bits wide, because the days since 1970 times this soon outgrow 32.
static constexpr std::int64_t MillisecondsADay = 86'400'000;

DateTime DateTime::FromMilliseconds(std::int64_t milliseconds, DateTimeKind kind) {
  constexpr sys_days first = year(1) / 1 / 1, end = year(10000) / 1 / 1;
  if (milliseconds < first.time_since_epoch().count() * MillisecondsADay ||
      milliseconds >= end.time_since_epoch().count() * MillisecondsADay)
    throw std::out_of_range("no calendar has this time");

  const sys_time<std::chrono::milliseconds> time{std::chrono::milliseconds(milliseconds)};
  // Rounds down, also before 1970: −1 falls on day −1, which leaves 23:59:59.999 of 1969-12-31.
  const sys_days day = floor<days>(time);
  const year_month_day date = day;
  const hh_mm_ss clock(time - day);
  return {int(date.year()),
          int(unsigned(date.month())),
          int(unsigned(date.day())),
          int(clock.hours().count()),
          int(clock.minutes().count()),
          int(clock.seconds().count()),
          int(clock.subseconds().count()),
          kind};
}

std::int64_t DateTime::Milliseconds() const {
  const sys_days day = year(Year) / Month / Day;
  // 2025-03-05 11:00 is day 20,152 plus 39,600,000 ms, so 1,741,172,400,000.
  return day.time_since_epoch().count() * MillisecondsADay + ((Hour * std::int64_t(60) + Minute) * 60 + Second) * 1000 +
         Millisecond;
}

std::string DateTime::ToMinute() const {
  char text[64];
  // Cuts seconds off without rounding.
  std::snprintf(text, sizeof text, "%04d-%02d-%02d %02d:%02d", Year, Month, Day, Hour, Minute);
  return text;
}

}  // namespace quillon
