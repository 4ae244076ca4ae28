/*
 * Registers the game's component types by calling one function for each folder, so that a folder's
 * list of types stays within that folder. A new folder with components needs its include and its
 * call here, or its types stay unregistered.
 */
#include "program/GameComponents.h"

#include "app/AppComponents.h"
#include "competitions/CompetitionsComponents.h"
#include "config/ConfigComponents.h"
#include "data/DataComponents.h"
#include "devtools/DevtoolsComponents.h"
#include "engine/scene/ComponentType.h"
#include "features/FeaturesComponents.h"
#include "framework/FrameworkComponents.h"
#include "gameplay/GameplayComponents.h"
#include "home/HomeComponents.h"
#include "popups/PopupsComponents.h"
#include "program/GameController.h"
#include "rewards/RewardsComponents.h"
#include "seasonpass/SeasonPassComponents.h"
#include "services/ServicesComponents.h"
#include "shop/ShopComponents.h"

namespace quillon {

void RegisterGameComponents() {
  // This type lies in the same folder as the function, so it is registered directly.
  ComponentType::Register<GameController>();
  RegisterAppComponents();
  RegisterCompetitionsComponents();
  RegisterConfigComponents();
  RegisterDataComponents();
  RegisterDevtoolsComponents();
  RegisterFeaturesComponents();
  RegisterFrameworkComponents();
  RegisterGameplayComponents();
  RegisterHomeComponents();
  RegisterPopupsComponents();
  RegisterRewardsComponents();
  RegisterSeasonPassComponents();
  RegisterServicesComponents();
  RegisterShopComponents();
}

}  // namespace quillon
