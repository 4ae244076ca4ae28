/*
 * Tells the game's time, converts between UTC and the wall clock, and puts durations into words.
 * The current time comes from CurrentMillisecondUtc, which adds the shared LocalDateOffsetSeconds
 * to the device's clock, so a moved clock reaches whatever is built on it. Durations are first
 * split into parts and then joined, either with colons or with localized units. Clocks count in
 * milliseconds unless their name says seconds, while the splitting functions take seconds.
 */
#include "framework/utils/UtilsDate.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "app/Localizer.h"
#include "engine/Run.h"
#include "engine/core/ParseNumber.h"
#include "engine/core/Time.h"
#include "engine/system/Preferences.h"
#include "engine/ui/Text.h"
#include "framework/core/LogManager.h"

namespace quillon {

// Clocks.

std::int64_t UtilsDate::CurrentMillisecondUtc(bool ignoreLocalOffset) {
  const std::int64_t now = Time::Device().UtcMilliseconds();
  // A negative offset counts as 0, so the game's clock is never behind the device's; an offset of
  // 90 adds 90,000 ms.
  return ignoreLocalOffset ? now : now + std::max<std::int64_t>(0, *LocalDateOffsetSeconds) * 1000;
}

std::int64_t UtilsDate::CurrentSecondUtc() { return CurrentMillisecondUtc() / 1000; }

std::int64_t UtilsDate::CurrentMillisecondLocal(bool ignoreLocalOffset) {
  // Dividing and multiplying cuts the milliseconds: 1,234,567 becomes 1,234,000. The zone adds
  // whole minutes, so the result stays in whole seconds.
  return WallClockAt(CurrentMillisecondUtc(ignoreLocalOffset) / 1000 * 1000);
}

static std::int64_t LeadOfWallClock(std::int64_t utc) { return Time::Device().ZoneMinutes(utc) * std::int64_t(60'000); }

std::int64_t UtilsDate::WallClockAt(std::int64_t utc) { return utc + LeadOfWallClock(utc); }

std::int64_t UtilsDate::MomentOnWallClock(std::int64_t reading) {
  // Close to a change of the clocks, the first guess may fall on its other side.
  const std::int64_t guess = reading - LeadOfWallClock(reading);
  // The lead depends on the moment, which isn't known yet, so the reading first stands in for it.
  // Say the lead grows from one to two hours at 01:00 UTC and the wall shows 01:30: the guess
  // takes off two hours and gives 23:30 the day before, where the lead is one hour, and the result
  // is 00:30 UTC.
  return reading - LeadOfWallClock(guess);
}

static std::int64_t ReadNumber(std::string_view key, std::int64_t otherwise) {
  if (!Run::Current().Preferences().HasKey(key)) return otherwise;
  const std::string text = Run::Current().Preferences().GetString(key);
  if (const auto number = ParseNumber<std::int64_t>(text)) return *number;
  LogManager::LogWarning("\"", text.substr(0, 50), "\" is no number for ", key);
  return otherwise;
}

std::int64_t UtilsDate::GetLastKnownGameTime() { return ReadNumber(LastKnownTimeGame, CurrentMillisecondUtc()); }
std::int64_t UtilsDate::GetLastSessionDuration() { return ReadNumber(LastSessionDuration, 0); }

// Dates.

DateTime UtilsDate::UnixTimeStampToDateTime(std::int64_t unixTimeStamp) {
  // Beyond this many seconds, the multiplication by 1000 would overflow.
  constexpr std::int64_t most = std::numeric_limits<std::int64_t>::max() / 1000;
  return DateTime::FromMilliseconds(std::clamp(unixTimeStamp, -most, most) * 1000, DateTimeKind::Utc);
}

std::int64_t UtilsDate::ToLocalUnixTimestamp(const DateTime& dateTime) {
  const std::int64_t reading = dateTime.Milliseconds();
  // Only a local date needs its zone taken off; other kinds are read as UTC already.
  return (dateTime.Kind == DateTimeKind::Local ? MomentOnWallClock(reading) : reading) / 1000;
}

bool UtilsDate::IsSameDay(const DateTime& day1, const DateTime& day2) {
  return day1.Day == day2.Day && day1.Month == day2.Month && day1.Year == day2.Year;
}

std::int32_t UtilsDate::SecondsBetween(const DateTime& lastSessionStart, const DateTime& lastSessionEnd) {
  const std::int64_t seconds = (lastSessionEnd.Milliseconds() - lastSessionStart.Milliseconds()) / 1000;
  // A value that changes when narrowed doesn't fit: 3,000,000,000 seconds give -1.
  return std::int32_t(seconds) == seconds ? std::int32_t(seconds) : -1;
}

bool UtilsDate::IsDifferenceLessThanHours(std::int32_t hours, std::int64_t time) {
  // A time still to come gives a negative difference and so counts as less, however far ahead it
  // is.
  return CurrentMillisecondUtc() - time < hours * OneHourInMilliSeconds;
}

UtilsDate::HourMinuteSeconds UtilsDate::GetHourMinuteSeconds(std::int64_t secondsInput) {
  return {secondsInput / 3600, secondsInput / 60 % 60, secondsInput % 60};
}

UtilsDate::DayHourMinuteSeconds UtilsDate::GetDayHourMinuteSeconds(std::int64_t secondsInput) {
  // 100,000 seconds are 1 day, 3 hours, 46 minutes and 40 seconds; GetHourMinuteSeconds, which has
  // no days, makes them 27 hours, 46 minutes and 40 seconds.
  return {secondsInput / 86'400, secondsInput / 3600 % 24, secondsInput / 60 % 60, secondsInput % 60};
}

// Texts.

/// Two digits at least.
static std::string Pad(std::int64_t part) { return JoinText(part < 10 ? "0" : "", part); }

/// The last parts of "hours:minutes:seconds", as many as are asked for.
static std::string JoinParts(const UtilsDate::HourMinuteSeconds& time, int parts) {
  // Parts that aren't asked for are dropped even if they aren't zero, so callers choose the count
  // by the largest part in use.
  std::string text = Pad(time.Seconds);
  if (parts > 1) text = JoinText(Pad(time.Minutes), ":", text);
  if (parts > 2) text = JoinText(Pad(time.Hours), ":", text);
  return text;
}

static UtilsDate::HourMinuteSeconds SplitRemaining(double seconds) {
  constexpr double most = 1e15;
  // The cap keeps the cast within 64 bits, as a larger double would be undefined there. With 0.0
  // as the first argument, std::max also turns a NaN into 0. Fractions are cut: 7.9 becomes 7.
  return UtilsDate::GetHourMinuteSeconds(std::int64_t(std::min(std::max(0.0, seconds), most)));
}

std::string UtilsDate::GetColonTimeText(double seconds) {
  const HourMinuteSeconds time = SplitRemaining(seconds);
  return JoinParts(time, time.Hours ? 3 : time.Minutes ? 2 : 1);
}

void UtilsDate::SetColonTimeToText(Text& textMesh, double seconds, const ColonTime& form) {
  const HourMinuteSeconds time = SplitRemaining(seconds);
  // The flags only set a least number of parts, and AddEmptyZero wins over KeepZeroDigit; 3,600
  // seconds show all three parts without either.
  const int parts = time.Hours || form.AddEmptyZero ? 3 : time.Minutes || form.KeepZeroDigit ? 2 : 1;
  if (form.Align) {
    textMesh.Horizontal = parts > 1 ? HorizontalAlign::Left : HorizontalAlign::Center;
    textMesh.Vertical = VerticalAlign::Middle;
  }
  textMesh.SetContent(JoinParts(time, parts));
}

static std::string Unit(std::int64_t part, std::string_view key) {
  return JoinText(part, Localizer::GetLocalizedString(key));
}

// Takes milliseconds, unlike the other texts. 86,399,999 still gives "23:59:59"; one more switches
// to days and hours, where minutes and seconds are left out.
std::string UtilsDate::GetCountdownText(std::int64_t remainingTime) {
  const std::int64_t seconds = std::max<std::int64_t>(0, remainingTime) / 1000;
  if (seconds < OneDayInSeconds) return JoinParts(GetHourMinuteSeconds(seconds), 3);
  const DayHourMinuteSeconds time = GetDayHourMinuteSeconds(seconds);
  return Localizer::GetLocalizedString("key_larger_unit_apart", Unit(time.Days, "key_days_d")) +
         Unit(time.Hours, "key_hours_h");
}

/// Nothing for nothing.
static std::string UnitIfAny(std::int64_t part, std::string_view key) { return part >= 1 ? Unit(part, key) : ""; }

std::array<std::string, 4> UtilsDate::GetDayHourMinuteSecondsTokenized(std::int64_t seconds) {
  const auto [days, hours, minutes, rest] = GetDayHourMinuteSeconds(seconds);
  return {UnitIfAny(days, "key_days_d"), UnitIfAny(hours, "key_hours_h"), UnitIfAny(minutes, "key_minutes_m"),
          UnitIfAny(rest, "key_seconds_s")};
}

std::array<std::string, 3> UtilsDate::GetHourMinuteSecondsTokenized(std::int64_t seconds) {
  const auto [hours, minutes, rest] = GetHourMinuteSeconds(seconds);
  return {UnitIfAny(hours, "key_hours_h"), UnitIfAny(minutes, "key_minutes_m"), UnitIfAny(rest, "key_seconds_s")};
}

std::string UtilsDate::GetHourMinuteSecondsTokenizedString(std::int64_t seconds) {
  std::string text;
  // Empty tokens add their blank too, so 3,603 seconds give a blank, "1h ", a blank and "3s ".
  for (const std::string& token : GetDayHourMinuteSecondsTokenized(seconds)) text += token + " ";
  return text;
}

}  // namespace quillon
