/*
 * Turns the reward at a feature's checkpoint into a `ChestBurst` that comes out of the chest's
 * mouth. The streak, fever and ladder paths first ask `CanShowChest`, and end quietly if it says
 * no; then they go through `Open`, which adds the sound and the glow. Several fever checkpoints
 * are merged into one and take the path of a single one. Claiming the whole ladder queues the
 * rewards and saves the record first, so that its burst is mere show.
 */
#include "rewards/chests/FeatureChests.h"

#include <algorithm>

#include "config/models/events/FeverData.h"
#include "data/Game.h"
#include "data/persistence/SaveManager.h"
#include "data/records/RewardMechanicEntity.h"
#include "engine/scene/Object.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/flights/ChestBurst.h"
#include "rewards/flights/Landing.h"
#include "rewards/flights/RewardStage.h"

namespace quillon {

static constexpr Vec2 LowGlow{-0.21f, -0.96f}, FeverGlow{-0.21f, -0.13f};

static Task<> Open(ChestBurst burst, float glowScale) {
  PlaySound(Sounds::ChestRewardAppear);
  // Replaces whatever type the caller has set, so the three kinds of chest burst alike.
  burst.Type = EpisodeAnimationType::DailyReward;
  co_await StartEpisodeAnimations(std::move(burst));
  // Looked up after the wait, so that no plain pointer is held across it. Without an active glow
  // nothing is scaled.
  if (Object* glow = RewardStage::Current().ActiveChestGlow()) glow->Place().SetLocalScale({glowScale, glowScale, 1});
}

Task<> FeatureChests::SetStreakChestRewards(Vec2 origin, FeatureRewardModel reward) {
  if (!CanShowChest()) co_return;
  co_await Open({.Origin = origin, .Rewards = RewardLists::GetStreakChestReward(reward), .ParticleOffset = LowGlow},
                0.8f);
}

Task<> FeatureChests::SetFeverChestRewards(Vec2 origin, FeverCheckpoint checkpoint, bool initialLoad) {
  if (!CanShowChest()) co_return;
  // Captures a copy of the flag, since the burst may call this when the coroutine's own variables
  // are gone.
  auto goOn = [initialLoad] {
    EventBus<MetaEvents::ContinueHomeIconInitSequence>::Raise(
        {.InitialLoad = initialLoad, .AnimatedFeverRewards = true});
  };
  co_await Open({.Origin = origin,
                 .Rewards = RewardLists::GetFeverChestReward(checkpoint),
                 .ParticleOffset = FeverGlow,
                 .EndCallback = goOn},
                0.9f);
}

Task<> FeatureChests::SetFeverChestMultipleRewards(Vec2 origin, std::vector<FeverCheckpoint> checkpoints,
                                                   bool initialLoad) {
  // Not a coroutine itself: the merge is done before this returns, and the single chest's task
  // gets the result by value.
  return SetFeverChestRewards(origin, Merge(checkpoints), initialLoad);
}

FeverCheckpoint FeatureChests::Merge(const std::vector<FeverCheckpoint>& checkpoints) {
  RewardLists sum;
  std::vector<FeverCheckpoint::TimedBoosterReward> timed;
  for (const FeverCheckpoint& checkpoint : checkpoints) {
    // A checkpoint of type CHEST gives from its four lists, any other only from the one that its
    // type names, even if more are filled.
    auto gives = [&](RewardType type) {
      return checkpoint.RewardType == RewardType::CHEST || checkpoint.RewardType == type;
    };
    // Only the first currency entry counts, and it counts as coins; the check for an empty list
    // guards `front()`.
    if (gives(RewardType::COIN) && !checkpoint.CurrencyRewards.empty()) {
      sum.AddOrCombine(CurrencyEpisodeReward{CurrencyType::Coin, checkpoint.CurrencyRewards.front().Quantity});
    }
    if (gives(RewardType::GAMEPLAY_BOOSTER)) {
      for (const auto& booster : checkpoint.GameplayBoosterRewards) sum.AddOrCombine(booster);
    }
    if (gives(RewardType::PRE_BOOSTER)) {
      for (const auto& booster : checkpoint.PreBoosterRewards) sum.AddOrCombine(booster);
    }
    if (!gives(RewardType::TIMED_BOOSTER)) continue;
    for (const auto& booster : checkpoint.TimedBoosterRewards) {
      // A type seen before is overwritten, not added up: 30 minutes followed by 10 of the same
      // booster leave 10, not 40. A new type first gets an empty entry, which the same assignment
      // fills.
      const auto same = std::ranges::find(timed, booster.Type, &FeverCheckpoint::TimedBoosterReward::Type);
      (same == timed.end() ? timed.emplace_back() : *same) = booster;
    }
  }
  return {.CurrencyRewards = sum.Currencies,
          .GameplayBoosterRewards = sum.GameplayBoosters,
          .PreBoosterRewards = sum.PreBoosters,
          .TimedBoosterRewards = timed};
}

Task<> FeatureChests::SetLadderOfFameChestRewards(Vec2 origin, Ladder chest) {
  if (!CanShowChest()) co_return;
  const bool isUnclaimed = chest == Ladder::Unclaimed;
  co_await Open({.Origin = origin,
                 .Position = isUnclaimed ? RewardSpots::GetClaimAllRewardPosition
                                         : RewardSpots::GetEpisodeChestRewardPositionByTier,
                 .ParticleOffset = LowGlow,
                 .DisableParticle = isUnclaimed,
                 .EndsItself = false},
                0.9f);
}

void FeatureChests::SetLadderOfFameClaimAllRewards(Vec2 origin,
                                                   const std::vector<LadderOfFameCheckpointEntity>& claimed) {
  // Has to come before the record is cleared: if `claimed` is the record's own list, clearing it
  // first would leave nothing to queue.
  for (const LadderOfFameCheckpointEntity& step : claimed)
    RewardLists::Of(CopyCheckpoint<FeverCheckpoint>(step)).Queue({});
  PlayedGame().RewardMechanicEntity->LadderOfFame.UnclaimedCheckpoints.clear();
  // Saved after the clearing, or the checkpoints would be stored as still unclaimed.
  SaveManager::SaveRewardMechanicEntity();
  // The rewards are queued by now, so they don't depend on whether this chest can be shown.
  SetLadderOfFameChestRewards(origin, Ladder::Unclaimed);
}

}  // namespace quillon
