/*
 * Registers the component types for rewards, three directly and the others through the functions
 * for flights and chests, which makes this the one call needed for all of them.
 */
#include "rewards/RewardsComponents.h"

#include "engine/draw/animation/ParticleSystem.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"
#include "engine/ui/Text.h"
#include "popups/WarningText.h"
#include "rewards/DailyGiftPopup.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {

void RegisterRewardsComponents() {
  ComponentType::Register<RewardAnimationController, RewardMechanicController, DailyGiftPopup>();
  RegisterFlightComponents();
  RegisterChestComponents();
}

}  // namespace quillon
