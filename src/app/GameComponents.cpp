/*
 * Registers the components of the whole game in one call, which StartGame makes before it loads
 * the first scene.
 */
#include "app/GameComponents.h"

#include "app/AppComponents.h"
#include "config/ConfigComponents.h"
#include "data/DataComponents.h"
#include "devtools/DevtoolsComponents.h"
#include "framework/FrameworkComponents.h"
#include "gameplay/GameplayComponents.h"
#include "home/HomeComponents.h"
#include "popups/PopupsComponents.h"
#include "rewards/RewardsComponents.h"
#include "services/ServicesComponents.h"
#include "shop/ShopComponents.h"

namespace quillon {

// A new group needs its header above and its call here; the groups stand in alphabetical order.
void RegisterGameComponents() {
  RegisterAppComponents();
  RegisterConfigComponents();
  RegisterDataComponents();
  RegisterDevtoolsComponents();
  RegisterFrameworkComponents();
  RegisterGameplayComponents();
  RegisterHomeComponents();
  RegisterPopupsComponents();
  RegisterRewardsComponents();
  RegisterServicesComponents();
  RegisterShopComponents();
}

}  // namespace quillon
