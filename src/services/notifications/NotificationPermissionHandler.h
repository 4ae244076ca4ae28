#pragma once
#include <cstdint>
#include <string_view>

#include "engine/core/Task.h"

namespace quillon {

class FirebaseController;

/// Asks once whether the game may show notifications, remembers the answer, and reports it when it has changed.
class NotificationPermissionHandler : public OutlivesItsTasks {
 public:
  /// -1 never asked, 0 denied, 1 granted.
  static constexpr std::string_view NotificationPermissionPrefs = "morvel.permission.notification";

  explicit NotificationPermissionHandler(FirebaseController& owner) : firebaseController_(owner) {}

  /// False where there are no notifications.
  Task<bool> RequestNotificationPermission();
  void NotificationPermissionCallback(std::int32_t oldPermission, std::int32_t newPermission);
  /// For this run only.
  void SavePermission(std::int32_t oldPermission, std::int32_t newPermission);
  /// Once for each change.
  void SendNotificationPermissionFirebaseEvent();

 private:
  struct NotificationPermissionInfo {
    bool IsSendFirebaseEvent = false;
    std::int32_t OldPermission = 0;
    std::int32_t NewPermission = 0;
  };

  FirebaseController& firebaseController_;
  NotificationPermissionInfo permissionInfo_;
};

}  // namespace quillon
