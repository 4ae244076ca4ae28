#pragma once
#include <vector>

#include "config/models/events/FeverCheckpoint.h"
#include "engine/core/Task.h"
#include "engine/scene/Object.h"
#include "engine/ui/Image.h"
#include "features/checkpoints/RewardScreen.h"
#include "features/chests/DisplayReward.h"
#include "features/fever/FeverParts.h"

namespace quillon {

// The two screens on which a fever presents what was reached. It has been booked before. When it has flown home, the
// icons go on with their turns. Each takes over the block on input under which the bar was filled.

/// For a chest, which takes one tap to open and one to leave; or for several checkpoints, which spread out at once. The
/// event sleeps.
class FeverChestPopup : public ChestScreen {
 public:
  Ref<Image> ChestButton;
  Ref<Object> ChestPlace;  ///< where the bar's chest lands
  using Members =
      Fields<ChestScreen::Members, Field<&FeverChestPopup::ChestButton>, Field<&FeverChestPopup::ChestPlace>>;

  Task<> DisplayReward(FeverCheckpoint rewardData, bool initialLoad, Ref<FeverBarReward> barReward);
  Task<> DisplayReward(std::vector<FeverCheckpoint> rewardDataList, bool initialLoad);

  void GoOn() override { ChestClicked(); }
  void ChestClicked();
  using Actions = Methods<Method<&FeverChestPopup::ChestClicked>>;

 private:
  Task<> AnimateChestRewards();

  std::vector<FeverCheckpoint> checkpoints_;
  Ref<FeverBarReward> barReward_;  ///< none for several
  bool initialLoad_ = false;
};

/// For any other single reward: it jumps from the bar into a glow.
class FeverRewardController : public RewardScreen {
 public:
  Ref<Object> RewardParent;  ///< where it lands
  Ref<Object> RewardGlow;
  using Members = Fields<RewardScreen::Members, Field<&FeverRewardController::RewardParent>,
                         Field<&FeverRewardController::RewardGlow>>;

  Task<> DisplayReward(FeverCheckpoint rewardData, bool initialLoad, Ref<FeverBarReward> barReward);

  void GoOn() override { ContinueClicked(); }
  void ContinueClicked();
  using Actions = Methods<Method<&FeverRewardController::ContinueClicked>>;

 private:
  Ref<FeverBarReward> barReward_;
  bool initialLoad_ = false;
};

}  // namespace quillon
