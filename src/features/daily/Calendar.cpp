/*
 * Does the date arithmetic of the daily challenge and finds the words for its dates. Moments in
 * seconds become calendar days and back, and the other functions work on whole days and months, so
 * that time of day plays no part in comparisons. Nothing here keeps state; the server's time and
 * the cultures are looked up at each call.
 */
#include "features/daily/Calendar.h"

#include <algorithm>
#include <cmath>

#include "app/Localizer.h"
#include "data/records/DailyChallengeEntity.h"
#include "engine/scene/Assets.h"

namespace quillon {

CalendarDay DayOf(std::int64_t unixSeconds) {
  // Rounds down, not towards zero: 86399 is still 1 January 1970, and -1 is the day before.
  return std::chrono::floor<std::chrono::days>(std::chrono::sys_seconds(std::chrono::seconds(unixSeconds)));
}

std::int64_t UnixSecondsOf(CalendarDay day) {
  return std::chrono::sys_seconds(std::chrono::sys_days(day)).time_since_epoch().count();
}

std::int32_t DaysIn(CalendarMonth month) { return std::int32_t(unsigned((month / std::chrono::last).day())); }

std::optional<std::int64_t> ServerSeconds() {
  // The remote time is in milliseconds. A missing time and a time of 0 both come out as none.
  const std::int64_t seconds = DailyChallengeEntity::GetRemoteTime().value_or(0) / 1000;
  return seconds != 0 ? std::optional(seconds) : std::nullopt;
}

std::optional<CalendarDay> DayInCell(CalendarMonth month, std::int32_t cell) {
  // March 2027 begins on a Monday, which is 1 here, so cell 0 gives day 0 and is empty, cell 1 is
  // the 1st and cell 31 the 31st.
  const std::int32_t day = cell + 1 - std::int32_t(std::chrono::weekday(month / 1).c_encoding());
  if (day < 1 || day > DaysIn(month)) return {};
  return month / day;
}

std::optional<CalendarDay> FindFirstNonCompletedDay(CalendarDay first, CalendarDay last,
                                                    const std::function<bool(CalendarDay)>& isCompleted) {
  // Walks back from the end, both ends included. If first lies after last, the loop doesn't run
  // and the answer is none.
  for (std::chrono::sys_days day = last; day >= std::chrono::sys_days(first); day -= std::chrono::days(1)) {
    if (!isCompleted(day)) return day;
  }
  return {};
}

std::int32_t CalculateSliderValue(std::int32_t completed, std::int32_t firstChest, std::int32_t daysInMonth) {
  if (completed <= 0) return 0;
  // The bar has two straight stretches that meet at the first chest. With that chest at 10 in a
  // month of 30 days, 5 days give 25, 10 give 49, 20 give 75 and 30 give 100.
  const float share = completed <= firstChest
                          ? float(completed) / float(firstChest) * MinSliderValue
                          : MinSliderValue + float(completed - firstChest) / float(daysInMonth - firstChest) * 0.507f;
  return std::int32_t(std::clamp(std::nearbyint(share * 100), 0.f, 100.f));
}

namespace {

struct Cultures {
  std::vector<Culture> All;
  using Members = Fields<Field<&Cultures::All>>;
};

}  // namespace

const Culture& Culture::OfPlayer() {
  const std::vector<Culture>& all = Assets::Find<Cultures>("Cultures")->All;
  const auto named = std::ranges::find(all, Localizer::GetLocalizedString("key_culture"), &Culture::Name);
  return named != all.end() ? *named : all.at(0);
}

std::string Culture::Heading(CalendarMonth month) const {
  std::string heading = MonthAndYear;
  const auto fill = [&](std::string_view gap, const std::string& words) {
    // A text without this gap is left as it is, so a culture may omit the month or the year.
    if (const std::size_t at = heading.find(gap); at != heading.npos) heading.replace(at, gap.size(), words);
  };
  fill("{month}", Months.at(unsigned(month.month()) - 1));
  fill("{year}", std::to_string(int(month.year())));
  return heading;
}

}  // namespace quillon
