#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/ClassState.h"
#include "framework/utils/DateTime.h"

namespace quillon {

class Text;

/// The time as the game knows it, and time in words. Testers can move the game's clock, and the servers' as the game
/// sees it, without touching the device.
class UtilsDate {
 public:
  static constexpr std::string_view LastKnownTimeGame = "last_known_time_game";
  static constexpr std::string_view LastSessionDuration = "last_session_duration";

  static constexpr std::int64_t OneDayInMilliSeconds = 86'400'000;
  static constexpr std::int64_t OneDayInSeconds = 86'400;
  static constexpr std::int64_t OneHourInMilliSeconds = 3'600'000;
  static constexpr std::int64_t OneMonthInMilliSeconds = 2'629'800'000;  ///< nobody needs it
  /// What was noted as later than now by up to this is waited for: the player has travelled, or has set his clock back
  /// a little. By more, one of the two clocks was wrong.
  static constexpr std::int64_t MostClockSlipSeconds = 2 * OneDayInSeconds;

  static inline ClassState<std::int64_t> LocalDateOffsetSeconds;
  static inline ClassState<std::int64_t> RemoteDateOffsetSeconds;

  // Clocks. Times are counted from the start of 1970.
  /// The local offset counts only when it is positive.
  static std::int64_t CurrentMillisecondUtc(bool ignoreLocalOffset = false);
  static std::int64_t CurrentSecondUtc();
  /// What the clock on the player's wall shows, in whole seconds.
  static std::int64_t CurrentMillisecondLocal(bool ignoreLocalOffset = false);
  /// What it shows at a moment, and the moment at which it shows something, in milliseconds.
  static std::int64_t WallClockAt(std::int64_t utc);
  static std::int64_t MomentOnWallClock(std::int64_t reading);
  /// The game's clock when it last saved something; the present time if it never did.
  static std::int64_t GetLastKnownGameTime();
  /// As long as the last session was stored to be; 0 if it never was.
  static std::int64_t GetLastSessionDuration();

  // Dates.
  static DateTime UnixTimeStampToDateTime(std::int64_t unixTimeStamp);
  static std::int64_t ToLocalUnixTimestamp(const DateTime& dateTime);  ///< nothing in this game calls it
  /// Compares the dates as they stand, whatever zones they are meant in.
  static bool IsSameDay(const DateTime& day1, const DateTime& day2);
  /// -1 for more than the result can hold. Nothing in this game calls it.
  static std::int32_t SecondsBetween(const DateTime& lastSessionStart, const DateTime& lastSessionEnd);
  static bool IsDifferenceLessThanHours(std::int32_t hours, std::int64_t time);

  // Splitting a duration.
  struct HourMinuteSeconds {
    std::int64_t Hours, Minutes, Seconds;
  };
  struct DayHourMinuteSeconds {
    std::int64_t Days, Hours, Minutes, Seconds;
  };
  static HourMinuteSeconds GetHourMinuteSeconds(std::int64_t secondsInput);
  static DayHourMinuteSeconds GetDayHourMinuteSeconds(std::int64_t secondsInput);

  // Texts. What is over counts as 0.
  /// "01:02:03", "05:09" or "07".
  static std::string GetColonTimeText(double seconds);
  struct ColonTime {
    bool Align = false;          ///< a lone number goes to the middle, all else to the left
    bool KeepZeroDigit = false;  ///< "00:07"
    bool AddEmptyZero = false;   ///< "00:00:07"
  };
  static void SetColonTimeToText(Text& textMesh, double seconds, const ColonTime& form);
  /// "1d 5h" from a day on, "00:05:09" below.
  static std::string GetCountdownText(std::int64_t remainingTime);
  /// "1d", "5h", "9m" and "3s"; empty texts for zeros.
  static std::array<std::string, 4> GetDayHourMinuteSecondsTokenized(std::int64_t seconds);
  /// Nothing in this game calls it.
  static std::array<std::string, 3> GetHourMinuteSecondsTokenized(std::int64_t seconds);
  /// All four, each with a blank behind it.
  static std::string GetHourMinuteSecondsTokenizedString(std::int64_t seconds);
};

}  // namespace quillon
