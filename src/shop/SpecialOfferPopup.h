#pragma once
#include <memory>

#include "engine/scene/Assets.h"
#include "events/ShopEvents.h"
#include "framework/popups/BaseFeaturePopup.h"
#include "shop/catalogue/ShopPackages.h"
#include "shop/views/ShopBasePackageController.h"

namespace quillon {

/// Sells one special offer: the super deal, or a tier of a bundle.
class SpecialOfferPopup : public BaseFeaturePopup, public IEventReceiver<ShopEvents::PurchaseResult> {
 public:
  Asset<SpecialOfferData> OfferData;  ///< what it sells unless it is told
  Ref<quillon::ShopBasePackageController> ShopBasePackageController;
  using Members = Fields<BaseFeaturePopup::Members, Field<&SpecialOfferPopup::OfferData>,
                         Field<&SpecialOfferPopup::ShopBasePackageController>>;

  std::string GetName() const override { return "special_offer"; }
  void Initialize(const std::shared_ptr<SpecialOfferData>& offerData, bool isUserClick);
  void SetUpSample() override { Initialize(nullptr, /*isUserClick=*/true); }

 private:
  void OnEvent(ShopEvents::PurchaseResult e) override;
};

}  // namespace quillon
