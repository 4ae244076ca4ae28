#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/draw/animation/SkeletonView.h"
#include "features/chests/StreakChestDisplay.h"

namespace quillon {

/// One floor of the streak's tower, its ground, or its roof. A floor that pays has a balcony with a chest; the chest of
/// the last one stands on the roof. Ground and roof have only those parts that they need.
class StreakRow : public Component {
 public:
  Ref<Text> StepCountText;
  Ref<Image> StepBackgroundImage;
  Ref<Image> FloorNoBackground;  ///< the plate behind its number
  SpriteRef StepCompletedSprite, StepUncompletedSprite;
  Ref<Image> BalconyImage;
  // The chest: a picture while it waits, a skeleton when it flies.
  Ref<Object> RewardParent;
  Ref<Image> RewardImage;
  Ref<StreakChestDisplay> ChestRewardPopup;
  Ref<SkeletonView> ChestSkeleton;
  std::vector<float> AnimationCurve, TopRowAnimationCurve;  ///< of its jump
  // By the index of the chest.
  std::vector<std::string> ChestSkins;
  std::vector<SpriteRef> ChestOpenSprites, ChestClosedSprites;

  using Self = StreakRow;
  using Members =
      Fields<Field<&Self::StepCountText>, Field<&Self::StepBackgroundImage>, Field<&Self::FloorNoBackground>,
             Field<&Self::StepCompletedSprite>, Field<&Self::StepUncompletedSprite>, Field<&Self::BalconyImage>,
             Field<&Self::RewardParent>, Field<&Self::RewardImage>, Field<&Self::ChestRewardPopup>,
             Field<&Self::ChestSkeleton>, Field<&Self::AnimationCurve>, Field<&Self::TopRowAnimationCurve>,
             Field<&Self::ChestSkins>, Field<&Self::ChestOpenSprites>, Field<&Self::ChestClosedSprites>>;

  enum class Last : bool { No, Yes };
  void Initialize(std::int32_t step, Last last, SpriteRef rowSprite, Ref<Object> viewport);
  void InitializeWithReward(const FeatureRewardModel& checkpointData);
  void InitializeTopRow(const FeatureRewardModel& checkpointData, Ref<Object> viewport);

  void SetClaimable() { isClaimable_ = true; }
  void SetClaimed();
  void SetCompleted() { FloorNoBackground->Sprite = StepCompletedSprite; }
  void SetIncomplete() { FloorNoBackground->Sprite = StepUncompletedSprite; }
  bool IsLit() const { return FloorNoBackground->Sprite == StepCompletedSprite; }
  void SetBalcony() { BalconyImage->Owner().SetActive(true); }

  // Nothing in this game asks for these.
  bool IsCheckpoint() const { return isCheckpoint_; }
  bool IsClaimable() const { return isClaimable_; }

  /// Lets its chest fly and open, if it has one that is still closed; input is the chest's from then on. The rewards
  /// were booked when the level was won.
  bool ClaimReward();
  /// Tells what a closed chest holds.
  void RewardClickAction();
  using Actions = Methods<Method<&StreakRow::RewardClickAction>>;

 private:
  void ShowChest(const std::vector<SpriteRef>& pictures);
  void GiveReward(std::function<void()> callback);
  Task<> ShowContents(StreakChestDisplay::Opens side);

  FeatureRewardModel checkpointData_;
  Ref<Object> viewport_;
  Last last_ = Last::No;
  bool isTopRow_ = false;
  bool isCheckpoint_ = false;
  bool isClaimable_ = false;
};

}  // namespace quillon
