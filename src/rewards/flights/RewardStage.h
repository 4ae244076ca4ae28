#pragma once
#include <functional>
#include <optional>
#include <vector>

#include "data/assets/Motions.h"
#include "engine/core/ClassState.h"
#include "engine/scene/Assets.h"
#include "engine/scene/References.h"
#include "events/AnimationEvents.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelSubscriber.h"
#include "framework/tweens/AnimationItems.h"
#include "framework/tweens/AnimationLoop.h"

namespace quillon {

/// Where on the screen rewards appear, and where they fly to. During a level only coins have somewhere to go.
struct RewardTargets {
  Ref<Object> Area;
  Ref<Object> Coins, CosmeticCurrency, Lives, Stars, StarIcon, PlayButton;

  // None where there is no view to fly in.
  static std::optional<RewardTargets> InFront();
  static std::optional<RewardTargets> AtHome();

  /// One of the `RewardSpots` in the world.
  Vec3 Point(Vec2 spot) const;
  static constexpr float SpotSize = 100;  ///< units of the area
};

/// All that designers have made for rewards in flight: icons, effects and the ways they move. It also clears away the
/// lights of an open chest when its rewards leave.
class RewardStage : public MorvelSubscriber,
                    public IEventReceiver<AnimationEvents::AnimateNextTier>,
                    public IEventReceiver<AnimationEvents::MoveDispersedCurrency>,
                    public IEventReceiver<AnimationEvents::MoveEpisodeRewards>,
                    public IEventReceiver<MetaEvents::LadderOfFameChestScreenDismissed> {
 public:
  static RewardStage& Current() { return **current_; }

  // Templates: icons of the waiting list, icons of chests, amounts, effects.
  Ref<Object> AnimatedRewardCoin, AnimatedRewardStar, AnimatedRewardLife, AnimatedRewardBooster, AnimatedRewardObject;
  Ref<Object> AnimatedEpisodeRewardCoin, AnimatedEpisodeRewardCosmeticCurrency, AnimatedEpisodeRewardBooster,
      AnimatedEpisodeLikeReward, AnimatedEpisodeRewardStar;
  Ref<Object> FloatingTextContainer, EpisodeFloatingTextContainer;
  Ref<Object> HitParticle1, HitParticle2, ArrivalParticle, ChestGlow, RewardParticle;

  // Motions.
  Asset<DoMoveYOffset> FloatingTextUp;
  Asset<DoFade> FloatingTextIn, FloatingTextOut;
  Asset<AnimationLoop> CurrencyArrivalSequence, ArrivalSequence1, ArrivalSequence2;
  Asset<AnimationLoop> EpisodeArrivalSequence, LevelArrivalSequence, DailyRewardArrivalSequence;
  Asset<AnimationLoop> SpinMoveSequenceUp, MoveSequenceUp, MoveSequenceDown;

  float FanSpread = 1;  ///< widens the fan of a chest, to make room for larger icons

  using Members =
      Fields<Field<&RewardStage::AnimatedRewardCoin>, Field<&RewardStage::AnimatedRewardStar>,
             Field<&RewardStage::AnimatedRewardLife>, Field<&RewardStage::AnimatedRewardBooster>,
             Field<&RewardStage::AnimatedRewardObject>, Field<&RewardStage::AnimatedEpisodeRewardCoin>,
             Field<&RewardStage::AnimatedEpisodeRewardCosmeticCurrency>,
             Field<&RewardStage::AnimatedEpisodeRewardBooster>, Field<&RewardStage::AnimatedEpisodeLikeReward>,
             Field<&RewardStage::AnimatedEpisodeRewardStar>, Field<&RewardStage::FloatingTextContainer>,
             Field<&RewardStage::EpisodeFloatingTextContainer>, Field<&RewardStage::HitParticle1>,
             Field<&RewardStage::HitParticle2>, Field<&RewardStage::ArrivalParticle>, Field<&RewardStage::ChestGlow>,
             Field<&RewardStage::RewardParticle>, Field<&RewardStage::FloatingTextUp>,
             Field<&RewardStage::FloatingTextIn>, Field<&RewardStage::FloatingTextOut>,
             Field<&RewardStage::CurrencyArrivalSequence>, Field<&RewardStage::ArrivalSequence1>,
             Field<&RewardStage::ArrivalSequence2>, Field<&RewardStage::EpisodeArrivalSequence>,
             Field<&RewardStage::LevelArrivalSequence>, Field<&RewardStage::DailyRewardArrivalSequence>,
             Field<&RewardStage::SpinMoveSequenceUp>, Field<&RewardStage::MoveSequenceUp>,
             Field<&RewardStage::MoveSequenceDown>, Field<&RewardStage::FanSpread>>;

  // What an open chest leaves here until its rewards move.
  void AddRewardParticle(Object& icon);
  void LightChestGlow(const RewardTargets& targets, Vec2 offset);
  Object* ActiveChestGlow() const { return activeChestGlow_.Get(); }
  /// For a chest that has no icon whose landing could end it.
  void WhenRewardsMove(std::function<void()> chestEnd) { chestEnd_ = std::move(chestEnd); }

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void OnEvent(AnimationEvents::AnimateNextTier) override { DestroyRewardParticles(); }
  void OnEvent(AnimationEvents::MoveDispersedCurrency) override { DestroyRewardParticles(); }
  void OnEvent(AnimationEvents::MoveEpisodeRewards) override;
  void OnEvent(MetaEvents::LadderOfFameChestScreenDismissed) override;

  void DestroyRewardParticles();
  void DestroyChestGlow();

  static inline ClassState<Ref<RewardStage>> current_;

  std::vector<Ref<Object>> rewardParticles_;
  Ref<Object> activeChestGlow_;
  std::function<void()> chestEnd_;
};

}  // namespace quillon
