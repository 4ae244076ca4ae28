/*
 * Pins down how UtilsDate reads the clock, stored times and the calendar, and how it writes
 * durations as text. The tests steer the fixture's Clock, set in UTC milliseconds with its Zone in
 * minutes, so the expected numbers can be worked out by hand. Times reach the getters from that
 * clock or from strings saved through UtilsData, while the countdown tests pass durations straight
 * in.
 */
#include "app/Localizer.h"
#include "engine/scene/Object.h"
#include "engine/system/Files.h"
#include "engine/ui/Text.h"
#include "framework/utils/UtilsData.h"
#include "framework/utils/UtilsDate.h"
#include "framework/utils/UtilsTest.h"

namespace quillon {
namespace {

class UtilsDateTest : public UtilsTest {
 protected:
  UtilsDateTest() {
    // The expected unit texts take their letters from this file, so it is written before the
    // Localizer is initialised.
    WriteWholeFile(Folder / "texts/en/Main.json",
                   R"({"key_days_d":"d","key_hours_h":"h","key_minutes_m":"m","key_seconds_s":"s",
                       "key_larger_unit_apart":"{0} "})");
    Object::Make("Localizer").Add<Localizer>().Initialize();
  }
};

constexpr std::int64_t Now = 1'700'000'000'123;

}  // namespace

TEST_F(UtilsDateTest, TestersMoveTheClockForwardsOnly) {
  Clock->SetUtc(Now);
  Clock->Zone = 180;
  for (const auto& [offset, shift] : {std::pair(0, 0), {3600, 3'600'000}, {-3600, 0}}) {
    *UtilsDate::LocalDateOffsetSeconds = offset;
    EXPECT_EQ(UtilsDate::CurrentMillisecondUtc(), Now + shift) << offset;
    EXPECT_EQ(UtilsDate::CurrentMillisecondUtc(true), Now) << offset;
    EXPECT_EQ(UtilsDate::CurrentSecondUtc(), (Now + shift) / 1000) << offset;
    // Local time drops the milliseconds: 1'700'000'000 s plus 180 min × 60 is 1'700'010'800 s.
    // Passing true leaves the tester's offset out, so the answer is the same in each round.
    EXPECT_EQ(UtilsDate::CurrentMillisecondLocal(true), 1'700'010'800'000) << offset;
  }
}

TEST_F(UtilsDateTest, ReadsStoredTimes) {
  Clock->SetUtc(Now);
  const LogCapture log;
  for (const auto& [stored, known, duration] : {std::tuple("1234567890123", 1'234'567'890'123, 1'234'567'890'123),
                                                {"-5", -5, -5},
                                                {"", Now, 0},
                                                {"12x", Now, 0},
                                                {"99999999999999999999", Now, 0}}) {
    // Both getters read the same text but fall back differently when it is no 64-bit number: the
    // game time to the clock's now, the duration to 0.
    UtilsData::SaveString("last_known_time_game", stored);
    UtilsData::SaveString("last_session_duration", stored);
    EXPECT_EQ(UtilsDate::GetLastKnownGameTime(), known) << stored;
    EXPECT_EQ(UtilsDate::GetLastSessionDuration(), duration) << stored;
  }
  // Three rows can't be read and two getters try each, so 3 × 2 = 6 warnings.
  EXPECT_EQ(log.Warnings().size(), 6u) << log.Text();
}

TEST_F(UtilsDateTest, KnowsTheCalendar) {
  const DateTime leapDay{2024, 2, 29, 23, 59, 59, 0, DateTimeKind::Utc};
  EXPECT_EQ(UtilsDate::UnixTimeStampToDateTime(1'709'251'199), leapDay);
  // The last two are the final second of year 9999 and the first of year 1. One second past the
  // former throws below.
  for (const std::int64_t seconds : {0ll, -1ll, 1'709'251'199ll, 253'402'300'799ll, -62'135'596'800ll}) {
    EXPECT_EQ(UtilsDate::ToLocalUnixTimestamp(UtilsDate::UnixTimeStampToDateTime(seconds)), seconds);
  }
  EXPECT_THROW(UtilsDate::UnixTimeStampToDateTime(253'402'300'800), std::out_of_range);
  EXPECT_THROW(UtilsDate::UnixTimeStampToDateTime(std::numeric_limits<std::int64_t>::min()), std::out_of_range);

  Clock->Zone = 120;
  DateTime local = leapDay;
  local.Kind = DateTimeKind::Local;
  // A Local time is taken back to UTC by the zone, 120 min × 60 = 7200 s.
  EXPECT_EQ(UtilsDate::ToLocalUnixTimestamp(local), 1'709'251'199 - 7200);

  const DateTime next = UtilsDate::UnixTimeStampToDateTime(1'709'251'200);
  EXPECT_FALSE(UtilsDate::IsSameDay(leapDay, next));
  EXPECT_TRUE(UtilsDate::IsSameDay(leapDay, {2024, 2, 29}));
  EXPECT_FALSE(UtilsDate::IsSameDay({2024, 3, 1}, {2023, 3, 1}));
  EXPECT_EQ(UtilsDate::SecondsBetween(leapDay, next), 1);
  // The span is about 3.9 billion seconds, more than a signed 32-bit number holds, and the answer
  // is -1.
  EXPECT_EQ(UtilsDate::SecondsBetween({1900}, {2024}), -1);

  Clock->SetUtc(Now);
  EXPECT_TRUE(UtilsDate::IsDifferenceLessThanHours(24, Now - 86'399'999));
  EXPECT_FALSE(UtilsDate::IsDifferenceLessThanHours(24, Now - 86'400'000));
}

TEST_F(UtilsDateTest, CountsDownWithColons) {
  // Negative time shows as zero, fractions are dropped, and hours run on past a day: 360'000 s /
  // 3600 is 100 h.
  const struct {
    double Seconds;
    std::string Short, KeepZeroDigit, AddEmptyZero;
  } cases[] = {
      {0, "00", "00:00", "00:00:00"},
      {-3, "00", "00:00", "00:00:00"},
      {59.9, "59", "00:59", "00:00:59"},
      {60, "01:00", "01:00", "00:01:00"},
      {3599.9, "59:59", "59:59", "00:59:59"},
      {3600, "01:00:00", "01:00:00", "01:00:00"},
      {360'000, "100:00:00", "100:00:00", "100:00:00"},
  };
  Text& label = Object::Make("label").Add<Text>();
  // Resets the alignment first, so a check afterwards shows what this one call did to it.
  auto shown = [&](double seconds, const UtilsDate::ColonTime& form) {
    label.Horizontal = HorizontalAlign::Right;
    UtilsDate::SetColonTimeToText(label, seconds, form);
    return label.Content();
  };
  for (const auto& [seconds, brief, keepZeroDigit, addEmptyZero] : cases) {
    EXPECT_EQ(UtilsDate::GetColonTimeText(seconds), brief) << seconds;
    EXPECT_EQ(shown(seconds, {}), brief) << seconds;
    EXPECT_EQ(label.Horizontal, HorizontalAlign::Right);
    EXPECT_EQ(shown(seconds, {.Align = true}), brief) << seconds;
    EXPECT_EQ(label.Horizontal, brief.size() == 2 ? HorizontalAlign::Center : HorizontalAlign::Left) << seconds;
    EXPECT_EQ(shown(seconds, {.Align = true, .KeepZeroDigit = true}), keepZeroDigit) << seconds;
    EXPECT_EQ(label.Horizontal, HorizontalAlign::Left) << seconds;
    EXPECT_EQ(shown(seconds, {.AddEmptyZero = true}), addEmptyZero) << seconds;
  }
}

TEST_F(UtilsDateTest, CountsDownWithUnits) {
  // From a whole day on, colons give way to days and hours: 104'400'000 ms is 29 h, so 1d 5h.
  const std::pair<std::int64_t, std::string> countdowns[] = {
      {-1, "00:00:00"},         {0, "00:00:00"},       {309'000, "00:05:09"},  {36'000'000, "10:00:00"},
      {86'399'999, "23:59:59"}, {86'400'000, "1d 0h"}, {104'400'000, "1d 5h"},
  };
  for (const auto& [milliseconds, text] : countdowns) EXPECT_EQ(UtilsDate::GetCountdownText(milliseconds), text);

  EXPECT_EQ(UtilsDate::GetHourMinuteSecondsTokenizedString(90'061), "1d 1h 1m 1s ");
  // A part that is zero vanishes, but the space after it stays.
  EXPECT_EQ(UtilsDate::GetHourMinuteSecondsTokenizedString(3600), " 1h   ");
  EXPECT_EQ(UtilsDate::GetHourMinuteSecondsTokenized(90'061), (std::array<std::string, 3>{"25h", "1m", "1s"}));
}

}  // namespace quillon
