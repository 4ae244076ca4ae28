#pragma once
#include "engine/core/Task.h"
#include "engine/scene/References.h"

namespace quillon {

/// Hands the first scene over to the splash scene at once. It brings no texts, and home waits for them, so the game's
/// own first scene has the `MorvelSplashController` instead.
class OpeningScene : public Component {
 public:
  void OnStarted() override;

 private:
  static Task<> LoadSplashScene();
};

}  // namespace quillon
