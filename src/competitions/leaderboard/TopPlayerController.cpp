/*
 * Fills the podium cards of the weekly list and hands out their chests. UpdateUI decides how many
 * places are taken, and GiveReward relies on that count to refuse the rest. A card gets its
 * chest's configuration before its UI, and both must be there before it can give a reward.
 */
#include "competitions/leaderboard/TopPlayerController.h"

#include "competitions/leaderboard/LeaderboardController.h"
#include "data/Game.h"
#include "events/kinds/TriggerPrefix.h"
#include "features/chests/RewardChest.h"
#include "framework/core/InputBlock.h"
#include "popups/CombinedPopupManager.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/chests/ChestAnimPopup.h"

namespace quillon {

void TopLeaderboardItemController::SetUI(int index, const std::shared_ptr<BaseRecycleScrollModel>& model) {
  LeaderboardItemController::SetUI(index, model);
  rank_ = index + 1;
  // Reads the stored configuration, so SetChestConfig has to run first.
  Chest->Initialize(chestConfig_, Vec2{0, 250});
}

void TopLeaderboardItemController::GiveReward(std::function<void()> finishAction) {
  CombinedPopupManager& popups = *Ref(CombinedPopupManager::GetInstance());
  InputBlock block(InputBlock::Prioritized);

  const FeatureRewardModel& reward = chestConfig_.Reward;
  const char* trigger = rank_ == 1   ? TriggerPrefix::WeeklyLeaderboard1
                        : rank_ == 2 ? TriggerPrefix::WeeklyLeaderboard2
                                     : TriggerPrefix::WeeklyLeaderboard3;
  // Booked before the popup opens, so the reward doesn't depend on the animation being finished.
  reward.AddRewardsToEntity(trigger, /*isDelayed=*/false);

  // The reward is captured by value, because the burst can run after the card has been given
  // another configuration.
  const auto burst = [reward] {
    PlayedGame().RewardAnimationController->SetChestRewards(reward, {.Origin = {0, -247}});
  };
  popups.OpenChestAnimPopup({.FinishAction = std::move(finishAction),
                             .EntityAction = burst,
                             .Jump = {AnimationCurve},
                             .Chest = Chest->ChestSkeleton},
                            FeatureID::None);
  block.HandOver();
}

void TopPlayerController::UpdateUI(const std::vector<std::shared_ptr<LeaderboardItemModel>>& models,
                                   const std::vector<VeskRewardChestConfig>& chestConfigs,
                                   LeaderboardController& popup) {
  // The shortest of the three decides: two players, three chests and three cards give 2, and the
  // third card is switched off.
  taken_ = std::int32_t(std::min({models.size(), chestConfigs.size(), TopLeaderboardItemControllers.size()}));
  std::int32_t index = 0;
  for (const Ref<TopLeaderboardItemController>& card : TopLeaderboardItemControllers) {
    card->Owner().SetActive(index < taken_);
    if (index < taken_) {
      card->Popup = popup;
      card->SetChestConfig(chestConfigs[std::size_t(index)]);
      card->SetUI(index, models[std::size_t(index)]);
    }
    ++index;
  }
}

void TopPlayerController::Animate(bool isQuit) const {
  for (const auto& card : TopLeaderboardItemControllers) SlideSideways(card->Owner(), isQuit);
}

bool TopPlayerController::GiveReward(std::int32_t index, std::function<void()> finishAction) const {
  // On false the finishAction hasn't been called, so the caller has to carry on by itself.
  if (index < 0 || index >= taken_) return false;
  TopLeaderboardItemControllers[std::size_t(index)]->GiveReward(std::move(finishAction));
  return true;
}

}  // namespace quillon
