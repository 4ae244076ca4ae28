#pragma once
#include <cstdint>
#include <functional>

#include "engine/core/Task.h"
#include "rewards/RewardLists.h"
#include "rewards/flights/RewardSpots.h"

namespace quillon {

/// The way in which icons spring out.
enum class EpisodeAnimationType : std::int32_t { EpisodeChest, LevelChest, DailyReward };

/// Of the currencies in the chest of an episode only coins have icons; in that of a feature also stars, likes and gems.
enum class ChestForm { Episode, Feature };

/// What springs out of a chest at home, and how.
struct ChestBurst {
  Vec2 Origin;  ///< in units of the canvas, from the middle of the screen
  RewardLists Rewards;
  ChestForm Form = ChestForm::Episode;
  EpisodeAnimationType Type = EpisodeAnimationType::EpisodeChest;
  Vec2 (*Position)(std::int32_t count, std::int32_t index) = RewardSpots::GetEpisodeChestRewardPositionByTier;
  Vec2 ParticleOffset;  ///< of the glow behind the chest
  bool DisableParticle = false;
  std::function<void()> EndCallback;
  bool AddRewardParticle = false;
  bool EndsItself = true;  ///< off where the chest's screen does all that follows
};

/// Whether home and the player's records are there.
bool CanShowChest();

/// Fans the rewards out and lights the glow; when the task ends, the player may tap again. That tap sends them home.
Task<> StartEpisodeAnimations(ChestBurst burst);
/// They fly from the chest to their counters, and the landing of the last ends it: input is free, the callback runs,
/// and whatever waited for it gets its turn.
void SendChestRewardsHome();

/// The higher, the earlier in a fan.
std::int32_t GetCurrencyPriority(CurrencyType type);

}  // namespace quillon
