/*
 * Fills a popup with the pictures to choose from, tracks the chosen one and carries the choice, or
 * its discarding, to others by events. When the player wants to leave, AskBeforeDiscarding hides
 * the popup, and the answer returns through OnEvent, which shows it again or closes it.
 */
#include "popups/profile/LeaderboardProfileChanger.h"

#include "data/Game.h"
#include "data/assets/AssetHolders.h"
#include "data/assets/CurrencyData.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/LeaderboardEntity.h"
#include "engine/Run.h"
#include "engine/scene/Instantiate.h"
#include "framework/widgets/MorvelButton.h"
#include "home/icons/AvatarUI.h"
#include "popups/CombinedPopupManager.h"

namespace quillon {

void AvatarAreaView::OnCreated() {
  if (const auto holder = MainAssetHolder::GetPopupAssetHolder()) Background->Sprite = holder->NameArea;
}

void LeaderboardProfileChanger::OnCreated() {
  BasePopup::OnCreated();
  const Game& game = PlayedGame();
  InputArea->Sprite = MainAssetHolder::GetPopupAssetHolder()->NameArea;
  userAvatarIndex = game.LeaderboardEntity->picture;
  isGoldPass_ = game.LeaderboardEntity->IsGoldPass();
  for (const SpriteRef& picture : game.AvatarData->AvatarSprites) {
    // Taken before the cell is added, so it is the cell's place in avatarUis_ and the picture's
    // place in AvatarSprites alike. The click handler holds its own copy.
    const auto index = std::int32_t(avatarUis_.size());
    auto& cell = *Instantiate(*AvatarUI, Content.Get()).Get<quillon::AvatarUI>();
    cell.Initialize(picture, {.IsGoldPass = isGoldPass_});
    cell.MorvelButton->ClickAction.Add([this, index] { SelectAvatar(index); }, this);
    avatarUis_.push_back(cell);
  }
  // One that isn't there any more gives way to the first.
  SelectAvatar(std::size_t(userAvatarIndex) < avatarUis_.size() ? userAvatarIndex : 0);
}

void LeaderboardProfileChanger::SelectAvatar(std::int32_t index) {
  if (index == lastSelectedIndex) return;
  // Before the first choice the index is -1, and there is no cell to unmark.
  if (lastSelectedIndex >= 0) avatarUis_[std::size_t(lastSelectedIndex)]->SelectedAvatar(false, isGoldPass_);
  lastSelectedIndex = index;
  avatarUis_.at(std::size_t(index))->SelectedAvatar(true, isGoldPass_);
}

void LeaderboardProfileChanger::ThrowLeaderboardError(const std::string& error) {
  WarningText->ThrowCustomWarning(SaveButton->Place().Position(), error);
}

void LeaderboardProfileChanger::Announce(const std::string& nickName) {
  // Sends the popup along, so that the receiver can report an error to it or close it.
  EventBus<MetaEvents::OnChangeNameDoneClicked>::Raise(
      {.NickName = nickName, .AvatarIndex = lastSelectedIndex, .Popup = this});
}

bool LeaderboardProfileChanger::AskBeforeDiscarding() {
  CombinedPopupManager* popups = CombinedPopupManager::GetInstance();
  if (!popups || !Run::Current().Platform().IsNetworkReachable) return false;
  Owner().SetActive(false);
  popups->ShowAreYouSurePopup();
  return true;
}

// This has to arrive while the popup's owner is switched off. On SaveChanges the popup reappears
// with its entries, and the player still has to save them.
void LeaderboardProfileChanger::OnEvent(MetaEvents::AreYouSurePopupDiscarded e) {
  if (e.SaveChanges) return Owner().SetActive(true);
  EventBus<MetaEvents::ChangeNamePopupDiscarded>::Raise({});
  ClosePopupClick(true);
}

}  // namespace quillon
