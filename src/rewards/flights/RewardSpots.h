#pragma once
#include <cstdint>

#include "engine/core/Math.h"

namespace quillon {

struct AnimationData;

/// Where rewards stand when several are shown at once, and into how many icons an amount breaks. Spots count from the
/// middle of the screen, in hundreds of a canvas's units, so that they hold under the camera of home as of a level.
struct RewardSpots {
  /// Of the waiting list; `index` counts from 0. All that a win gave starts from one spot.
  static Vec2 GetPositionByTier(std::int32_t tierCount, std::int32_t index, bool levelWin,
                                std::int32_t customPosition = 0);

  // These count from 1.
  /// Rows of one and two, for up to 11.
  static Vec2 GetRegularAnimationPosition(std::int32_t count, std::int32_t index, std::int32_t customPosition = 0);
  /// A fan above a chest, for up to 11.
  static Vec2 GetEpisodeChestRewardPositionByTier(std::int32_t count, std::int32_t index);
  /// Rows of three, for up to 12.
  static Vec2 GetClaimAllRewardPosition(std::int32_t count, std::int32_t index);

  /// So far beyond `to`, on the line that comes from `from`.
  static Vec2 GetDirectionalOffsetVector(Vec2 from, Vec2 to, float offset);

  static std::int32_t GetThresholdAnimatedCount(const AnimationData& animations, std::int32_t quantity);
};

}  // namespace quillon
