/*
 * Continuing and closing both lead to a restart on Android, and elsewhere to the event on which
 * the splash scene goes on to home.
 */
#include "app/start/MadeChangesPopup.h"

#include "events/CoreEvents.h"
#include "framework/core/InputBlock.h"
#include "framework/utils/UtilsGeneral.h"

namespace quillon {

void MadeChangesPopup::Initialize() { GiveInputBack(InputBlock::Prioritized); }

void MadeChangesPopup::OpenFirstScene() {
  if (UtilsGeneral::IsDeviceAndroid()) return UtilsGeneral::RestartAndroid();
  ClosePopupClickNoTutorial(false);
  EventBus<CoreEvents::OpenFirstScene>::Raise({});
}

}  // namespace quillon
