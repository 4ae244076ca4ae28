/*
 * Registers the seven scene components of the ladder, from the home icon and the popup to its rows
 * and reward screens, with the engine's type registry in a single call.
 */
#include "features/ladder/LadderComponents.h"

#include "engine/scene/ComponentType.h"
#include "features/ladder/LadderOfFameIcon.h"
#include "features/ladder/LadderOfFamePopup.h"
#include "features/ladder/LadderOfFameScreens.h"
#include "features/ladder/LadderOfFameStep.h"

namespace quillon {

void RegisterLadderComponents() {
  ComponentType::Register<LadderOfFameChestDisplay, LadderOfFameChestPopup, LadderOfFameIconInner,
                          LadderOfFameIconOuter, LadderOfFamePopup, LadderOfFameRewardController, LadderOfFameStep>();
}

}  // namespace quillon
