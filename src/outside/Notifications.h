#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <string>

namespace quillon {

/// A group of notifications that the player can switch off as one.
struct NotificationChannel {
  std::string Id;
  std::string Name;
  std::string Description;
  int Importance = 2;  ///< 2 low, 4 high
};

struct Notification {
  std::string Title;
  std::string Text;
  std::string Channel;
  std::string SmallIcon;
  std::string LargeIcon;
  std::int64_t FireAt = 0;  ///< in milliseconds UTC
  bool ShowsTimestamp = false;
  std::string IntentData;  ///< handed to the game when the notification starts it
};

enum class NotificationStatus : std::uint8_t { Unavailable, Unknown, Scheduled, Delivered };

enum class NotificationPermission : std::uint8_t {
  NotRequested,
  Allowed,
  Denied,
  DeniedForGood,
  Pending,
  Blocked,
};

/// The reminders that the device shows while the game is not running.
class Notifications {
 public:
  struct Launch {
    int Id = 0;
    quillon::Notification Notification;
  };

  virtual ~Notifications() = default;

  virtual void AddChannel(const NotificationChannel& channel) = 0;

  virtual void Send(int id, const Notification& notification) = 0;
  /// Replaces one that is still scheduled.
  virtual void Update(int id, const Notification& notification) = 0;
  virtual void Cancel(int id) = 0;
  virtual NotificationStatus Status(int id) const = 0;
  virtual void ClearScheduled() = 0;
  virtual void ClearShown() = 0;

  /// The one that started the game, if one did.
  virtual std::optional<Launch> StartedBy() const = 0;

  virtual NotificationPermission Permission() const = 0;
  /// Asks the player. The answer comes in a later frame, on the main thread.
  virtual void RequestPermission(std::function<void(NotificationPermission)> done) = 0;
};

}  // namespace quillon
