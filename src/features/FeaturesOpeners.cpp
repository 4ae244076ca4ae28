/*
 * Defines those methods of the popup managers that deal with feature popups. The Open and Show
 * methods hand a template or a popup type to Show, with the options of the opening and whatever
 * the popup needs to start. A streak reward takes a longer way: a function is queued with the
 * AutoPopupManager, and ends in ShowStreakPopup when its turn comes.
 */
#include "data/Game.h"
#include "features/FeatureGenericPopupBase.h"
#include "features/FeatureHandler.h"
#include "features/daily/DailyChallengePopup.h"
#include "features/streak/StreakPopup.h"
#include "popups/AutoPopupManager.h"
#include "popups/CombinedPopupManager.h"

namespace quillon {

void CommonPopupManager::OpenFeaturePopup(const FeatureGenericPopupBase& popupTemplate, const PopupOpening& opening,
                                          const BasePopup::PopupCallback& callback) {
  Show(&popupTemplate, opening, callback);
}

void CombinedPopupManager::ShowDailyChallengePopup(bool isWin, const std::function<void()>& action,
                                                   bool fromButtonClick) {
  Show<DailyChallengePopup>({.DisableBackground = true}, DailyChallengePopup::Opening{isWin, action, fromButtonClick});
}

void CombinedPopupManager::ShowStreakPopup(const BasePopup& popupTemplate,
                                           const std::shared_ptr<FeatureHandler>& handler,
                                           const StreakOpening& opening) {
  // Without a handler nothing is saved and no popup opens.
  if (!handler) return;
  SaveManager::SaveRewardMechanicEntity();
  using enum StreakPopup::Opening;
  // AutoScroll wins if both flags are set, and neither of them gives Plain.
  const StreakPopup::Opening way = opening.AutoScroll ? AutoScroll : opening.AnimateRewards ? AnimateRewards : Plain;
  // The function reads `way` by reference, so it must run before this method returns. The cast
  // throws if the template isn't a StreakPopup.
  Show(&popupTemplate, {.DisableBackground = true, .Alpha = 0, .IsUserClick = opening.IsUserClick},
       [&](BasePopup& popup) { dynamic_cast<StreakPopup&>(popup).Initialize(way); });
}

void CombinedPopupManager::AddStreakRewardPopup(BasePopup& popupTemplate,
                                                const std::shared_ptr<FeatureHandler>& handler) {
  // Holds its own share of the handler, as it may run long after this call. The manager is looked
  // up only then, and if there is none, nothing opens.
  auto open = [streak = Ref(popupTemplate), handler] {
    if (CombinedPopupManager* manager = GetInstance()) {
      manager->ShowStreakPopup(*streak, handler, {.AnimateRewards = true});
    }
  };
  PlayedGame().AutoPopupManager->AddPendingRewardPopup(popupTemplate, 1, open, FeatureID::Streak);
}

void CombinedPopupManager::ShowStreakEligibilityPopup(const BasePopup& popupTemplate, bool isUserClick) {
  Show(&popupTemplate, {.IsUserClick = isUserClick}, [](BasePopup& popup) {
    // Without a streak handler the popup is shown all the same, but not initialized.
    if (const FeatureHandler* streak = FeatureHandler::GetFeatureHandlerWithId(FeatureID::Streak)) {
      dynamic_cast<FeatureGenericPopupBase&>(popup).Initialize(streak->FeatureRuntimeData.GetContent());
    }
  });
}

}  // namespace quillon
