#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Fields.h"
#include "framework/utils/DateTime.h"

namespace quillon {

/// What a reminder says.
struct NotificationItem {
  std::string Name;
  std::string Title;
  std::string Text;
  bool UseLocalTime = true;  ///< its time is that on the player's wall, and not UTC
};

/// A reminder with its moment.
struct NotificationItemScheduled {
  quillon::NotificationItem NotificationItem;
  DateTime ScheduleAt;
  std::string ChannelID = {};  ///< empty for the quiet one
};

/// What a reminder tells the game when it starts it.
struct NotificationIntentData {
  std::string Name;

  using Members = Fields<Field<&NotificationIntentData::Name>>;
  std::string ToString() const { return "Name: " + Name; }
};

/// Reminders by their keys, in the order in which they were first planned.
struct NotificationSchedule {
  std::vector<std::pair<std::string, NotificationItemScheduled>> Items;

  void Set(std::string key, NotificationItemScheduled item);
};

/// Hands reminders to the device, which shows them while the game isn't running. Only Android takes any.
class NotificationManager {
 public:
  static constexpr std::string_view LowPriorityChannelID = "quillonchannellow";
  static constexpr std::string_view HighPriorityChannelID = "quillonchannelhigh";

  static void Initialize();
  /// Those that are planned, and those that are shown.
  static void ClearAllNotifications();
  /// In the place of all others. What lies in the past is left out.
  static void SetNotifications(const NotificationSchedule& schedule);
};

}  // namespace quillon
