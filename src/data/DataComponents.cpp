#include "data/DataComponents.h"

#include "data/assets/BoosterController.h"
#include "data/persistence/SaveManager.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"

namespace quillon {

void RegisterDataComponents() {
  ComponentType::Register<BoosterController, SaveManager>();
  AddKinds<TimedBoosterData, X2BoosterData>();
}

}  // namespace quillon
