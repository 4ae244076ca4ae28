/*
 * Plays a game into a pause and reads back the reminders it leaves on the disk, to pin their
 * number, order, wall-clock times and texts. PlanAfterPause turns that file into one line for each
 * reminder, which two tests compare over dates and time zones. The last test needs no player: it
 * hands a schedule to NotificationManager and checks the planned moments in UTC.
 */
#include <gtest/gtest.h>

#include "data/Game.h"
#include "data/records/RewardMechanicEntity.h"
#include "engine/system/Files.h"
#include "playtest/Player.h"
#include "services/StandIns.h"
#include "services/notifications/NotificationManager.h"
#include "support/GameTest.h"

namespace quillon {
namespace {

/// The plan as a pause leaves it on the disk: "100 2027-01-06 11:00 Title".
Lines PlanAfterPause(Player& player) {
  player.Away(1);
  player.Wait(0.5);
  const JsonValue file =
      FromJson<JsonValue>(ReadWholeFile(player.DataFolder() / LocalNotifications::FileName).value()).value();
  Lines plan;
  for (const JsonValue& one : file["reminders"].Items()) {
    plan.push_back(JoinText(one["id"].Integer(), " ", one["at"].Text(), " ", one["title"].Text()));
  }
  return plan;
}

TEST(RemindersTest, EachPausePlansThemAnew) {
  Player player({.Level = 9, .Date = "2027-01-05T10:00:00Z"});  // a Tuesday
  player.Idle();
  // A reference, so that both assignments below reach the player's record and not a copy.
  std::int64_t& giftBegan = player.Game().RewardMechanicEntity->DailyGift.CurrentStartTimeSecond;
  giftBegan = Time::Device().UtcMilliseconds() / 1000 - 86'400;

  Lines plan = PlanAfterPause(player);
  ASSERT_EQ(plan.size(), 25u);
  EXPECT_EQ(Lines(plan.begin(), plan.begin() + 5),
            (Lines{"100 2027-01-05 12:30 Your daily gift is here 🎁", "101 2027-01-06 11:00 Ready for a break? ☕🧁",
                   "102 2027-01-08 11:00 Can you beat the next level?", "103 2027-01-10 11:00 Your friends are waiting",
                   "104 2027-01-11 11:00 Time for a little break ☕🍰"}));
  // 16 entries and 28 days after 101 the same words return, again on a Wednesday. The plan goes by
  // id and not by date, so 124 in January comes after 117 in February.
  EXPECT_EQ(plan[17], "117 2027-02-03 11:00 Ready for a break? ☕🧁");
  EXPECT_TRUE(plan.back().starts_with("124 2027-01-12 18:30")) << "a week of evenings for the weekly competition";
  EXPECT_EQ(NotificationService().Planned().at(101).IntentData, R"({"Name":"Daily_6_1_2027"})");

  player.Away(3 * Player::Hour);  // the gift's hour has passed
  player.Wait(0.5);
  giftBegan = Time::Device().UtcMilliseconds() / 1000 - 86'400;  // home has begun a new day meanwhile
  plan = PlanAfterPause(player);
  // Without the gift's entry the ids close up: what was 101 is now 100.
  ASSERT_EQ(plan.size(), 24u);
  EXPECT_EQ(plan[0], "100 2027-01-06 11:00 Ready for a break? ☕🧁");
}

TEST(RemindersTest, WhatEndsForAllAtOnceIsToldAtAGoodHourEverywhere) {
  // The season ends at midnight UTC on the 24th: that is 18:00 on the 23rd at -6 and 14:00 at +14,
  // but night at 0 and -1, so these wait for 09:00. The week's limit is 23:00 UTC on the 10th: at
  // -6 that is 17:00, which comes before the usual 18:30 and replaces it.
  const struct {
    int Zone;
    const char *Season, *Week;
  } cases[] = {{0, "2027-01-24 09:00", "2027-01-10 18:30"},  {1, "2027-01-24 09:00", "2027-01-10 18:30"},
               {9, "2027-01-24 09:00", "2027-01-10 18:30"},  {14, "2027-01-24 14:00", "2027-01-10 18:30"},
               {-1, "2027-01-24 09:00", "2027-01-10 18:30"}, {-6, "2027-01-23 18:00", "2027-01-10 17:00"},
               {-8, "2027-01-23 16:00", "2027-01-10 15:00"}, {-11, "2027-01-23 13:00", "2027-01-10 12:00"}};
  for (const auto& [zone, season, week] : cases) {
    SCOPED_TRACE(zone);
    Player player({.Level = 16, .Date = "2027-01-05T10:00:00Z", .ZoneHours = zone});
    player.Idle();
    const Lines plan = PlanAfterPause(player);
    EXPECT_TRUE(plan.back().ends_with(JoinText(season, " 🌙 The season is over"))) << plan.back();
    auto isOfWeek = [&](const std::string& line) { return line.ends_with(JoinText(week, " The week is almost over")); };
    EXPECT_EQ(std::ranges::count_if(plan, isOfWeek), 1);
    EXPECT_EQ(std::ranges::count_if(plan, [](const std::string& line) { return line.find("season") != line.npos; }), 1);
  }
}

/// An hour ahead of UTC, and two from the tenth day on.
class SummerTimeClock : public HandClock {
 public:
  static constexpr std::int64_t Day = 86'400'000;
  SummerTimeClock() : HandClock(0) {}
  int ZoneMinutes(std::int64_t utc) const override { return utc < 10 * Day ? 60 : 120; }
};

TEST(RemindersTest, TheirHourIsThatOnTheWallWhenTheyAreDue) {
  const quillon::Run run({.Clock = std::make_shared<SummerTimeClock>()});
  NotificationSchedule schedule;
  schedule.Set("winter", {{}, {.Day = 3, .Hour = 9}});
  schedule.Set("summer", {{}, {.Day = 21, .Hour = 11}});
  schedule.Set("everywhere", {{.UseLocalTime = false}, {.Day = 21, .Hour = 11}});
  schedule.Set("winter", {{}, {.Day = 2, .Hour = 11}});
  NotificationManager::SetNotifications(schedule);

  std::vector<std::int64_t> hours;
  for (const auto& [id, one] : NotificationService().Planned()) hours.push_back(one.FireAt / 3'600'000);
  // Hours in UTC: 11 on the wall is 10 on day 2 and 9 on day 21, and stays 11 without local time.
  // Today's offset would give 10 for day 21. The second "winter" has replaced the first, so three
  // remain.
  EXPECT_EQ(hours, (std::vector<std::int64_t>{24 + 10, 20 * 24 + 9, 20 * 24 + 11}));
}

}  // namespace
}  // namespace quillon
