#pragma once
#include "app/GameController.h"
#include "data/records/TutorialEntity.h"
#include "engine/core/EnumNames.h"
#include "events/kinds/FeatureID.h"
#include "playtest/Player.h"
#include "popups/tutorial/TutorialStep.h"

namespace quillon {

/// A player at whose home no popup opens by itself, and who knows all features but one.
inline PlayerStart AtQuietHome(std::int32_t level, FeatureID newFeature = FeatureID::None) {
  const auto knowFeatures = [newFeature](GameController& game) {
    for (FeatureID feature : EnumValues<FeatureID>()) {
      if (feature != newFeature)
        game.TutorialEntity->AddFeatureTutorial(std::int32_t(feature), TutorialStep::FeatureSeen);
    }
  };
  return {.Level = level,
          .Remote = {{"ql_auto_popup_config", R"({"ScreenConfigList": [{"ScreenType": "None"}]})"}},
          .Arrange = knowFeatures};
}

}  // namespace quillon
