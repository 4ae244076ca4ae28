#pragma once
#include <cstdint>
#include <vector>

#include "rewards/WaitingRewards.h"
#include "rewards/flights/AnimatedRewardBooster.h"

namespace quillon {

struct RewardTargets;

/// How a group of rewards that fly together sets off.
struct TierStart {
  float Delay = 0;  ///< of its first reward
  std::int32_t CustomPosition = 0;
};

/// Lets the rewards of one tier of the waiting list appear in the middle of the screen and fly to their counters. The
/// landing of the last ends the tier. False if none of them has an icon, or anywhere to go.
bool StartTierFlights(const std::vector<AnimatedRewardParameters>& rewards, const RewardTargets& targets,
                      const TierStart& start);

/// A reward of two pictures, by itself. Only the gallery shows one.
struct ObjectFlight {
  std::int32_t Quantity = 0;
  SpriteRef Sprite, SecondarySprite;
  Vec2 Spot;
  Ref<Object> Target;
  float Delay = 0;
};
void AnimateObject(const ObjectFlight& object, const RewardTargets& targets);

}  // namespace quillon
