/*
 * Fills the popup with one package, reports whether the player or the game opened it, and closes
 * it once that package is bought.
 */
#include "shop/SpecialOfferPopup.h"

#include "events/FirebaseEvents.h"
#include "framework/core/MorvelBase.h"

namespace quillon {

void SpecialOfferPopup::Initialize(const std::shared_ptr<SpecialOfferData>& offerData, bool isUserClick) {
  if (offerData) SetDetail(offerData->GetPlatformBasedPackageID());
  const char* byItself = MorvelBase::IsGameplay() ? "auto_gameplay" : "auto_meta";
  EventBus<FirebaseEvents::SetShopTrigger>::Raise({.Trigger = isUserClick ? TriggerPrefix::Hud : byItself});
  // Data from the caller wins; the super deal is opened with null and so sells OfferData.
  ShopBasePackageController->Initialize(offerData ? offerData : OfferData.Shared(),
                                        {.IsPopup = true, .IsMeta = true, .ForcePopup = true});
}

void SpecialOfferPopup::OnEvent(ShopEvents::PurchaseResult e) {
  // Purchases of other packages leave the popup open.
  if (ShopBasePackageController->WasBought(e)) ClosePopupClickNoTutorial(true);
}

}  // namespace quillon
