#pragma once
#include "competitions/leaderboard/LeaderboardItemController.h"
#include "config/models/events/VeskDailyChallengeConfig.h"

namespace quillon {

class RewardChest;

/// One of the three best of the week, with the chest that his place wins.
class TopLeaderboardItemController : public LeaderboardItemController {
 public:
  Ref<RewardChest> Chest;
  std::vector<float> AnimationCurve;  ///< of the chest's jump: shares of its way, evenly spread over the time
  using Members = Fields<LeaderboardItemController::Members, Field<&TopLeaderboardItemController::Chest>,
                         Field<&TopLeaderboardItemController::AnimationCurve>>;

  void SetChestConfig(const VeskRewardChestConfig& chestConfig) { chestConfig_ = chestConfig; }
  void SetUI(int index, const std::shared_ptr<BaseRecycleScrollModel>& model) override;
  /// Books what the chest holds, and lets it open in the middle of the screen.
  void GiveReward(std::function<void()> finishAction);

 private:
  VeskRewardChestConfig chestConfig_;
  std::int32_t rank_ = 0;
};

/// The podium above the weekly list. A place that has no player or no chest stays empty.
class TopPlayerController : public Component {
 public:
  std::vector<Ref<TopLeaderboardItemController>> TopLeaderboardItemControllers;  ///< the first first
  using Members = Fields<Field<&TopPlayerController::TopLeaderboardItemControllers>>;

  void UpdateUI(const std::vector<std::shared_ptr<LeaderboardItemModel>>& models,
                const std::vector<VeskRewardChestConfig>& chestConfigs, LeaderboardController& popup);
  void Animate(bool isQuit) const;
  /// False if that place has no chest.
  bool GiveReward(std::int32_t index, std::function<void()> finishAction) const;

 private:
  std::int32_t taken_ = 0;  ///< places
};

}  // namespace quillon
