#pragma once
#include "events/GameplayEvents.h"
#include "popups/CombinedPopupManager.h"

namespace quillon {

/// The popups of a scene that is nothing but gameplay. There is no such scene today: `GetInstance` answers the manager
/// of the combined one.
class GameplayPopupManager : public CommonPopupManager,
                             public IEventReceiver<GameplayEvents::SetBoosterAnimationSorting> {
 public:
  static CombinedPopupManager* GetInstance() { return CombinedPopupManager::GetInstance(); }

  /// Opens the settings next to their button, or closes them.
  void OpenGameplaySettings(Ref<Object> button);
  void OpenGameplayBoosterPopup(PreBoosterType type);
  /// Asks whether the player wants to lose what is at stake.
  void OpenLevelQuitPopup(std::int32_t starCount, bool spentLifeToEnter, Ref<GameplayScene> gameplayScene);

 protected:
  void GoBack(SceneName) override { EventBus<GameplayEvents::SetLevelQuitPopup>::Raise({}); }
  /// All but the tiles that a booster moves goes dark.
  void OnEvent(GameplayEvents::SetBoosterAnimationSorting e) override;
};

}  // namespace quillon
