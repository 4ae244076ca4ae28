#include "rewards/RewardsComponents.h"

#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {

void RegisterRewardsComponents() { ComponentType::Register<RewardAnimationController, RewardMechanicController>(); }

}  // namespace quillon
