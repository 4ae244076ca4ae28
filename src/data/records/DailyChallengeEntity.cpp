/*
 * Tracks which days of the calendar were won, works out the level of a day, and gives the month's
 * chests. Won days are saved as one short text per month and parsed into `completedDays_` on first
 * use; a win updates both, and counts and chests are read from the parsed days. Levels come from
 * the days since the player's first challenge at the start, and from a repeating cycle after that.
 * What depends on the present day takes the servers' time, and copes with having none.
 */
#include "data/records/DailyChallengeEntity.h"

#include <algorithm>
#include <chrono>

#include "config/models/events/VeskDailyChallengeConfig.h"
#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "engine/core/ParseNumber.h"
#include "events/kinds/TriggerPrefix.h"
#include "framework/utils/UtilsDate.h"
#include "services/SDKController.h"

namespace quillon {

// The key of both the saved texts and the parsed days, so a change of its form would hide the days
// already saved. It takes the month first, unlike `DaysInMonth`.
static std::string KeyOfMonth(std::int32_t month, std::int32_t year) { return JoinText(month, "/", year); }

static std::int32_t DaysInMonth(std::int32_t year, std::int32_t month) {
  // The calendar library knows leap years: February 2024 gives 29.
  const std::chrono::year_month_day_last last{std::chrono::year(year),
                                              std::chrono::month_day_last(std::chrono::month(unsigned(month)))};
  return std::int32_t(unsigned(last.day()));
}

/// Days since 1970, rounded down before it too.
static std::int64_t DayNumber(std::int64_t seconds) {
  constexpr std::int64_t day = UtilsDate::OneDayInSeconds;
  // Division rounds toward zero, so a negative remainder takes one day more off: second -1 gives 0
  // - 1 = -1, the day before 1970 began.
  return seconds / day - (seconds % day < 0);
}

// Days won.

DailyChallengeEntity::Days DailyChallengeEntity::ParseLevels(std::string_view text) {
  // A damaged record must not fill the memory.
  constexpr std::int32_t firstDay = 1, lastDay = 31;
  Days days;
  while (!text.empty()) {
    const std::string_view item = text.substr(0, text.find(','));
    // Takes the comma along with the item. The last item has none, and the smaller size keeps the
    // cut within the text.
    text.remove_prefix(std::min(item.size() + 1, text.size()));
    const std::size_t dash = item.find('-');
    const std::optional<std::int32_t> first = ParseNumber<std::int32_t>(item.substr(0, dash));
    const std::optional<std::int32_t> last =
        dash == item.npos ? first : ParseNumber<std::int32_t>(item.substr(dash + 1));
    if (!first || !last) continue;
    // Clamping keeps the loop to 31 steps at most: "0-99" gives days 1 to 31, and a reversed "5-3"
    // gives none.
    for (std::int32_t day = std::max(*first, firstDay); day <= std::min(*last, lastDay); day++) days.insert(day);
  }
  return days;
}

std::string DailyChallengeEntity::ConvertDailyChallengeListToString(const Days& days) {
  std::string text;
  for (auto day = days.begin(); day != days.end();) {
    const std::int32_t first = *day;
    // The set is sorted, so a run ends at the first gap, and the loop below leaves `day` at the
    // start of the next run. Days 1, 2, 3, 5 become "1-3,5".
    std::int32_t last = first;
    while (++day != days.end() && *day == last + 1) last++;
    if (!text.empty()) text += ',';
    text += first == last ? JoinText(first) : JoinText(first, "-", last);
  }
  return text;
}

void DailyChallengeEntity::LoadDailyChallengeDaysList() {
  completedDays_.emplace();
  for (const auto& [month, days] : CompletedDailyChallengeDays) (*completedDays_)[month] = ParseLevels(days);
}

const DailyChallengeEntity::DaysOfMonths& DailyChallengeEntity::GetCompletedDays() {
  if (!completedDays_) LoadDailyChallengeDaysList();
  return *completedDays_;
}

void DailyChallengeEntity::SaveDailyChallengeData() {
  for (const auto& [month, days] : GetCompletedDays())
    CompletedDailyChallengeDays[month] = ConvertDailyChallengeListToString(days);
}

bool DailyChallengeEntity::IsDailyChallengeDayCompleted(std::int32_t day, std::int32_t month, std::int32_t year) {
  const Days* days = GetCompletedDays().Find(KeyOfMonth(month, year));
  return days && days->contains(day);
}

void DailyChallengeEntity::CompletedDailyChallengeDay(std::int32_t day, std::int32_t month, std::int32_t year) {
  if (!completedDays_) LoadDailyChallengeDaysList();
  const std::string key = KeyOfMonth(month, year);
  // Creates the month on its first win. Winning a day again adds nothing to the set, and only this
  // month's text is written anew.
  Days& days = (*completedDays_)[key];
  days.insert(day);
  CompletedDailyChallengeDays[key] = ConvertDailyChallengeListToString(days);
  SaveManager::SaveUserEntity();
}

std::int32_t DailyChallengeEntity::GetCompletedDaysCount(std::int32_t year, std::int32_t month) {
  const Days* days = GetCompletedDays().Find(KeyOfMonth(month, year));
  const std::int32_t last = DaysInMonth(year, month);
  // Days past the month's end can stand in a saved text, as reading allows up to 31. Counting them
  // would keep the count from equalling the month's length, which `GiveReward` compares it with.
  return days ? std::int32_t(std::ranges::count_if(*days, [&](std::int32_t day) { return day <= last; })) : 0;
}

// The level of a day.

std::optional<DailyChallengeEntity::LevelOfDay> DailyChallengeEntity::CanCalculateDailyChallengeData(
    std::int64_t dayToOpen, Day day) {
  const auto config = VeskDailyChallengeConfig::GetConfig();
  if (!Game::Instance() || !config) return {};
  // Only today can have a level of the first days. An earlier day, or a today without such a
  // level, goes on to the cycle below.
  if (day == Day::Today) {
    if (auto daysBetween = CheckToGetFixedDailyChallengeLevel()) return LevelOfDay{*daysBetween + 1, 0};
  }
  // The first bundle is for the first days; all others come one after another, and then again.
  const std::int64_t size = config->DailyChallengeBundleSize;
  const std::int64_t levels = size * (std::int64_t(config->DailyChallengeBundles.size()) - 1);
  if (levels <= 0) return {};
  const std::int64_t days = DayNumber(dayToOpen) - DayNumber(config->StartTimeStampUnixSeconds);
  // The second remainder brings days before the start into range too. With 3 bundles of 7 there
  // are 14 levels: day 16 has place 2, level 10, bundle 1; day -1 has place 13, level 21, bundle
  // 2.
  const std::int64_t place = (days % levels + levels) % levels;
  return LevelOfDay{std::int32_t(place + size + 1), std::int32_t(place / size + 1)};
}

std::optional<std::int32_t> DailyChallengeEntity::CheckToGetFixedDailyChallengeLevel() {
  const Game& game = PlayedGame();
  const std::int64_t first = game.UserEntity ? game.UserEntity->FirstPlayedDailyChallengeDay : 0;
  // 0 means that no first day is noted yet, so the player is on his first day and gets level 1.
  if (first == 0) return 0;
  const std::optional<std::int64_t> now = GetRemoteTime();
  if (!now) return {};
  const std::int64_t days = DayNumber(*now / 1000) - DayNumber(first);
  // Noted on day 100, day 103 gives 3 and thus level 4; day 107 gives none, and the cycle takes
  // over.
  if (days < 0 || days >= FIXED_DAILY_CHALLENGE_DAY_COUNT) return {};
  return std::int32_t(days);
}

// Notes of days played.

std::optional<std::int64_t> DailyChallengeEntity::GetRemoteTime() {
  SDKController* services = SDKController::Instance();
  if (!services || !services->AnalyticsEntity || !services->AnalyticsEntity->CanGetRemoteTime) return {};
  return services->AnalyticsEntity->GetLastServerTime();
}

void DailyChallengeEntity::SetLastTryDailyChallengeDay(std::int64_t setTime) {
  const std::optional<std::int64_t> now = GetRemoteTime();
  if (setTime != 0) {
    LastTryDailyChallengeDay = setTime;
  } else if (now) {
    // Server time is in milliseconds, the notes in seconds. With neither a given time nor a
    // server's, the old note stays.
    LastTryDailyChallengeDay = *now / 1000;
  }
  SaveManager::SaveUserEntity();
}

void DailyChallengeEntity::SetFirstPlayedDailyChallengeDay(UserEntity* user, std::int32_t daysAgo) {
  const std::optional<std::int64_t> now = GetRemoteTime();
  if (!now || !user) return;
  // Moving the start back skips levels: with 2 days ago, today's fixed level is 3.
  user->FirstPlayedDailyChallengeDay = *now / 1000 - daysAgo * UtilsDate::OneDayInSeconds;
  SaveManager::SaveUserEntity();
}

void DailyChallengeEntity::SetLastPlayedDailyChallengeDay(UserEntity* user) {
  const std::optional<std::int64_t> now = GetRemoteTime();
  if (!now || !user) return;
  // A level that is won after midnight is still the old day's.
  const std::int64_t entered = LastEnteredDailyChallengeDay;
  // Compares whole days, not seconds, so entering and winning on the same day notes the time of
  // the win. 0 means that no day was entered in this run.
  const bool isNextDay = entered != 0 && DayNumber(entered) < DayNumber(*now / 1000);
  user->LastPlayedDailyChallengeDay = LastTryDailyChallengeDay = isNextDay ? entered : *now / 1000;
  SaveManager::SaveUserEntity();
}

DailyChallengeEntity::TodaysChallenge DailyChallengeEntity::IsCurrentDailyChallengeDay() const {
  const bool canGetRemoteTime = GetRemoteTime().has_value();
  return {.IsToday = canGetRemoteTime && CurrentDailyChallengeDay,
          .CanGetRemoteTime = canGetRemoteTime,
          .IsFirstWin = !LastEnteredDailyChallengeDayCompletedBefore};
}

// Chests of the calendar.

DailyChallengeEntity::ChestResult DailyChallengeEntity::GiveReward(std::int32_t month, std::int32_t year) {
  const auto config = VeskDailyChallengeConfig::GetConfig();
  const std::int32_t count = GetCompletedDaysCount(year, month);
  // Only an exact count earns a chest. Nothing here remembers one that was given, so call this
  // once, after the win has been added.
  if (!config || (count != config->FirstChestDayIndex && count != DaysInMonth(year, month))) return {};

  const bool isWholeMonth = config->FirstChestDayIndex < count;
  const std::size_t place = std::size_t(month - 1), chest = isWholeMonth ? 1 : 0;
  // A month of 0 wraps to a huge place and ends here too. The calendar is still shown, though no
  // chest is set up for this count.
  if (place >= config->Chests.size() || chest >= config->Chests[place].size()) return {.ReturnMeta = true};
  config->Chests[place][chest].Reward.AddRewardsToEntity(
      isWholeMonth ? TriggerPrefix::DailyChallengeComplete : TriggerPrefix::DailyChallenge15, /*isDelayed=*/true);
  return {.IsGiven = true, .ReturnMeta = true};
}

std::string DailyChallengeEntity::GetDailyChallengeParams() {
  const DateTime date = UtilsDate::UnixTimeStampToDateTime(LastEnteredDailyChallengeDay);
  // Packs the date into one number: 7 March 2025 becomes 20250307. Progress reads like "5_31",
  // days won and days in that month.
  const std::int32_t digits = date.Year * 10'000 + date.Month * 100 + date.Day;
  return JoinText(R"({"dc_date":")", digits, R"(","progress":")", GetCompletedDaysCount(date.Year, date.Month), "_",
                  DaysInMonth(date.Year, date.Month), R"("})");
}

}  // namespace quillon
