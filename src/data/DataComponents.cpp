/*
 * Registers this folder's components and booster asset kinds by type; a new one must be added here
 * before files can name it.
 */
#include "data/DataComponents.h"

#include "data/assets/AnimationController.h"
#include "data/assets/BoosterController.h"
#include "data/persistence/SaveManager.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"

namespace quillon {

void RegisterDataComponents() {
  ComponentType::Register<AnimationController, BoosterController, SaveManager>();
  AddKinds<TimedBoosterData, X2BoosterData>();
}

}  // namespace quillon
