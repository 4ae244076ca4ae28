#pragma once
#include "engine/core/ClassState.h"
#include "framework/popups/TriggerPoint.h"

namespace quillon {

/// Opens and stacks popups. It opens none yet.
class PopupManager {
 public:
  static inline ClassState<TriggerPoint> LastTriggerPoint;

  static bool IsAnyPopupActive() { return false; }
  /// Whether its tutorial has a step that the player has to finish.
  static bool IsTutorialActive() { return false; }
};

}  // namespace quillon
