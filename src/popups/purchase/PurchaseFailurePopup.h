#pragma once
#include "framework/popups/BasePopup.h"

namespace quillon {

/// Says that a purchase has failed. Nothing in this game opens it.
class PurchaseFailurePopup : public BasePopup {
 public:
  Ref<Image> ExclamationImage;
  using Members = Fields<BasePopup::Members, Field<&PurchaseFailurePopup::ExclamationImage>>;

  std::string GetName() const override { return "purchase_fail"; }

  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;
};

}  // namespace quillon
