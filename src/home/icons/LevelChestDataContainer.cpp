/*
 * Finds the two chest levels between which a player's level lies and turns them into a goal and a
 * progress for the bar. The container recomputes both on each call and enters the goal in the
 * reward controller, where a changed goal moves the former one to LastChestLevel.
 */
#include "home/icons/LevelChestDataContainer.h"

#include <algorithm>
#include <limits>

#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {

static std::int32_t LastLevelOf(const LevelChestModel& chest) {
  return chest.Interval < 1 ? chest.Level : std::max(chest.Level, chest.LastLevel);
}

ChestStretch FindChestStretch(const VeskLevelChestConfig& config, std::int32_t level) {
  const std::vector<LevelChestModel>& list = config.LevelChestList;
  auto isPassed = [level](const LevelChestModel& chest) {
    return chest.Level <= level || (chest.Interval > 0 && chest.LastLevel != 0 && chest.LastLevel < level);
  };
  // The last entry can't be skipped, so at() throws only for an empty list.
  std::size_t entry = 0;
  while (entry + 1 < list.size() && isPassed(list[entry])) ++entry;
  const LevelChestModel& goal = list.at(entry);

  if (goal.Level > level || goal.Interval < 1) {
    return {entry == 0 ? config.ShowLevel : LastLevelOf(list[entry - 1]), goal.Level, entry};
  }
  // With a chest at 20 that repeats every 10, level 37 gives 37 - 17 % 10 = 30 and a next chest at
  // 40; level 30 itself starts that stretch with no progress.
  const auto passed = std::int32_t(level - (std::int64_t(level) - goal.Level) % goal.Interval);
  const std::int64_t next =
      std::min<std::int64_t>(std::int64_t(passed) + goal.Interval, std::numeric_limits<std::int32_t>::max());
  return {passed, std::int32_t(next), entry};
}

LevelChestDataContainer::LevelChestDataContainer(std::shared_ptr<const VeskLevelChestConfig> config)
    : config_(std::move(config)) {
  SetGoalAndProgress(PlayedGame().UserEntity->Level);
}

void LevelChestDataContainer::SetGoalAndProgress(std::int32_t level) {
  constexpr std::int64_t longest = 1'000'000;
  const ChestStretch stretch = FindChestStretch(*config_, level);
  CurrentChestGoal = config_->LevelChestList[stretch.Entry];
  GoalLevel = stretch.End;
  // At least 1, so that a bar without progress doesn't pass for a full one.
  CurrentIntervalGoal = std::int32_t(std::clamp<std::int64_t>(std::int64_t(stretch.End) - stretch.Start, 1, longest));
  CurrentIntervalProgress =
      std::int32_t(std::clamp<std::int64_t>(std::int64_t(level) - stretch.Start, 0, CurrentIntervalGoal));
  RewardMechanicController& state = *PlayedGame().RewardMechanicController;
  if (state.CurrentChestGoal.first != GoalLevel) state.LastChestLevel = state.CurrentChestGoal.first;
  state.CurrentChestGoal = {GoalLevel, CurrentChestGoal};
}

}  // namespace quillon
