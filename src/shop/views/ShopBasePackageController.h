#pragma once
#include <memory>

#include "engine/scene/References.h"
#include "events/CommonEvents.h"
#include "events/ShopEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

class MorvelButton;
class Text;
class WarningText;
struct ShopBasePackage;

/// Where a package is shown. Its purchase's result says it again, for those who go on from there.
struct SalePlace {
  bool IsPopup = false;
  bool IsMeta = false;
  bool ForcePopup = false;
};

/// Shows a package with its price, and begins its purchase. Until the store has answered, the price is the last one
/// known.
class ShopBasePackageController : public MorvelSubscriber,
                                  public IEventReceiver<ShopEvents::ShopConnectionInitialized>,
                                  public IEventReceiver<CommonEvents::UpdateTickSecond> {
 public:
  using Package = std::shared_ptr<const ShopBasePackage>;

  Ref<Text> PriceText;
  Ref<MorvelButton> PurchaseButton;
  Ref<quillon::WarningText> WarningText;
  using Members =
      Fields<Field<&ShopBasePackageController::PriceText>, Field<&ShopBasePackageController::PurchaseButton>,
             Field<&ShopBasePackageController::WarningText>>;

  /// Without a package it sells nothing.
  virtual void Initialize(Package package, SalePlace place);
  const Package& GetCurrentPackage() const { return package_; }
  /// Whether this says that its own package was bought.
  bool WasBought(const ShopEvents::PurchaseResult& result) const;

  void PurchaseClick();
  using Actions = Methods<Method<&ShopBasePackageController::PurchaseClick>>;

 protected:
  void OnEvent(ShopEvents::ShopConnectionInitialized) override { ShowPrice(); }
  void OnEvent(CommonEvents::UpdateTickSecond) override;

 private:
  void ShowPrice();

  Package package_;
  SalePlace place_;
  bool gotLocalPrice_ = false;
};

}  // namespace quillon
