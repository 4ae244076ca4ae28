#pragma once
#include "framework/popups/BasePopup.h"

namespace quillon {

/// Thanks for a purchase. It doesn't open yet.
class PurchaseSuccessPopup : public BasePopup {
 public:
  std::string GetName() const override { return "purchase_success"; }
  virtual void ClickActionContinue() {}
  void BackgroundAction() override { ClickActionContinue(); }
};

}  // namespace quillon
