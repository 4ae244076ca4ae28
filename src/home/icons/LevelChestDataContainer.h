#pragma once

#include <memory>

#include "config/models/VeskBalanceConfig.h"

namespace quillon {

/// The levels between one chest and the next.
struct ChestStretch {
  std::int32_t Start = 0;
  std::int32_t End = 0;   ///< the level that brings the chest
  std::size_t Entry = 0;  ///< of the list
};

/// The stretch in which a level lies. A player who stands on a chest's level has had that chest: it is booked with the
/// win that leads there. The list must not be empty. Behind a last chest that doesn't repeat, the stretch stays the one
/// that led to it.
ChestStretch FindChestStretch(const VeskLevelChestConfig& config, std::int32_t level);

/// How far the player has come on the way to the next level chest.
class LevelChestDataContainer {
 public:
  LevelChestModel CurrentChestGoal;
  std::int32_t CurrentIntervalGoal = 0;  ///< in levels, like the next
  std::int32_t CurrentIntervalProgress = 0;
  std::int32_t GoalLevel = 0;

  /// At the player's level.
  explicit LevelChestDataContainer(std::shared_ptr<const VeskLevelChestConfig> config);

  /// Also tells the board which chest is next.
  void SetGoalAndProgress(std::int32_t level);

 private:
  std::shared_ptr<const VeskLevelChestConfig> config_;
};

}  // namespace quillon
