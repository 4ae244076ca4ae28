#include "features/checkpoints/Motions.h"

#include "app/GameController.h"
#include "popups/AutoPopupManager.h"
#include "rewards/RewardAnimationController.h"

namespace quillon {

DoFade& FadeOf(AnimationItemLabel label) { return dynamic_cast<DoFade&>(MotionOf(label)); }

void AnimateRewardsAndGoOn() {
  // At the end of a run the game may have gone first.
  const GameController* game = GameController::Instance();
  if (!game) return;
  RewardAnimationController& rewards = *game->RewardAnimationController;
  rewards.AnimateWaitingRewards([] { PlayedGame().AutoPopupManager->GoOnAfterRewards(); });
}

}  // namespace quillon
