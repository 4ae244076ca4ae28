#include "popups/CombinedPopupManager.h"

namespace quillon {

void CombinedPopupManager::OnEnabled() {
  PopupManager::OnEnabled();
  SetInstance(this);
}

void CombinedPopupManager::GoBack(SceneName scene) {
  if (scene != SceneName::GameplayScene) OpenMetaQuitPopup();
}

}  // namespace quillon
