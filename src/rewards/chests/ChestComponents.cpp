/*
 * Makes the five component types behind the chests known to `ComponentType` in a single call; one
 * left out of the list isn't registered here.
 */
#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"
#include "engine/ui/Text.h"
#include "framework/widgets/MorvelButton.h"
#include "rewards/RewardsComponents.h"
#include "rewards/chests/LevelChestPopups.h"
#include "rewards/chests/OpeningChest.h"

namespace quillon {

void RegisterChestComponents() {
  ComponentType::Register<AutoOpeningChest, ChestAnimPopup, OpeningChest, LevelChestRewardPopup, LevelChestInfoPopup>();
}

}  // namespace quillon
