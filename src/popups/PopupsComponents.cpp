#include "popups/PopupsComponents.h"

#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"
#include "popups/CombinedPopupManager.h"
#include "popups/FeatureTutorialHandler.h"
#include "popups/RewardedVideoPopup.h"
#include "popups/ScreenTypeObjectHandler.h"
#include "popups/TutorialController.h"
#include "popups/WarningText.h"
#include "popups/tutorial/GameplayTutorialPopup.h"

namespace quillon {

void RegisterPopupsComponents() {
  ComponentType::Register<ScreenTypeObjectHandler, WarningText>();
  ComponentType::Register<CombinedPopupManager, RewardedVideoPopup>();
  ComponentType::Register<FeatureTutorialHandler, GameplayTutorialPopup, TutorialController>();
}

}  // namespace quillon
