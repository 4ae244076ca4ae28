/*
 * Finds levels in bundles by number, and maps numbers beyond the last level back into a repeated
 * range.
 */
#include "data/levels/LevelCreateBundleData.h"

namespace quillon {

LevelCreateBundleData::LevelCreateBundleData(std::int32_t bundleSize) {
  for (std::int32_t i = 0; i < bundleSize; i++) LevelCreateDataList.push_back(std::make_shared<LevelCreateData>());
}

LevelPlace GetLevelBundleIndexes(std::int32_t level, std::int32_t bundleSize) {
  if (bundleSize < 1) bundleSize = UsualBundleSize;
  // Level 0 with bundles of 50 lands in bundle 0 at place 49.
  if (level < 1) return {0, level + bundleSize - 1};
  return {(level - 1) / bundleSize + 1, (level - 1) % bundleSize};
}

std::int32_t CalculateLoopLevel(std::int32_t level, std::int32_t maxLevel, std::int32_t loopStart,
                                std::span<const std::int32_t> excluded) {
  if (level <= maxLevel) return level;
  const std::int64_t cycle = std::int64_t(maxLevel) - loopStart - std::ssize(excluded);
  if (loopStart < 0 || cycle < 0) return CalculateLoopLevel(level, UsualLastLevel, UsualLoopStart);
  const std::int64_t over = std::int64_t(level) - maxLevel, rest = cycle == 0 ? over : over % cycle;
  auto played = std::int32_t(loopStart + (rest == 0 ? cycle : rest));
  // The list must ascend, as the walk stops at the first number beyond the result. With last level
  // 10, start 5 and 7 excluded, level 12 gives 7, then 8.
  for (std::int32_t skipped : excluded) {
    if (skipped > played) break;
    played++;
  }
  return played;
}

}  // namespace quillon
