/*
 * Opens the popup for a failed purchase, with a callback that takes the loading popup away, and
 * tells listeners when it is gone.
 */
#include "popups/purchase/PurchaseFailurePopup.h"

#include "app/Feedback.h"
#include "data/assets/AssetHolders.h"
#include "data/assets/MainAssetHolder.h"
#include "engine/ui/Canvas.h"
#include "framework/core/MorvelBase.h"
#include "popups/CombinedPopupManager.h"
#include "shop/SpecialOfferPopup.h"

namespace quillon {

void CommonPopupManager::ShowPurchaseFailurePopup() {
  Show(Template<PurchaseFailurePopup>(), {.DisableBackground = true, .CrushPopups = true},
       [this](BasePopup&) { CloseLoadingPopup(); });
}

void PurchaseFailurePopup::OnCreated() {
  BasePopup::OnCreated();
  if (const auto holder = MainAssetHolder::GetPopupAssetHolder()) ExclamationImage->Sprite = holder->Exclamation;
}

void PurchaseFailurePopup::OnStarted() {
  PlaySound(Sounds::Refusal);
  const CombinedPopupManager* popups = CombinedPopupManager::GetInstance();
  // The canvas gets a sorting of its own only in meta, with a special offer popup present.
  if (MorvelBase::IsMeta() && popups && popups->FindPopup<SpecialOfferPopup>())
    Owner().Get<Canvas>()->OverridesSorting = true;
}

void PurchaseFailurePopup::OnDestroyed() {
  BasePopup::OnDestroyed();
  // Raised on destruction instead of from a button, so listeners hear of it whichever way the
  // popup was closed.
  EventBus<CommonEvents::PurchaseFailDismissed>::Raise({});
}

}  // namespace quillon
