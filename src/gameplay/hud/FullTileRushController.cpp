/*
 * Adds up a level's seconds, picks the star limits for its type and rates the time that is left.
 */
#include "gameplay/hud/FullTileRushController.h"

#include <algorithm>

#include "data/levels/LevelData.h"

namespace quillon {

FullTileRushController::FullTileRushController(const LevelData& levelData, const Config& config) {
  using Type = LevelData::LevelType;
  // Without a config there are no shares, and the level gives one star at most.
  if (config) {
    if (levelData.Type == Type::FullTileRush) earnStarPercentages_ = config->EarnStarPercentages;
    if (levelData.Type == Type::FullTileRushHard) earnStarPercentages_ = config->EarnStarPercentagesHard;
    if (levelData.Type == Type::FullTileRushSuperHard) earnStarPercentages_ = config->EarnStarPercentagesSuperHard;
    levelEndOfferAddSeconds_ = config->LevelEndOfferAddSeconds;
  }
  for (std::int64_t seconds : levelData.LevelSeconds.value_or(std::vector<std::int64_t>())) {
    levelDuration_ += float(seconds);
  }
  RemainingDuration = levelDuration_;
}

std::int32_t FullTileRushController::GetResultStarCount() const {
  // A level without seconds starts with 0 left and returns here, before the division by its
  // duration.
  if (RemainingDuration <= 0) return 0;
  const double left = RemainingDuration / double(levelDuration_) * 100;
  // With 60 of 120 seconds left and shares of 25, 50 and 75, left is 50. Only 25 is exceeded,
  // since an equal share doesn't count, so the result is 2.
  return 1 + std::int32_t(std::ranges::count_if(earnStarPercentages_, [&](int share) { return left > share; }));
}

}  // namespace quillon
