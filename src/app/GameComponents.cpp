#include "app/GameComponents.h"

#include "app/AppComponents.h"
#include "config/ConfigComponents.h"
#include "data/DataComponents.h"
#include "devtools/DevtoolsComponents.h"
#include "framework/FrameworkComponents.h"
#include "gameplay/GameplayComponents.h"
#include "rewards/RewardsComponents.h"

namespace quillon {

void RegisterGameComponents() {
  RegisterAppComponents();
  RegisterConfigComponents();
  RegisterDataComponents();
  RegisterDevtoolsComponents();
  RegisterFrameworkComponents();
  RegisterGameplayComponents();
  RegisterRewardsComponents();
}

}  // namespace quillon
