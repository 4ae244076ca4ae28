#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "config/models/events/FeverData.h"
#include "data/records/CheckpointEntity.h"
#include "engine/core/Task.h"
#include "engine/draw/animation/Animated.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/Object.h"
#include "engine/ui/Text.h"
#include "features/checkpoints/PrizeView.h"
#include "features/ladder/LadderClimb.h"
#include "features/ladder/LadderOfFameScreens.h"
#include "framework/widgets/MorvelButton.h"

namespace quillon {

/// Tells what a chest on the ladder holds, or that a reward has to be climbed to.
class LadderOfFameChestDisplay : public PrizeBubble {
 public:
  /// The first of each kind.
  void Initialize(const LadderOfFameCheckpoint& rewardData);
  void Warning(bool active) { ShowWords(active); }
};

/// A rung of the ladder of fame. Its gem is lit once it is reached; a checkpoint has a reward to claim. The event
/// sleeps.
class LadderOfFameStep : public Component {
 public:
  Ref<Text> StepCountText;
  Ref<Object> Rails, GrandPrize, RewardTick, PlatformTick, DarkMask, RewardParent;
  Ref<MorvelButton> ClaimButton, StepButton;
  Ref<SkeletonView> GemSkeleton;
  Ref<PrizeView> RewardImage;
  std::vector<std::string> ChestSkins;
  std::vector<SpriteRef> ChestOpenSprites, ChestClosedSprites;
  Ref<LadderOfFameChestDisplay> ChestRewardPopup;
  using Self = LadderOfFameStep;
  using Members =
      Fields<Field<&Self::StepCountText>, Field<&Self::Rails>, Field<&Self::GrandPrize>, Field<&Self::RewardTick>,
             Field<&Self::PlatformTick>, Field<&Self::DarkMask>, Field<&Self::RewardParent>, Field<&Self::ClaimButton>,
             Field<&Self::StepButton>, Field<&Self::GemSkeleton>, Field<&Self::RewardImage>, Field<&Self::ChestSkins>,
             Field<&Self::ChestOpenSprites>, Field<&Self::ChestClosedSprites>, Field<&Self::ChestRewardPopup>>;

  /// What a checkpoint is claimed from, and where it is presented.
  struct Claiming {
    LadderClimb Climb;
    Ref<LadderOfFameRewardController> RewardController;
    Ref<LadderOfFameChestPopup> ChestController;
    bool UnclaimedRewards = false;  ///< of a climb that is over
  };
  void Initialize(std::int32_t step);
  void Initialize(const LadderOfFameCheckpoint& checkpoint, Claiming claiming);

  enum class Lighting : bool { AtOnce, Animated };
  Task<> SetGems(Lighting lighting);
  void SetClaimable();
  void SetClaimed();
  void SetMask() { DarkMask->SetActive(true); }
  bool IsCheckpoint() const { return checkpoint_.has_value(); }
  bool IsClaimable() const { return isClaimable_; }

  void RewardClickAction();
  using Actions = Methods<Method<&LadderOfFameStep::RewardClickAction>>;

 private:
  bool IsChest() const { return checkpoint_->RewardType == RewardType::CHEST; }
  void DisableButtons();
  Task<> Claim();

  std::optional<LadderOfFameCheckpoint> checkpoint_;
  Claiming claiming_;
  bool isClaimable_ = false;
};

}  // namespace quillon
