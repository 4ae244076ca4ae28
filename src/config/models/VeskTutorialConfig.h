#pragma once
#include <cstdint>
#include <vector>

#include "engine/core/Fields.h"

namespace quillon {

/// At which levels things are explained.
struct VeskTutorialConfig {
  struct ObstacleTutorialModel {
    std::int32_t ObstacleType = 0;  ///< a `TileType`
    std::int32_t UnlockLevel = 0;

    using Members = Fields<Field<&ObstacleTutorialModel::ObstacleType>, Field<&ObstacleTutorialModel::UnlockLevel>>;
  };
  struct TutorialStepModel {
    std::int32_t Index = 0;
    std::int32_t Level = 0;

    using Members = Fields<Field<&TutorialStepModel::Index>, Field<&TutorialStepModel::Level>>;
  };

  std::vector<ObstacleTutorialModel> ObstacleTutorials;
  std::vector<TutorialStepModel> TutorialSteps;

  using Members = Fields<Field<&VeskTutorialConfig::ObstacleTutorials>, Field<&VeskTutorialConfig::TutorialSteps>>;
};

}  // namespace quillon
