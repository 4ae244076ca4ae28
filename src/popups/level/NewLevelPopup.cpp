/*
 * Opens the popup for a new level and writes the player's level number into its title. Without a
 * user record there is no number to show, so it closes at once.
 */
#include "popups/level/NewLevelPopup.h"

#include "app/GameController.h"
#include "app/Localizer.h"
#include "data/records/UserEntity.h"
#include "popups/CombinedPopupManager.h"

namespace quillon {

void CombinedPopupManager::OpenNewLevelPopup() { Show<NewLevelPopup>(); }

void NewLevelPopup::OnStarted() {
  const GameController& game = PlayedGame();
  if (!game.UserEntity) return ClosePopupClick(true);
  TitleText->SetContent(Localizer::GetLocalizedString("key_level_numbered", std::to_string(game.UserEntity->Level)));
}

}  // namespace quillon
