/*
 * Decides at which level a tutorial step comes: a configured step with the same Index wins,
 * whatever the group.
 */
#include "data/assets/TutorialData.h"

#include <algorithm>

#include "config/Features.h"
#include "config/VeskClient.h"
#include "config/models/VeskLevelConfig.h"
#include "config/models/VeskTutorialConfig.h"

namespace quillon {

std::int32_t TutorialStepData::GetLevelGroupAB() const {
  if (const auto config = VeskClient::GetFeatureValue<VeskTutorialConfig>(Features::KeyTutorialConfig)) {
    auto step = std::ranges::find(config->TutorialSteps, Index, &VeskTutorialConfig::TutorialStepModel::Index);
    if (step != config->TutorialSteps.end()) return step->Level;
  }
  // Any group but A, even an empty one, takes the level of group B.
  return VeskLevelConfig::GetGroup() == "A" ? TutorialStepLevel : TutorialStepLevelGroupB;
}

}  // namespace quillon
