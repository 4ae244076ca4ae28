/*
 * Turns a purchase result into feedback and leads the player on once he continues. A success
 * outside the season pass opens this popup, a season pass success raises an event of its own, and
 * a failure only closes the loading popup. Continuing closes the popup first, then goes on to the
 * next popup or animates the waiting rewards, depending on the scene and on what is still open.
 */
#include "popups/purchase/PurchaseSuccessPopup.h"

#include "app/Feedback.h"
#include "data/Game.h"
#include "data/assets/AssetHolders.h"
#include "data/assets/MainAssetHolder.h"
#include "events/kinds/Sounds.h"
#include "framework/core/MorvelBase.h"
#include "popups/AutoPopupManager.h"
#include "popups/CombinedPopupManager.h"
#include "rewards/RewardAnimationController.h"
#include "seasonpass/SeasonLook.h"

namespace quillon {

void CommonPopupManager::ShowPurchaseSuccessPopup() {
  // A second success while the popup is active opens no other one and only takes the loading popup
  // away.
  if (IsPopupOfTypeActive<PurchaseSuccessPopup>()) return CloseLoadingPopup();
  Show(Template<PurchaseSuccessPopup>(), {.DisableBackground = true}, [this](BasePopup&) { CloseLoadingPopup(); });
}

void CommonPopupManager::OnEvent(ShopEvents::PurchaseResult e) {
  // Stops before CloseLoadingPopup, so a result that isn't to be shown leaves the loading popup as
  // it is.
  if (!e.ShowResultPopup) return;
  if (e.IsSuccess && !e.IsSeasonPass) return ShowPurchaseSuccessPopup();

  CloseLoadingPopup();
  if (!e.IsSuccess) return;
  EventBus<ShopEvents::OpenSeasonPassPurchaseSuccessPopup>::Raise({e.TransactionID});
  ShowGoldenFrameToOthers();
}

void PurchaseSuccessPopup::OnCreated() {
  BasePopup::OnCreated();
  const auto holder = MainAssetHolder::GetPopupAssetHolder();
  if (holder && TickImage) TickImage->Sprite = holder->Tick;
}

void PurchaseSuccessPopup::OnStarted() { PlaySound(Sounds::PurchaseSuccess); }

void PurchaseSuccessPopup::OnDisabled() {
  BasePopup::OnDisabled();
  EventBus<CommonEvents::SetPopupBackgroundOrderInLayer>::Raise({.Order = PopupManager::OrdinaryDimOrder});
}

/// One that has hidden itself for the time of the purchase doesn't count.
static bool IsAnyPopupShown() {
  const PopupManager* popups = PopupManager::Instance();
  return popups &&
         std::ranges::any_of(popups->ActivePopups(), [](const Ref<BasePopup>& popup) { return popup->IsShown(); });
}

void PurchaseSuccessPopup::ClickActionContinue() {
  ClosePopupClick(true);
  const Game& game = PlayedGame();
  if (!MorvelBase::IsMeta()) {
    // Leaves the method altogether, so the continue event at the end isn't raised either.
    if (IsAnyPopupShown()) return;
    game.AutoPopupManager->IsNextPopupOpened();
  } else if (!CombinedPopupManager::GetInstance()) {
    game.RewardAnimationController->AnimateWaitingRewards({});
  } else if (!PopupManager::IsAnyPopupActive()) {
    // While some popup is still active this is skipped, and only the event below may go out.
    game.RewardAnimationController->AnimateWaitingRewards([] { PlayedGame().AutoPopupManager->GoOnAfterRewards(); });
  }
  if (RaisesContinue()) EventBus<CommonEvents::PurchaseSuccessContinueClicked>::Raise({});
}

}  // namespace quillon
