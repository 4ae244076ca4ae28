#pragma once
#include "framework/core/MorvelSingletonSubscriber.h"
#include "framework/popups/TriggerPoint.h"
#include "popups/TutorialController.h"

namespace quillon {

/// Opens and stacks popups. It opens none yet.
class PopupManager : public MorvelSingletonSubscriber<PopupManager> {
 public:
  static inline ClassState<TriggerPoint> LastTriggerPoint;

  Ref<quillon::TutorialController> TutorialController;

  static bool IsAnyPopupActive() { return false; }
  /// Whether its tutorial has a step that the player has to finish.
  static bool IsTutorialActive() { return false; }
};

}  // namespace quillon
