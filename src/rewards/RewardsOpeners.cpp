/*
 * Holds the members of CombinedPopupManager that open reward popups. One class,
 * LevelChestInfoPopup, serves three of them: two name a layout of their own, and each passes a
 * different string to the popup.
 */
#include "popups/CombinedPopupManager.h"
#include "rewards/DailyGiftPopup.h"
#include "rewards/chests/LevelChestPopups.h"

namespace quillon {

void CombinedPopupManager::OpenLevelChestInfoPopup() { Show<LevelChestInfoPopup>({}, "level_chest"); }

void CombinedPopupManager::OpenFeverInfoPopup() {
  PopupManager::Instance()->ShowLayout<LevelChestInfoPopup>("FeverInfoPopup", {}, "bubble");
}

void CombinedPopupManager::OpenFeverBalloonInfoPopup() {
  PopupManager::Instance()->ShowLayout<LevelChestInfoPopup>("FeverBalloonInfoPopup", {}, "balloon");
}

void CombinedPopupManager::ShowDailyGift(const std::shared_ptr<const VeskDailyGiftConfig>& config) {
  Show<DailyGiftPopup>({.DisableBackground = true}, config);
}

}  // namespace quillon
