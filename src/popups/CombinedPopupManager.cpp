/*
 * Enters itself as the current popup manager when enabled; on going back, a reward screen in front
 * takes precedence over quitting.
 */
#include "popups/CombinedPopupManager.h"

#include "features/checkpoints/RewardScreen.h"

namespace quillon {

void CombinedPopupManager::OnEnabled() {
  PopupManager::OnEnabled();
  SetInstance(this);
}

void CombinedPopupManager::GoBack(SceneName scene) {
  if (RewardScreen* screen = RewardScreen::InFront()) return screen->GoOn();
  if (scene != SceneName::GameplayScene) OpenMetaQuitPopup();
}

}  // namespace quillon
