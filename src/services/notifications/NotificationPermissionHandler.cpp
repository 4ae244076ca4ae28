/*
 * Finds out whether reminders may be shown and keeps the answer as a number in the preferences.
 * RequestNotificationPermission asks the device when nothing is stored, and otherwise reads its
 * present state. Both ways lead to NotificationPermissionCallback, which stores the answer and has
 * SavePermission compare it with the old one. SendNotificationPermissionFirebaseEvent is a
 * separate call that reports what SavePermission left behind.
 */
#include "services/notifications/NotificationPermissionHandler.h"

#include "data/records/MetaEntity.h"
#include "data/records/UserEntity.h"
#include "engine/Run.h"
#include "engine/system/Preferences.h"
#include "framework/core/LogManager.h"
#include "framework/utils/UtilsGeneral.h"
#include "outside/Notifications.h"
#include "outside/OutsideServices.h"
#include "services/analytics/BasicInfo.h"
#include "services/analytics/FirebaseController.h"

namespace quillon {

Task<bool> NotificationPermissionHandler::RequestNotificationPermission() {
  constexpr std::int32_t neverAsked = -1;
  if (!UtilsGeneral::IsSupportedPlatform()) co_return false;
  co_await Seconds(UtilsGeneral::IsDeviceIOS() ? 1 : 3);
  if (UtilsGeneral::IsDeviceIOS()) co_return true;  // the game plans no reminders there, and asks nothing

  Notifications& device = *OutsideServices::Current().Notifications;
  const std::int32_t old = Run::Current().Preferences().GetInt(NotificationPermissionPrefs, neverAsked);
  if (old == neverAsked) {
    // The answer may come after this coroutine has ended, so the reference to the controller is
    // tested before the handler is touched. The -1 given as the old value equals neither 0 nor 1,
    // so a first answer counts as a change.
    device.RequestPermission([this, owner = Ref(firebaseController_)](NotificationPermission answer) {
      if (owner) NotificationPermissionCallback(neverAsked, answer == NotificationPermission::Allowed);
    });
  } else if (const NotificationPermission now = device.Permission();
             now == NotificationPermission::Allowed || now == NotificationPermission::Denied) {
    // With 1 stored and the device now at Denied, this passes 1 and 0: the preference becomes 0
    // and an event is due.
    NotificationPermissionCallback(old, now == NotificationPermission::Allowed);
  }
  co_return true;
}

void NotificationPermissionHandler::NotificationPermissionCallback(std::int32_t oldPermission,
                                                                   std::int32_t newPermission) {
  Run::Current().Preferences().SetInt(NotificationPermissionPrefs, newPermission);
  SavePermission(oldPermission, newPermission);
  firebaseController_.EnableFcmAndGetToken();
}

void NotificationPermissionHandler::SavePermission(std::int32_t oldPermission, std::int32_t newPermission) {
  permissionInfo_ = {.IsSendFirebaseEvent = oldPermission != newPermission,
                     .OldPermission = oldPermission,
                     .NewPermission = newPermission};
}

void NotificationPermissionHandler::SendNotificationPermissionFirebaseEvent() {
  // The records are tested before the flag is taken, so a call without them leaves the event due.
  const std::optional<BasicInfo> player = GetBasicInfo();
  if (!player) return LogManager::LogAll("NotificationPermission game controller entities are null.");
  if (!std::exchange(permissionInfo_.IsSendFirebaseEvent, false)) {
    return LogManager::LogAll("NotificationPermission ", permissionInfo_.OldPermission);
  }
  firebaseController_.SendEventToFirebase({EventNames::KeyNotificationPermission,
                                           {{"opt_in_status", permissionInfo_.NewPermission},
                                            {"level", player->User->Level},
                                            {"meta_level", player->Meta->MetaLevel}}});
}

}  // namespace quillon
