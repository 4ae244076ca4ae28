/*
 * Shows the question and passes the answer on as an event, since it doesn't know the popup that
 * waits.
 */
#include "popups/profile/AreYouSurePopup.h"

#include "data/assets/AssetHolders.h"
#include "data/assets/MainAssetHolder.h"
#include "popups/CombinedPopupManager.h"

namespace quillon {

void CombinedPopupManager::ShowAreYouSurePopup() { Show<AreYouSurePopup>({.DisableBackground = true}); }

void AreYouSurePopup::OnCreated() {
  BasePopup::OnCreated();
  if (const auto holder = MainAssetHolder::GetCommonAssetHolder()) DescriptionText->SetColor(holder->AltTextColor);
}

// False throws the changes away; true only brings the waiting popup back, and saves nothing by
// itself.
void AreYouSurePopup::Answer(bool saveChanges) {
  EventBus<MetaEvents::AreYouSurePopupDiscarded>::Raise({.SaveChanges = saveChanges});
  ClosePopupClick(true);
}

}  // namespace quillon
