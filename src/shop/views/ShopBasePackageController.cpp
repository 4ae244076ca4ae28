/*
 * Holds what the shop's rows and offers share: the package, the place it is sold in, its price and
 * the click on its button. Initialize must run before the price or the click can do anything. A
 * click ends in an event that asks for the purchase, and WasBought matches a later result to this
 * package by its id.
 */
#include "shop/views/ShopBasePackageController.h"

#include "engine/Run.h"
#include "engine/scene/Object.h"
#include "engine/ui/Text.h"
#include "framework/utils/UtilsGeneral.h"
#include "framework/widgets/MorvelButton.h"
#include "popups/WarningText.h"
#include "shop/IAPController.h"
#include "shop/catalogue/ShopData.h"

namespace quillon {

void ShopBasePackageController::Initialize(Package package, SalePlace place) {
  package_ = std::move(package);
  place_ = place;
  ShowPrice();
}

void ShopBasePackageController::ShowPrice() {
  if (!package_) return;
  const IAPController* purchases = IAPController::Instance();
  const Product* product = purchases ? purchases->GetProductWithId(package_->GetPlatformBasedPackageID()) : nullptr;
  // Until the store knows the product, the package's own price text stands in. gotLocalPrice_ then
  // stays false, and each tick tries again until the store's price is there.
  PriceText->SetContent(product ? product->PriceText : package_->GetPriceText(purchases));
  gotLocalPrice_ = product;
}

void ShopBasePackageController::OnEvent(CommonEvents::UpdateTickSecond) {
  if (!gotLocalPrice_) ShowPrice();
}

bool ShopBasePackageController::WasBought(const ShopEvents::PurchaseResult& result) const {
  return result.IsSuccess && package_ && result.PackageID == package_->GetPlatformBasedPackageID();
}

void ShopBasePackageController::PurchaseClick() {
  const IAPController* purchases = IAPController::Instance();
  if (!package_ || !purchases) return;
  const bool isOnline = UtilsGeneral::IsDeviceEditor() || Run::Current().Platform().IsNetworkReachable;
  // Being offline, a store that isn't ready and a package no longer on sale all end in the same
  // warning at the button, and no request is raised. The editor counts as online.
  if (!isOnline || !purchases->IsInitialized() || !ShopData::Current()->IsOnSale(*package_))
    return WarningText->ThrowInternetWarning(PurchaseButton->Place().Position());

  EventBus<ShopEvents::PurchasePackageClick>::Raise({.RequestedPackageID = package_->GetPlatformBasedPackageID(),
                                                     .IsPopup = place_.IsPopup,
                                                     .ForcePopup = place_.ForcePopup,
                                                     .IsMeta = place_.IsMeta});
}

}  // namespace quillon
