#pragma once
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "data/levels/LevelCreateData.h"

namespace quillon {

/// The levels that are delivered and loaded together. Where no level was made yet, there is none or an empty one.
struct LevelCreateBundleData {
  std::vector<std::shared_ptr<LevelCreateData>> LevelCreateDataList;

  using Members = Fields<Field<&LevelCreateBundleData::LevelCreateDataList, "bl">>;

  LevelCreateBundleData() = default;
  /// A new bundle of empty levels.
  explicit LevelCreateBundleData(std::int32_t bundleSize);
};

// The levels that come with the game.
inline constexpr std::int32_t UsualBundleSize = 50, UsualLastLevel = 1600, UsualLoopStart = 600;

/// Where a level stands in the bundles: in which one, from 1, and at which place of its list.
struct LevelPlace {
  std::int32_t Bundle;
  std::int32_t Index;

  friend bool operator==(const LevelPlace&, const LevelPlace&) = default;
};
/// A bundle size below 1, which only damaged settings have, counts as the usual one.
LevelPlace GetLevelBundleIndexes(std::int32_t level, std::int32_t bundleSize);

/// The level that is played as number `level`. Behind the last one, `maxLevel`, all from `loopStart` on come again and
/// again, except for the excluded ones. Damaged settings, which leave none to come again, count as the usual ones.
std::int32_t CalculateLoopLevel(std::int32_t level, std::int32_t maxLevel, std::int32_t loopStart,
                                std::span<const std::int32_t> excluded = {});

}  // namespace quillon
