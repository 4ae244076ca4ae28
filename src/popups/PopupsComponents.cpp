#include "popups/PopupsComponents.h"

#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"
#include "popups/CombinedPopupManager.h"
#include "popups/RewardedVideoPopup.h"
#include "popups/WarningText.h"

namespace quillon {

void RegisterPopupsComponents() {
  ComponentType::Register<WarningText>();
  ComponentType::Register<CombinedPopupManager, RewardedVideoPopup>();
}

}  // namespace quillon
