/*
 * Opens a popup, and puts the player's current level number into its localized title once the
 * popup starts.
 */
#include "gameplay/start/NewLevelPopup.h"

#include "app/Localizer.h"
#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "popups/CombinedPopupManager.h"

namespace quillon {

void CombinedPopupManager::OpenNewLevelPopup() { Show<NewLevelPopup>(); }

void NewLevelPopup::OnStarted() {
  const std::string level = std::to_string(PlayedGame().UserEntity->Level);
  TitleText->SetContent(Localizer::GetLocalizedString("key_level_numbered", level));
}

}  // namespace quillon
