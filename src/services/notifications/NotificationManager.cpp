/*
 * Sets up the device's notification channels and replaces whatever is scheduled with the game's
 * current schedule. Initialize creates the channels and clears old notifications; SetNotifications
 * clears again and then sends the items that still lie ahead. Channels and scheduling are for
 * Android only, while clearing runs on each supported platform.
 */
#include "services/notifications/NotificationManager.h"

#include <algorithm>

#include "engine/core/EnumNames.h"
#include "engine/core/Time.h"
#include "engine/core/json/Json.h"
#include "framework/core/LogManager.h"
#include "framework/utils/UtilsDate.h"
#include "framework/utils/UtilsGeneral.h"
#include "outside/Notifications.h"
#include "outside/OutsideServices.h"

namespace quillon {

// Replacing an item keeps its place in the list, and so its turn when SetNotifications hands out
// ids.
void NotificationSchedule::Set(std::string key, NotificationItemScheduled item) {
  const auto known = std::ranges::find(Items, key, &decltype(Items)::value_type::first);
  if (known != Items.end()) {
    known->second = std::move(item);
  } else {
    Items.emplace_back(std::move(key), std::move(item));
  }
}

void NotificationManager::Initialize() {
  LogManager::Log("Notification manager initialized");
  if (!UtilsGeneral::IsDeviceAndroid()) return ClearAllNotifications();
  Notifications& device = *OutsideServices::Current().Notifications;
  device.AddChannel({.Id = std::string(LowPriorityChannelID),
                     .Name = "General Notifications",
                     .Description = "Default notifications for the game",
                     .Importance = 2});
  device.AddChannel({.Id = std::string(HighPriorityChannelID),
                     .Name = "Informative Notifications",
                     .Description = "Informative notifications for the game",
                     .Importance = 4});
  // Used only for the log. It is read before the notifications are cleared below.
  if (const std::optional<Notifications::Launch> launch = device.StartedBy()) {
    const Notification& one = launch->Notification;
    LogManager::Log("Notification received : ", launch->Id, " ", one.Title, " ", one.Text, " ", one.Channel, " ",
                    one.IntentData);
    const auto intent = one.IntentData.empty() ? std::nullopt : FromJson<NotificationIntentData>(one.IntentData);
    if (intent) LogManager::Log("Notification Intent Data: ", intent->ToString());
  }
  ClearAllNotifications();
  // The answer isn't used, so nothing here waits for it or depends on it.
  device.RequestPermission([](NotificationPermission) {});
}

void NotificationManager::ClearAllNotifications() {
  if (!UtilsGeneral::IsSupportedPlatform()) return;
  // A standard exception from the device ends in a warning, so that Initialize and
  // SetNotifications can go on.
  try {
    Notifications& device = *OutsideServices::Current().Notifications;
    device.ClearScheduled();
    device.ClearShown();
  } catch (const std::exception& error) {
    LogManager::LogWarning("Exception while clearing all notifications ", error.what());
  }
}

/// In milliseconds UTC.
static std::int64_t FireTime(const NotificationItemScheduled& item) {
  // The same reading of 9:00 means nine on the device's clock with UseLocalTime, and nine UTC
  // without it.
  const std::int64_t reading = item.ScheduleAt.Milliseconds();
  return item.NotificationItem.UseLocalTime ? UtilsDate::MomentOnWallClock(reading) : reading;
}

void NotificationManager::SetNotifications(const NotificationSchedule& schedule) {
  // Runs before the platform check, so other supported platforms lose their old notifications but
  // get no new ones.
  ClearAllNotifications();
  if (!UtilsGeneral::IsDeviceAndroid()) return;
  Notifications& device = *OutsideServices::Current().Notifications;
  // Ids count up from 100 and a skipped item uses none: if the first of three is already past, the
  // others get 100 and 101.
  int id = 100;
  for (const auto& [key, scheduled] : schedule.Items) {
    const NotificationItem& item = scheduled.NotificationItem;
    const Notification notification{
        .Title = item.Title,
        .Text = item.Text,
        .Channel = scheduled.ChannelID.empty() ? std::string(LowPriorityChannelID) : scheduled.ChannelID,
        .SmallIcon = "smallicon",
        .LargeIcon = "largeicon",
        .FireAt = FireTime(scheduled),
        .ShowsTimestamp = true,
        .IntentData = ToJson(NotificationIntentData{item.Name})};
    // Compares real moments, after FireTime has converted a local reading.
    if (notification.FireAt <= Time::Device().UtcMilliseconds()) continue;

    // A delivered one is cancelled and then sent anew, a scheduled one is updated in place. With
    // Unavailable nothing is sent, though the id is still used up and the line logged.
    const NotificationStatus status = device.Status(id);
    if (status == NotificationStatus::Delivered) device.Cancel(id);
    if (status == NotificationStatus::Scheduled) {
      device.Update(id, notification);
    } else if (status != NotificationStatus::Unavailable) {
      device.Send(id, notification);
    }
    // The log shows the reading as it was scheduled, not converted to UTC, with minutes padded to
    // two digits as in 9:05.
    const DateTime& at = scheduled.ScheduleAt;
    LogManager::Log("Notification set Android: ", id, " Status: ", EnumName(status), " ", item.Name, " Date: ", at.Year,
                    "-", at.Month, "-", at.Day, " ", at.Hour, at.Minute < 10 ? ":0" : ":", at.Minute);
    ++id;
  }
}

}  // namespace quillon
