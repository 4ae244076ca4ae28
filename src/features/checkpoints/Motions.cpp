#include "features/checkpoints/Motions.h"

#include "app/GameController.h"
#include "engine/core/Task.h"
#include "events/MetaEvents.h"
#include "framework/core/EventBus.h"
#include "popups/AutoPopupManager.h"
#include "rewards/RewardAnimationController.h"

namespace quillon {

DoFade& FadeOf(AnimationItemLabel label) { return dynamic_cast<DoFade&>(MotionOf(label)); }

static Task<> GoOnAfterEventRewards() {
  AutoPopupManager& queue = *GameController::Instance()->AutoPopupManager;
  if (queue.IsNextRewardPopupOpened(/*delayed=*/false, /*rewardCallback=*/true)) co_return;
  co_await RealSeconds(0.5);
  EventBus<MetaEvents::CheckBoosterUnlocks>::Raise({});
}

void AnimateRewardsAndGoOn() {
  // At the end of a run the game may have gone first.
  const GameController* game = GameController::Instance();
  if (!game) return;
  RewardAnimationController& rewards = *game->RewardAnimationController;
  rewards.AnimateWaitingRewards([] { GoOnAfterEventRewards(); });
}

}  // namespace quillon
