/*
 * Registers the fever's component types with the engine in a single call; the list is kept here,
 * so the caller needs none of their headers.
 */
#include "features/fever/FeverComponents.h"

#include "engine/scene/ComponentType.h"
#include "features/fever/FeverPanelInner.h"
#include "features/fever/FeverPanelOuter.h"
#include "features/fever/FeverParts.h"
#include "features/fever/FeverPopup.h"
#include "features/fever/FeverScreens.h"

namespace quillon {

void RegisterFeverComponents() {
  ComponentType::Register<FeverBarReward, FeverChestDisplay, FeverChestPopup, FeverPanelInner, FeverPanelOuter,
                          FeverPopup, FeverRewardController, FeverStep, FeverToken>();
}

}  // namespace quillon
