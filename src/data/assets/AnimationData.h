#pragma once
#include <cstdint>
#include <memory>

#include "data/assets/AnimationLabels.h"
#include "engine/scene/Assets.h"
#include "framework/tweens/AnimationItem.h"
#include "framework/tweens/AnimationLoop.h"
#include "framework/utils/SerializableDictionary.h"

namespace quillon {

/// All animations by their names, and how fast things move. Times are in seconds.
struct AnimationData {
  SerializableDictionary<AnimationLoopLabel, Asset<AnimationLoop>> AnimationLoops;
  SerializableDictionary<AnimationItemLabel, Asset<AnimationItem>> AnimationItems;

  // Home and rewards.
  float MetaUIElementTransitionDuration = 0;
  float RewardSortingInterval = 0;  ///< between things that follow each other
  float EpisodeRewardSortingInterval = 0;
  float RewardTierInterval = 0;
  float AnimatedCurrencyDelay = 0;
  /// How many coins fly for a reward of so many at most, ascending; the last counts for larger ones too.
  SerializableDictionary<std::int32_t, std::int32_t> AnimatedCurrencyCountByRewardThreshold;

  // How tiles fly, in units of the world a second.
  float DefaultSpeed = 0;  ///< and, in seconds, how long lessons wait for a tile
  float DefaultDelay = 0;
  Ease DefaultEase{};
  float CollectSpeed = 0;
  float CollectDelay = 0;
  Ease CollectEase{};
  float MagnetSpeed = 0;
  float MagnetDelay = 0;
  Ease MagnetEase{};
  float HintSpeed = 0;
  float HintDelay = 0;
  Ease HintEase{};
  float ShuffleSpeed = 0;
  float ShuffleDelay = 0;
  Ease ShuffleEase{};
  float SlideSpeed = 0;  ///< within the tray
  Ease SlideEase{};
  float SlideBackSpeed = 0;
  Ease SlideBackEase{};
  float PreCollectScaleStartValue = 0;
  float PreCollectScaleEndValue = 0;

  // How the screen of a level arrives.
  /// Of `GameplaySettingsButton::Animate`, which nothing in this game calls.
  float InitializeUIAnimationBottomUIDelay = 0;
  float GameplaySettingsArrivalDelay = 0;

  using Members = Fields<
      Field<&AnimationData::AnimationLoops>, Field<&AnimationData::AnimationItems>,
      Field<&AnimationData::MetaUIElementTransitionDuration>, Field<&AnimationData::RewardSortingInterval>,
      Field<&AnimationData::EpisodeRewardSortingInterval>, Field<&AnimationData::RewardTierInterval>,
      Field<&AnimationData::AnimatedCurrencyDelay>, Field<&AnimationData::AnimatedCurrencyCountByRewardThreshold>,
      Field<&AnimationData::DefaultSpeed>, Field<&AnimationData::DefaultDelay>, Field<&AnimationData::DefaultEase>,
      Field<&AnimationData::CollectSpeed>, Field<&AnimationData::CollectDelay>, Field<&AnimationData::CollectEase>,
      Field<&AnimationData::MagnetSpeed>, Field<&AnimationData::MagnetDelay>, Field<&AnimationData::MagnetEase>,
      Field<&AnimationData::HintSpeed>, Field<&AnimationData::HintDelay>, Field<&AnimationData::HintEase>,
      Field<&AnimationData::ShuffleSpeed>, Field<&AnimationData::ShuffleDelay>, Field<&AnimationData::ShuffleEase>,
      Field<&AnimationData::SlideSpeed>, Field<&AnimationData::SlideEase>, Field<&AnimationData::SlideBackSpeed>,
      Field<&AnimationData::SlideBackEase>, Field<&AnimationData::PreCollectScaleStartValue>,
      Field<&AnimationData::PreCollectScaleEndValue>, Field<&AnimationData::InitializeUIAnimationBottomUIDelay>,
      Field<&AnimationData::GameplaySettingsArrivalDelay>>;

  // None for one that isn't there. Nothing in this game asks so: `MotionOf` finds them.
  std::shared_ptr<AnimationLoop> GetAnimationLoopByLabel(AnimationLoopLabel label) const;
  std::shared_ptr<AnimationItem> GetAnimationItemByLabel(AnimationItemLabel label) const;
};

}  // namespace quillon
