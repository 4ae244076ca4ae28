/*
 * Opens the loading popup on a shop event unless one is already there, and closes it on another
 * event or a direct call.
 */
#include "popups/purchase/LoadingPopup.h"

#include "app/CommonPopupManager.h"

namespace quillon {

void CommonPopupManager::CloseLoadingPopup() { DismissPopup(FindPopup<LoadingPopup>(), true); }

void CommonPopupManager::OnEvent(ShopEvents::TriggerLoadingPopup) {
  if (!FindPopup<LoadingPopup>()) Show<LoadingPopup>({.DisableBackground = true});
}

void CommonPopupManager::OnEvent(ShopEvents::DismissLoadingPopup) { CloseLoadingPopup(); }

}  // namespace quillon
