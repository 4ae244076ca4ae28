#include "rewards/RewardsComponents.h"

#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"
#include "rewards/AnimationController.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {

void RegisterRewardsComponents() {
  ComponentType::Register<AnimationController, RewardAnimationController, RewardMechanicController>();
  RegisterFlightComponents();
  RegisterChestComponents();
}

}  // namespace quillon
