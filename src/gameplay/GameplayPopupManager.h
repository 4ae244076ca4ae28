#pragma once
#include "framework/popups/CombinedPopupManager.h"
#include "gameplay/GameplayEvents.h"

namespace quillon {

/// The popups of a scene that is nothing but gameplay. There is no such scene.
class GameplayPopupManager : public PopupManager {
 public:
  static CombinedPopupManager* GetInstance() { return CombinedPopupManager::GetInstance(); }

 protected:
  void GoBack(SceneName) override { EventBus<GameplayEvents::SetLevelQuitPopup>::Raise({}); }
};

}  // namespace quillon
