/*
 * Decides from which level an obstacle appears: the configuration comes first, the obstacle's own
 * data second.
 */
#include "data/assets/ObstacleData.h"

#include <algorithm>

#include "config/Features.h"
#include "config/VeskClient.h"
#include "config/models/VeskTutorialConfig.h"

namespace quillon {

std::int32_t ObstacleData::GetUnlockLevel() const {
  const auto config = VeskClient::GetFeatureValue<VeskTutorialConfig>(Features::KeyTutorialConfig);
  if (!config) return UnlockLevel;
  // Obstacles go by number there, hence the cast; without an entry, UnlockLevel stands.
  auto found = std::ranges::find(config->ObstacleTutorials, std::int32_t(Type),
                                 &VeskTutorialConfig::ObstacleTutorialModel::ObstacleType);
  return found == config->ObstacleTutorials.end() ? UnlockLevel : found->UnlockLevel;
}

}  // namespace quillon
