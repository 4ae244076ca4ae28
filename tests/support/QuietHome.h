#pragma once
#include <utility>

#include "config/Features.h"
#include "config/models/VeskAutoPopupConfig.h"
#include "data/Game.h"
#include "data/records/TutorialEntity.h"
#include "engine/core/EnumNames.h"
#include "engine/core/json/Json.h"
#include "playtest/Player.h"
#include "popups/tutorial/TutorialStep.h"

namespace quillon {

/// For `PlayerStart::Remote`: only the popups of these features open by themselves, at home and after a win.
inline std::pair<std::string, std::string> OnlyOpens(const KnownFeatures& features,
                                                     AutoPopupOpenRule moment = AutoPopupOpenRule::OpenAfterAllTokens) {
  VeskAutoPopupConfig config;
  for (GameScreenType screen : {GameScreenType::Main, GameScreenType::LevelWin})
    config.ScreenConfigList.push_back({.ScreenType = screen, .RuleList = {{moment, features}}});
  return {std::string(Features::KeyAutoPopupConfig), ToJson(config)};
}

/// A player at whose home no popup opens by itself, and who knows all features but one.
inline PlayerStart AtQuietHome(std::int32_t level, FeatureID newFeature = FeatureID::None) {
  const auto knowFeatures = [newFeature](Game& game) {
    for (FeatureID feature : EnumValues<FeatureID>()) {
      if (feature != newFeature)
        game.TutorialEntity->AddFeatureTutorial(std::int32_t(feature), TutorialStep::FeatureSeen);
    }
  };
  return {.Level = level, .Remote = {OnlyOpens({})}, .Arrange = knowFeatures};
}

}  // namespace quillon
