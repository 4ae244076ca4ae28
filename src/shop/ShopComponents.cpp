/*
 * Makes the shop's component classes known to the engine by handing their types to
 * ComponentType::Register, in four calls: the controllers and popups, the package rows, the
 * special offers with their icons, and the piggy bank.
 */
#include "shop/ShopComponents.h"

#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"
#include "framework/popups/BasePopup.h"
#include "framework/widgets/MorvelButton.h"
#include "framework/widgets/MorvelProgressBar.h"
#include "framework/widgets/SaveButton.h"
#include "popups/WarningText.h"
#include "popups/purchase/BaseSubOffer.h"
#include "shop/CosmeticTileItemPackageController.h"
#include "shop/IAPController.h"
#include "shop/OfferManager.h"
#include "shop/ShopIcon.h"
#include "shop/ShopPopup.h"
#include "shop/SpecialOfferPopup.h"
#include "shop/list/ShopUIController.h"
#include "shop/offers/OfferIcons.h"
#include "shop/piggy/PiggyBankIcon.h"
#include "shop/piggy/PiggyBankPopup.h"
#include "shop/views/OfferViews.h"
#include "shop/views/PackageRows.h"
#include "shop/views/ShopSeasonPassController.h"

namespace quillon {

// Each class is passed as a template argument, so it must be declared here; that is what the long
// list of includes is for. A class that is renamed or moved has to be followed in both places.
void RegisterShopComponents() {
  ComponentType::Register<IAPController, OfferManager, ShopIcon, ShopPopup, ShopPopupView, ShopUIController,
                          SpecialOfferPopup>();
  ComponentType::Register<ShopBundleController1, ShopBundleController2, ShopCoinPackageController, ShopNoAdsController,
                          ShopSeasonPassController, CosmeticTileItemPackageController>();
  // The outer and inner icons are separate types, so each is listed by itself.
  ComponentType::Register<SpecialOfferPackageController, SpecialOfferBundleController, SuperDealOffer,
                          AttachedLifePopupOffer, SpecialOfferIconOuter, SpecialOfferIconInner, SuperDealIconOuter,
                          SuperDealIconInner>();
  ComponentType::Register<PiggyBankOffer, PiggyBankPopup, PiggyBankIconOuter, PiggyBankIconInner>();
}

}  // namespace quillon
