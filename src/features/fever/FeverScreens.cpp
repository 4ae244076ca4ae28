/*
 * Presents rewards that a fever has reached, either as chests or as a single prize. The bar's own
 * reward object jumps into the screen and stands for the reward there, so leaving must put it back
 * on the bar. Coins are held back from the shown total before they are presented. After the flight
 * home, an event lets the icons on home continue.
 */
#include "features/fever/FeverScreens.h"

#include "data/Game.h"
#include "engine/tween/Tween.h"
#include "events/MetaEvents.h"
#include "features/checkpoints/Prize.h"
#include "framework/core/EventBus.h"
#include "framework/core/InputBlock.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/RewardMechanicController.h"
#include "rewards/chests/FeatureChests.h"
#include "rewards/flights/ChestBurst.h"
#include "rewards/flights/Landing.h"

namespace quillon {

/// A player who has closed the game since they were booked sees them counted already.
static void HoldCoinsBack(const std::vector<FeverCheckpoint>& checkpoints) {
  // Merged first, so the coins of several checkpoints are held back as joint amounts.
  for (const auto& coins : FeatureChests::Merge(checkpoints).CurrencyRewards)
    PlayedGame().RewardMechanicController->HoldAtLeast(coins.Quantity);
}

Task<> FeverChestPopup::DisplayReward(FeverCheckpoint rewardData, bool initialLoad, Ref<FeverBarReward> barReward) {
  InputBlock block(InputBlock::Prioritized);
  checkpoints_ = {rewardData};
  initialLoad_ = initialLoad;
  barReward_ = barReward;
  // No tap target while the chest is in the air; it becomes one once it has landed, if the screen
  // still exists.
  WaitForTap({});
  Open("key_reward_exclaim");
  co_await barReward->JumpToTarget(rewardData, ChestPlace->Place().Position());
  if (!IsObjectDestroyed()) WaitForTap(barReward->ChestSkeleton);
  block.Release();
}

Task<> FeverChestPopup::DisplayReward(std::vector<FeverCheckpoint> rewardDataList, bool initialLoad) {
  InputBlock block(InputBlock::Prioritized);
  checkpoints_ = std::move(rewardDataList);
  initialLoad_ = initialLoad;
  // An empty reference marks the case of several checkpoints: AnimateChestRewards then takes the
  // whole list, and ChestClicked has nothing to put back on the bar.
  barReward_ = nullptr;
  WaitForTap({});
  const Tween darkening = Open("key_rewards");
  OfferToGoOn();
  AnimateChestRewards();
  // Awaited only after the rewards have been started, so they spread out while the screen still
  // darkens.
  co_await darkening;
  block.Release();
}

Task<> FeverChestPopup::AnimateChestRewards() {
  InputBlock block;
  // Without this a second quick tap would count as leaving while the rewards are still coming out.
  ChestButton->TakesTaps = false;
  HoldCoinsBack(checkpoints_);

  if (barReward_) {
    co_await FeatureChests::SetFeverChestRewards(Mouth, checkpoints_.front(), initialLoad_);
  } else {
    co_await FeatureChests::SetFeverChestMultipleRewards(Mouth, checkpoints_, initialLoad_);
  }
  if (!IsObjectDestroyed()) ChestButton->TakesTaps = true;
  block.Release();
}

void FeverChestPopup::ChestClicked() {
  // The first tap finds the chest active and opens it; a later one falls through and leaves.
  if (IsChestActive()) {
    OpenChest();
    AnimateChestRewards();
    return;
  }
  Close();
  // Back at its place but at scale zero, so the bar doesn't show the old reward again before the
  // next one is set.
  if (barReward_) barReward_->ResetReward(FeverBarReward::Size::Zero);
  SendChestRewardsHome();
}

// A single reward.

Task<> FeverRewardController::DisplayReward(FeverCheckpoint rewardData, bool initialLoad,
                                            Ref<FeverBarReward> barReward) {
  InputBlock block(InputBlock::Prioritized);
  initialLoad_ = initialLoad;
  barReward_ = barReward;
  QueuePrizes(PrizesOf(rewardData), {.SetDisplay = true});
  HoldCoinsBack({rewardData});
  // Stays dark until the reward has landed in it.
  RewardGlow->SetActive(false);
  Open("key_reward_exclaim");
  OfferToGoOn();
  co_await barReward->JumpToTarget(rewardData, RewardParent->Place().Position());
  if (!IsObjectDestroyed()) {
    RewardGlow->SetActive(true);
    PlaySound(Sounds::ChestRewardAppear);
  }
  block.Release();
}

void FeverRewardController::ContinueClicked() {
  barReward_->ResetReward(FeverBarReward::Size::Zero);
  Close();
  RewardAnimationController& rewards = *PlayedGame().RewardAnimationController;
  // The callback copies the flag instead of holding on to this screen, which has been closed by
  // then. Its event makes the fever's panel fill the bar from zero.
  rewards.AnimateWaitingRewards([initialLoad = initialLoad_] {
    EventBus<MetaEvents::ContinueHomeIconInitSequence>::Raise(
        {.InitialLoad = initialLoad, .AnimatedFeverRewards = true});
  });
}

}  // namespace quillon
