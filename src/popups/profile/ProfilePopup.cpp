/*
 * Shows the player's present name and lets him save another picture, with the name passed along
 * unchanged. Saving and closing both compare lastSelectedIndex with userAvatarIndex, so an
 * unchanged choice announces nothing and closes without a question.
 */
#include "popups/profile/ProfilePopup.h"

#include "data/Game.h"
#include "data/assets/AssetHolders.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/LeaderboardEntity.h"
#include "popups/CombinedPopupManager.h"

namespace quillon {

void CombinedPopupManager::ShowProfilePopup() { Show<ProfilePopup>({.DisableBackground = true}); }

void ProfilePopup::OnCreated() {
  LeaderboardProfileChanger::OnCreated();
  UsernameText->SetColor(MainAssetHolder::GetCommonAssetHolder()->AltTextColor);
  UsernameText->SetContent(PlayedGame().LeaderboardEntity->display_name);
}

void ProfilePopup::SelectAvatar(std::int32_t index) {
  SaveButton->SetButtonStatus(index != userAvatarIndex);
  LeaderboardProfileChanger::SelectAvatar(index);
}

void ProfilePopup::SaveClick() {
  if (lastSelectedIndex != userAvatarIndex) Announce(PlayedGame().LeaderboardEntity->display_name);
}

void ProfilePopup::CloseClicked() {
  // The question is put only when the choice has changed, and a true answer from it keeps the
  // popup open.
  if (lastSelectedIndex == userAvatarIndex || !AskBeforeDiscarding()) ClosePopupClick(true);
}

}  // namespace quillon
