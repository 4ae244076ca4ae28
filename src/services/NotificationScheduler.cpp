/*
 * Builds a fresh plan of reminders in one NotificationSchedule and hands it to NotificationManager
 * in a single call. ScheduleNotifications clears the old ones, then lets four steps add to the
 * same plan, and each of them returns without adding when a record or setting it needs is missing.
 * Days are whole numbers since 1970, which TimeOn turns into wall-clock times; the other helpers
 * choose the wording and move hours that don't suit.
 */
#include "services/NotificationScheduler.h"

#include <optional>

#include "app/Localizer.h"
#include "config/RemoteValues.h"
#include "config/models/events/VeskSeasonPassConfig.h"
#include "config/models/rewards/VeskGiftConfigs.h"
#include "data/Game.h"
#include "data/assets/MainAssetHolder.h"
#include "data/assets/SeasonPassSeasonContent.h"
#include "data/records/LeaderboardEntity.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/shop/ActiveSeason.h"
#include "engine/core/Time.h"
#include "framework/core/LogManager.h"
#include "framework/utils/UtilsDate.h"
#include "services/notifications/NotificationManager.h"

namespace quillon {
namespace {

/// Days are counted from the first of 1970, a Thursday.
using Day = std::int64_t;
// The order is that of day % 7 and must not change: day 0 gives Thursday, day 4 gives Monday.
// CompetitionNews also uses these values as indexes into its table.
enum Weekday { Thursday, Friday, Saturday, Sunday, Monday, Tuesday, Wednesday };

Day Today() { return UtilsDate::CurrentMillisecondLocal(/*ignoreLocalOffset=*/true) / UtilsDate::OneDayInMilliSeconds; }
Weekday WeekdayOf(Day day) { return Weekday(day % 7); }

// Builds a reading of the wall clock, not a moment in UTC: day 1 at 11:00 becomes (24 + 11) * 60 *
// 60,000 = 126,000,000 milliseconds, marked Local.
DateTime TimeOn(Day day, int hour, int minute) {
  return DateTime::FromMilliseconds(((day * 24 + hour) * 60 + minute) * 60'000, DateTimeKind::Local);
}

/// The week ends at midnight UTC for all, which in the west is Sunday's afternoon. An hour is left to win it.
DateTime EveningOf(Day day) {
  const DateTime evening = TimeOn(day, 18, 30);
  // At UTC-8 the week ends at 16:00 on Sunday by the wall, so 15:00 replaces 18:30. At UTC+2 it
  // ends at 02:00 on Monday; an hour before that is still later than 18:30, and the evening stays.
  const std::int64_t lastHour =
      UtilsDate::WallClockAt((day + 1) * UtilsDate::OneDayInMilliSeconds) - UtilsDate::OneHourInMilliSeconds;
  if (WeekdayOf(day) != Sunday || evening.Milliseconds() <= lastHour) return evening;
  return DateTime::FromMilliseconds(lastHour, DateTimeKind::Local);
}

/// Nobody is to be woken: what happens at night is told in the morning.
std::int64_t ByDay(std::int64_t reading) {
  const DateTime at = DateTime::FromMilliseconds(reading, DateTimeKind::Local);
  constexpr int morning = 9, night = 22;
  // 09:00 itself and 21:59 pass unchanged. From 22:00 the comparison below adds 1 to the day, so
  // 22:15 moves to 09:00 tomorrow, while 03:00 adds 0 and moves to 09:00 the same day.
  if (at.Hour >= morning && at.Hour < night) return reading;
  return TimeOn(reading / UtilsDate::OneDayInMilliSeconds + (at.Hour >= night), morning, 0).Milliseconds();
}

struct Wording {
  std::string Title, Text;
};

std::string Say(std::string_view key) { return Localizer::GetLocalizedString(key); }

/// Named by its date: "Daily_5_3_2025".
void PlanDated(NotificationSchedule& schedule, std::string_view kind, const DateTime& at, Wording wording) {
  const std::string name = JoinText(kind, "_", at.Day, "_", at.Month, "_", at.Year);
  schedule.Set(name, {{.Name = name, .Title = std::move(wording.Title), .Text = std::move(wording.Text)}, at});
}

std::optional<Wording> Invitation(Weekday day, GameName game) {
  switch (day) {
    case Monday:
      return Wording{Say("key_notif_break") + " ☕🍰", Say("key_notif_comeandplay")};
    case Wednesday:
      return Wording{Say("key_notif_ready_break") + " ☕🧁",
                     Say(game == GameName::Brastow ? "key_notif_lets_play_brastow" : "key_notif_lets_play")};
    case Friday:
      return Wording{Say("key_notif_beat_levels"), Say("key_notif_comeandplay") + " 🔥🔥🔥"};
    case Sunday:
      return Wording{Say("key_notif_clients_wait"), Say("key_notif_perfect_makeover") + " 👩🦰👩🦱👩"};
    default:
      return std::nullopt;
  }
}

Wording CompetitionNews(Weekday day) {
  // Indexed by Weekday, so the keys must stay in step with that enum: Sunday is 3 and takes
  // key_notif_over, Monday is 4 and takes key_notif_join. The title's key is the same with _title
  // added.
  constexpr const char* keysFromThursday[] = {"key_notif_crush", "key_notif_close", "key_notif_time", "key_notif_over",
                                              "key_notif_join",  "key_notif_play",  "key_notif_pass"};
  return {Say(JoinText(keysFromThursday[day], "_title")), Say(keysFromThursday[day])};
}

/// Empty if the text is missing. The season's sign stands before it, the same in every language.
std::string SeasonText(std::string_view key, const std::vector<std::string>& signs, std::size_t index) {
  const std::string text = Localizer::GetLocalizedStringSkipTester("SeasonPassGenericStrings", key);
  if (IsBlank(text)) return "";
  return index < signs.size() && !IsBlank(signs[index]) ? signs[index] + " " + text : text;
}

}  // namespace

void NotificationScheduler::ScheduleNotifications() {
  // This test comes before the clearing, so without loaded texts the reminders already planned
  // stay as they are.
  if (!*Localizer::Initialized) return;
  try {
    NotificationManager::ClearAllNotifications();
    NotificationSchedule schedule;
    ArrangeFeatureNotifications(schedule);
    ArrangeDailyNotifications(schedule);
    ArrangeLeaderboardNotifications(schedule);
    ArrangeSeasonPassGenericNotifs(schedule);
    NotificationManager::SetNotifications(schedule);
    LogManager::Log("Notifications scheduled. Total count: ", schedule.Items.size());
  } catch (const std::exception& error) {
    LogManager::LogWarning("Notifications schedule fail. Total count: ", error.what());
  }
}

void NotificationScheduler::ArrangeFeatureNotifications(NotificationSchedule& schedule) {
  const Game& game = PlayedGame();
  const auto config = Remote<VeskDailyGiftConfig>();
  if (!game.RewardMechanicEntity || !game.UserEntity || !config) return;
  // Rounds the gift's start down to its day and takes the next: a start anywhere in day 20,000
  // gives day 20,001 and a reminder at 12:30.
  const Day next = game.RewardMechanicEntity->DailyGift.CurrentStartTimeSecond / UtilsDate::OneDayInSeconds + 1;
  if (game.UserEntity->Level < config->ShowLevel || Today() > next) return;
  schedule.Set("Calendar", {{.Name = "Calendar",
                             .Title = Say("key_notif_calendar_reward") + " 🎁",
                             .Text = Say("key_notif_claim_now") + " 📅"},
                            TimeOn(next, 12, 30)});
}

void NotificationScheduler::ArrangeDailyNotifications(NotificationSchedule& schedule) {
  const auto assets = MainAssetHolder::GetMainAssetHolder();
  if (!assets) return;
  // Starts tomorrow. Thirty days are four weeks and two days, so 16 invitations and one more, or
  // two more when the odd days are Sunday and Monday.
  for (Day today = Today(), day = today + 1; day <= today + 30; ++day) {
    const std::optional<Wording> wording = Invitation(WeekdayOf(day), assets->GetGameName());
    if (wording) PlanDated(schedule, "Daily", TimeOn(day, 11, 0), *wording);
  }
}

void NotificationScheduler::ArrangeLeaderboardNotifications(NotificationSchedule& schedule) {
  const Game& game = PlayedGame();
  if (!game.LeaderboardEntity || !game.LeaderboardEntity->IsWeeklyActive()) return;
  for (Day today = Today(), day = today + 1; day <= today + 7; ++day) {
    PlanDated(schedule, "Leaderboard", EveningOf(day), CompetitionNews(WeekdayOf(day)));
  }
}

void NotificationScheduler::ArrangeSeasonPassGenericNotifs(NotificationSchedule& schedule) {
  const Game& game = PlayedGame();
  const ActiveSeason* season = game.ActiveSeason.get();
  if (!season || !season->Available || !season->ActiveSeasonJsonData) return;
  const auto& progress = season->SeasonPassItemEntity;
  const auto config = Remote<VeskSeasonPassConfig>();
  if (!progress || progress->IsFinished || !config || !game.UserEntity) return;
  if (game.UserEntity->Level < config->UnlockLevel) return;

  const SeasonPassSeasonContent plain;
  const SeasonPassSeasonContent& content = season->ActiveSeasonContent ? *season->ActiveSeasonContent : plain;
  // The position in this table is also the index of the sign in the content's lists, so the start
  // must stay first and the end second.
  const std::tuple<const char*, std::int64_t, const char*, const char*> moments[] = {
      {"start", progress->StartSeconds, "key_notif_season_start_title", "key_notif_season_start_desc"},
      {"end", progress->EndSeconds, "key_notif_season_end_title", "key_notif_season_end_desc"}};
  for (std::size_t index = 0; index < std::size(moments); ++index) {
    const auto& [moment, seconds, titleKey, textKey] = moments[index];
    const NotificationItem item{.Name = "SeasonGeneric",
                                .Title = SeasonText(titleKey, content.DayNotifTitleEmojiUnicode, index),
                                .Text = SeasonText(textKey, content.DayNotifDescEmojiUnicode, index)};
    // The moment is compared in UTC, before it is turned into a wall reading; one that is past, or
    // lacks a title or text, is left out.
    if (item.Title.empty() || item.Text.empty() || seconds * 1000 <= Time::Device().UtcMilliseconds()) continue;
    // A season goes by the player's wall only if it is told to.
    const std::int64_t reading = config->UseLocalTime ? seconds * 1000 : UtilsDate::WallClockAt(seconds * 1000);
    // A start at 00:00 UTC reads 02:00 at UTC+2 and moves to 09:00. The moment's name is added to
    // the key because both items are called SeasonGeneric.
    schedule.Set(item.Name + moment, {item, DateTime::FromMilliseconds(ByDay(reading), DateTimeKind::Local)});
  }
}

}  // namespace quillon
