#pragma once

namespace quillon {

struct NotificationSchedule;

/// Plans the reminders that the device shows while the game isn't running: all of them anew, whenever the game is
/// paused, in the language of that moment.
class NotificationScheduler {
 public:
  static void ScheduleNotifications();

 private:
  /// The next daily gift.
  static void ArrangeFeatureNotifications(NotificationSchedule& schedule);
  /// Four invitations a week, for a month.
  static void ArrangeDailyNotifications(NotificationSchedule& schedule);
  /// The weekly competition, each evening for a week.
  static void ArrangeLeaderboardNotifications(NotificationSchedule& schedule);
  /// The season's beginning and end.
  static void ArrangeSeasonPassGenericNotifs(NotificationSchedule& schedule);
};

}  // namespace quillon
