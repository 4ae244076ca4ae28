#pragma once

namespace quillon {

/// Opens and stacks popups. It opens none yet.
class PopupManager {
 public:
  /// Whether its tutorial has a step that the player has to finish.
  static bool IsTutorialActive() { return false; }
};

}  // namespace quillon
