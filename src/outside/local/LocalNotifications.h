#pragma once
#include <map>

#include "outside/Notifications.h"
#include "outside/StandIn.h"

namespace quillon {

class Run;

/// Nothing wakes a game on a desktop, so reminders are only planned: the plan is a file in the player's data folder
/// that anybody can read. The setting `notifications` answers the question for permission.
class LocalNotifications final : public Notifications, public StandIn {
 public:
  static constexpr std::string_view FileName = "outside/notifications.json";

  explicit LocalNotifications(Run& run);

  NotificationPermission PlayersAnswer;
  /// By their ids.
  const std::map<int, Notification>& Planned() const { return planned_; }

  void AddChannel(const NotificationChannel& channel) override;
  void Send(int id, const Notification& notification) override;
  void Update(int id, const Notification& notification) override;
  void Cancel(int id) override;
  NotificationStatus Status(int id) const override;
  void ClearScheduled() override { Clear(NotificationStatus::Scheduled); }
  void ClearShown() override { Clear(NotificationStatus::Delivered); }
  std::optional<Launch> StartedBy() const override { return std::nullopt; }
  NotificationPermission Permission() const override { return PlayersAnswer; }
  void RequestPermission(std::function<void(NotificationPermission)> done) override;

 private:
  void Clear(NotificationStatus status);
  void WriteSoon();
  std::string Describe() const;

  Run& run_;
  std::map<std::string, NotificationChannel> channels_;
  std::map<int, Notification> planned_;
  bool isWriteDue_ = false;
};

}  // namespace quillon
