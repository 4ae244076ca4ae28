#pragma once
#include <cstdint>

#include "config/models/events/FeverCheckpoint.h"
#include "engine/core/Task.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/Object.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "events/kinds/FeverType.h"
#include "features/checkpoints/PrizeView.h"

namespace quillon {

/// The points of a level, as they fly into the fever's bar. The event sleeps.
class FeverToken : public Component {
 public:
  Ref<Image> BubbleImage;
  Ref<Image> BalloonImage;
  Ref<Text> TokenCount;
  using Members =
      Fields<Field<&FeverToken::BubbleImage>, Field<&FeverToken::BalloonImage>, Field<&FeverToken::TokenCount>>;

  void Initialize(FeverType type, std::int32_t count);
  void SetCount(std::int32_t count) { TokenCount->SetContent(std::to_string(count_ = count)); }
  void DoubleCount() { TokenCount->SetContent(std::to_string(2 * count_)); }
  Vec3 X2TokenTarget() const { return TokenCount->Place().Position(); }

 private:
  std::int32_t count_ = 0;
};

/// Tells what the chest of a fever's step holds, or that the step is still locked.
class FeverChestDisplay : public PrizeBubble {
 public:
  /// Each type of booster once.
  void Initialize(const FeverCheckpoint& rewardData);
  void Warning(FeverType type);
};

/// The reward at the end of the fever's bar. When the bar is full it jumps into a reward screen, and is the reward
/// there.
class FeverBarReward : public Component {
 public:
  Ref<PrizeView> RewardImage;
  Ref<SkeletonView> ChestSkeleton;  ///< its parent is shown and hidden
  Ref<Object> GrandPrize;
  Ref<Object> RewardParticle;  ///< a template
  using Members = Fields<Field<&FeverBarReward::RewardImage>, Field<&FeverBarReward::ChestSkeleton>,
                         Field<&FeverBarReward::GrandPrize>, Field<&FeverBarReward::RewardParticle>>;

  enum class Change : bool { AtOnce, WithParticle };
  enum class Last : bool { No, Yes };  ///< the last one shows the grand prize
  Task<> SetRewardImage(FeverCheckpoint checkpoint, Change change, Last last);
  void SetRewardImageMain(const FeverCheckpoint& checkpoint, Last last);

  /// Back on the bar, too small to be seen until it gets its next reward; or at its usual size.
  enum class Size : bool { Usual, Zero };
  void ResetReward(Size size);
  /// In front of all else, and as what it really is: a grand prize too.
  Tween JumpToTarget(const FeverCheckpoint& checkpoint, Vec3 target);

  void OnCreated() override;

 private:
  void SetChestPose();

  Vec2 defaultPosition_;
  Vec3 defaultScale_;
  std::uint32_t latestChange_ = 0;
};

}  // namespace quillon
