#pragma once
#include <memory>
#include <string_view>

namespace quillon {

class CombinedPopupManager;
class GameController;
class GameplayScene;
struct TutorialStepData;

/// Shows a new player how to play. There are no lessons yet.
class GameplayTutorialController {
 public:
  /// Whether the lesson that runs is about this tile.
  static bool IsTileInTutorial(std::string_view /*key*/) { return false; }
  /// Begins the first lesson that is due. False if none is.
  static bool ProcessTutorial(GameController& /*game*/, CombinedPopupManager& /*popups*/) { return false; }
  static void InitializeTutorial(const std::shared_ptr<TutorialStepData>& /*stepData*/, GameplayScene& /*scene*/) {}
};

}  // namespace quillon
