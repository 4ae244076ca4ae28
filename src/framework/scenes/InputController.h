#pragma once
#include "engine/core/Task.h"
#include "engine/scene/Component.h"

namespace quillon {

/// Listens to the back key. Each scene has one.
class InputController : public Component {
 public:
  /// Blocks input for so many seconds of game time.
  static void BlockInputForDuration(float duration);

  void OnStep() override;

 private:
  static Task<> SendBackButton();
};

}  // namespace quillon
