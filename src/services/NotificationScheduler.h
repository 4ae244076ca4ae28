#pragma once

namespace quillon {

/// Plans the reminders that the device shows while the game isn't running. It plans none yet.
class NotificationScheduler {
 public:
  static void ScheduleNotifications() {}
};

}  // namespace quillon
