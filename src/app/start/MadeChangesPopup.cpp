#include "app/start/MadeChangesPopup.h"

#include "events/CoreEvents.h"
#include "framework/utils/UtilsGeneral.h"

namespace quillon {

void MadeChangesPopup::Initialize() { EventBus<CoreEvents::InputStateChange>::Raise({.Prioritized = true}); }

void MadeChangesPopup::OpenFirstScene() {
  if (UtilsGeneral::IsDeviceAndroid()) return UtilsGeneral::RestartAndroid();
  ClosePopupClickNoTutorial(false);
  EventBus<CoreEvents::OpenFirstScene>::Raise({});
}

}  // namespace quillon
