#pragma once
#include <string>
#include <vector>

#include "config/models/events/FeverData.h"
#include "engine/core/Task.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/Object.h"
#include "engine/tween/Sequence.h"
#include "engine/ui/Image.h"
#include "features/checkpoints/PrizeView.h"
#include "features/checkpoints/RewardScreen.h"
#include "features/chests/DisplayReward.h"

namespace quillon {

// The two screens within the ladder's popup on which a reward is presented. Rewards fly home when that popup closes.
// Each takes over the block on input of the tap that claimed.

/// For a chest, which takes one tap to open and one to leave; or for all that is left of a climb, at once. The event
/// sleeps.
class LadderOfFameChestPopup : public ChestScreen {
 public:
  Ref<SkeletonView> ChestSkeleton;
  Ref<Object> Contents;  ///< where the rewards line up
  Ref<Object> ContentTemplate;
  using Self = LadderOfFameChestPopup;
  using Members =
      Fields<ChestScreen::Members, Field<&Self::ChestSkeleton>, Field<&Self::Contents>, Field<&Self::ContentTemplate>>;

  /// It has been paid.
  Task<> DisplayReward(std::string chestSkin, LadderOfFameCheckpoint rewardData);
  /// Pays them, and strikes them from the record.
  void DisplayReward(std::vector<LadderOfFameCheckpointEntity> rewardDataList);

  void GoOn() override { ChestClicked(); }
  void ChestClicked();
  using Actions = Methods<Method<&LadderOfFameChestPopup::ChestClicked>>;

 private:
  Task<> AnimateChestRewards();
  void LineUp(const Prizes& prizes);

  Prizes prizes_;
};

/// For any other single reward, under a turning glow.
class LadderOfFameRewardController : public RewardScreen {
 public:
  Ref<Object> RewardParent;
  Ref<PrizeView> RewardImage;
  Ref<Image> GlowImage;
  using Self = LadderOfFameRewardController;
  using Members =
      Fields<RewardScreen::Members, Field<&Self::RewardParent>, Field<&Self::RewardImage>, Field<&Self::GlowImage>>;

  /// It has been paid.
  Task<> DisplayReward(LadderOfFameCheckpoint rewardData, bool unclaimedRewards);

  void GoOn() override { ContinueClicked(); }
  void ContinueClicked();
  using Actions = Methods<Method<&LadderOfFameRewardController::ContinueClicked>>;

 private:
  Sequence glow_;
};

}  // namespace quillon
