#pragma once
#include "engine/core/Task.h"
#include "engine/scene/References.h"

namespace quillon {

/// The very first scene: while the maker's logo is shown it brings the texts of the player's language, and then hands
/// over to the splash scene.
class MorvelSplashController : public Component {
 public:
  Ref<Object> LocalizerTemplate;
  Ref<Object> Parent;  ///< what goes once the splash scene is there
  using Members = Fields<Field<&MorvelSplashController::LocalizerTemplate>, Field<&MorvelSplashController::Parent>>;

  void OnCreated() override;
  void OnStarted() override;
  void OnStep() override;

 private:
  Task<> InitializeLocalizationTables(Task<> localization);

  float elapsedTime_ = 0;
  bool sceneLoading_ = false;
  bool localizationTableInitFinished_ = false;
};

/// Has the engine read the texts of the player's language.
Task<> InitLocalization();

}  // namespace quillon
