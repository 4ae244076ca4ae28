#pragma once
#include "app/GameScreenType.h"
#include "engine/core/ClassState.h"
#include "engine/scene/Component.h"

namespace quillon {

class MorvelScene;

/// Switches between home and gameplay, the two parts of the combined scene. It doesn't switch yet.
class CombinedSceneController : public Component {
 public:
  static CombinedSceneController* Instance() { return instance_->Get(); }
  static inline ClassState<GameScreenType> CurrentScreen;

  /// The part in front.
  const Ref<MorvelScene>& ActiveSubScene() const { return activeSubScene_; }
  void SetActiveSubScene(Ref<MorvelScene> scene) { activeSubScene_ = scene; }

  void OnCreated() override { *instance_ = this; }

 private:
  static inline ClassState<Ref<CombinedSceneController>> instance_;
  Ref<MorvelScene> activeSubScene_;
};

}  // namespace quillon
