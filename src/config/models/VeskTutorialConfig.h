#pragma once
#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "data/records/Limits.h"
#include "events/kinds/FeatureID.h"
#include "events/kinds/TutorialTriggerAction.h"

namespace quillon {

/// At which levels things are explained. No service sends it, so the levels in `TutorialGeneralData.json` hold.
struct VeskTutorialConfig {
  struct ObstacleTutorialModel {
    std::int32_t ObstacleType = 0;  ///< a `TileType`
    std::int32_t UnlockLevel = 0;

    using Members =
        Fields<Field<&ObstacleTutorialModel::ObstacleType>, CountField<&ObstacleTutorialModel::UnlockLevel>>;
  };
  struct TutorialStepModel {
    std::int32_t Index = 0;
    std::int32_t Level = 0;

    using Members = Fields<Field<&TutorialStepModel::Index>, Field<&TutorialStepModel::Level>>;
  };

  bool IsDefault = false;
  std::vector<ObstacleTutorialModel> ObstacleTutorials;
  std::vector<TutorialStepModel> TutorialSteps;

  using Members = Fields<Field<&VeskTutorialConfig::IsDefault>, Field<&VeskTutorialConfig::ObstacleTutorials>,
                         Field<&VeskTutorialConfig::TutorialSteps>>;
  std::string_view DefaultResource() const { return "default_tutorial_config"; }

  /// None, since no service sends it.
  static std::shared_ptr<VeskTutorialConfig> GetConfig();
};

/// When a feature explains itself with a tooltip.
struct FeatureTutorialModel {
  FeatureID ID{};
  std::vector<TutorialTriggerAction> TriggerActions;

  using Members = Fields<Field<&FeatureTutorialModel::ID>, Field<&FeatureTutorialModel::TriggerActions>>;
};

/// What makes features explain themselves.
struct VeskFeatureTutorialConfig {
  bool IsDefault = false;
  std::vector<FeatureTutorialModel> FeatureTutorialModels;

  using Members =
      Fields<Field<&VeskFeatureTutorialConfig::IsDefault>, Field<&VeskFeatureTutorialConfig::FeatureTutorialModels>>;
  std::string_view DefaultResource() const { return "default_feature_tutorial_config"; }
};

}  // namespace quillon
