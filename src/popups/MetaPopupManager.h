#pragma once
#include "framework/popups/CombinedPopupManager.h"

namespace quillon {

/// The popups of a scene that is nothing but home. There is no such scene.
class MetaPopupManager : public PopupManager {
 public:
  static CombinedPopupManager* GetInstance() { return CombinedPopupManager::GetInstance(); }
};

}  // namespace quillon
