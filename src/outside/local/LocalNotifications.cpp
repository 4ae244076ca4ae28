/*
 * Two maps hold the channels and the planned reminders, and each change to them asks WriteSoon to
 * bring the file up to date. What has become of a reminder isn't stored: Status works it out from
 * the clock, and Update, Clear and Describe rely on it. The file is only written here, not read
 * back.
 */
#include "outside/local/LocalNotifications.h"

#include "engine/Run.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Text.h"
#include "engine/core/json/Json.h"
#include "engine/system/Files.h"
#include "engine/system/Workers.h"
#include "framework/utils/UtilsDate.h"

namespace quillon {

LocalNotifications::LocalNotifications(Run& run)
    : StandIn(run.Answers()),
      PlayersAnswer(run.Settings().IsOn("notifications", true) ? NotificationPermission::Allowed
                                                               : NotificationPermission::Denied),
      run_(run) {}

void LocalNotifications::AddChannel(const NotificationChannel& channel) {
  Note("channel", channel.Id);
  channels_[channel.Id] = channel;
  WriteSoon();
}

void LocalNotifications::Send(int id, const Notification& notification) {
  planned_[id] = notification;
  WriteSoon();
}

// Replaces only what is still ahead; an unknown or already due id is left alone, and no write is
// asked for.
void LocalNotifications::Update(int id, const Notification& notification) {
  if (Status(id) == NotificationStatus::Scheduled) Send(id, notification);
}

void LocalNotifications::Cancel(int id) {
  planned_.erase(id);
  WriteSoon();
}

// A time equal to now counts as delivered. A due reminder stays in the map until Cancel or Clear
// takes it out.
NotificationStatus LocalNotifications::Status(int id) const {
  const auto found = planned_.find(id);
  if (found == planned_.end()) return NotificationStatus::Unknown;
  const bool isDue = found->second.FireAt <= Time::Device().UtcMilliseconds();
  return isDue ? NotificationStatus::Delivered : NotificationStatus::Scheduled;
}

void LocalNotifications::Clear(NotificationStatus status) {
  std::erase_if(planned_, [&](const auto& one) { return Status(one.first) == status; });
  WriteSoon();
}

void LocalNotifications::RequestPermission(std::function<void(NotificationPermission)> done) {
  Note("permission");
  Answer([this, done] { done(PlayersAnswer); });
}

// The file.

/// A plan is made in many calls, and written once behind the last. It goes by the workers, whom a pause waits for.
void LocalNotifications::WriteSoon() {
  // The folder is checked first, so that without one the flag stays false and a later call can
  // still write.
  if (run_.Files().DataFolder().empty() || std::exchange(isWriteDue_, true)) return;
  run_.Workers().Run([] {},
                     [this](std::future<void>) {
                       // Cleared before the maps are read, so a change after this point asks for a
                       // write of its own. Three calls to Send before this runs end in one write
                       // that has all three.
                       isWriteDue_ = false;
                       run_.Files().WriteSoon(FileName, Describe());
                     });
}

/// "2025-03-05 11:00" on the player's wall.
static std::string WallClockText(std::int64_t utc) {
  return DateTime::FromMilliseconds(UtilsDate::WallClockAt(utc), DateTimeKind::Local).ToMinute();
}

// The comma goes before each entry but the first, so none trails at the end.
static void AddLine(std::string& lines, JsonValue::MemberList members) {
  lines += JoinText(lines.empty() ? "" : ",", "\n    ", ToJson(JsonValue::Object(std::move(members))));
}

// States are those of the moment of writing. A reminder that falls due later still reads as
// scheduled in the file until another change rewrites it.
std::string LocalNotifications::Describe() const {
  std::string channels, reminders;
  for (const auto& [id, one] : channels_) {
    AddLine(channels,
            {{"id", id}, {"name", one.Name}, {"description", one.Description}, {"importance", one.Importance}});
  }
  for (const auto& [id, one] : planned_) {
    AddLine(reminders, {{"id", id},
                        {"at", WallClockText(one.FireAt)},
                        {"state", EnumName(Status(id))},
                        {"title", one.Title},
                        {"text", one.Text},
                        {"channel", one.Channel},
                        {"intent", one.IntentData}});
  }
  return JoinText("{\n  \"permission\": \"", EnumName(PlayersAnswer), "\",\n  \"channels\": [", channels,
                  "\n  ],\n  \"reminders\": [", reminders, "\n  ]\n}\n");
}

}  // namespace quillon
