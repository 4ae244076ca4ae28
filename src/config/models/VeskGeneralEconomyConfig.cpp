/*
 * Looks up boosters and level rewards by type in the configured lists. Each lookup goes through
 * `Find`, which takes the first match, so a second entry for the same type has no effect. The
 * booster getters pass its null on to the caller, while the level getters turn it into 0.
 */
#include "config/models/VeskGeneralEconomyConfig.h"

#include <algorithm>
#include <cmath>

namespace quillon {

// The result points into the vector itself, so it must not be kept once the vector is changed or
// gone.
template <class Model, class Type>
static const Model* Find(const std::vector<Model>& models, Type Model::* type, Type wanted) {
  auto found = std::ranges::find(models, wanted, type);
  return found == models.end() ? nullptr : &*found;
}

const VeskGameplayBoosterItemModel* VeskBoosterConfig::GetBoosterModel(GameplayBoosterType type) const {
  return Find(GameplayBoosterModels, &VeskGameplayBoosterItemModel::GameplayBoosterType, type);
}
const VeskPreBoosterItemModel* VeskBoosterConfig::GetBoosterModel(PreBoosterType type) const {
  return Find(PreBoosterModels, &VeskPreBoosterItemModel::PreBoosterType, type);
}
const VeskTimedBoosterItemModel* VeskBoosterConfig::GetBoosterModel(TimedBoosterType type) const {
  return Find(TimedBoosterModels, &VeskTimedBoosterItemModel::TimedBoosterType, type);
}

std::int32_t VeskGeneralEconomyConfig::GetLevelCoin(LevelData::LevelType type) const {
  const VeskLevelRewardModel* reward = Find(LevelRewardList, &VeskLevelRewardModel::LevelType, type);
  return reward ? reward->CoinReward : 0;
}

std::int32_t VeskGeneralEconomyConfig::GetLevelLikes(LevelData::LevelType type, std::int32_t tileCount) const {
  const VeskLevelRewardModel* reward = Find(LevelRewardList, &VeskLevelRewardModel::LevelType, type);
  // Rounds up, so that a part counts as a whole like: 0.5 for each of 25 tiles makes 12.5, which
  // gives 13.
  return reward ? std::int32_t(std::ceil(reward->LikeMultiplier * float(tileCount))) : 0;
}

}  // namespace quillon
