#pragma once
#include "framework/popups/BasePopup.h"

namespace quillon {

/// Thanks for a purchase. When the player goes on, what he has bought flies to its counters, and the popup that sent
/// him to the shop finishes what he wanted there.
class PurchaseSuccessPopup : public BasePopup {
 public:
  Ref<Image> TickImage;
  using Members = Fields<BasePopup::Members, Field<&PurchaseSuccessPopup::TickImage>>;

  std::string GetName() const override { return "purchase_success"; }
  virtual void ClickActionContinue();
  void BackgroundAction() override { ClickActionContinue(); }
  /// A plain close would keep back what was bought.
  void BackButtonAction() override { ClickActionContinue(); }
  using Actions = Methods<BasePopup::Actions, Method<&PurchaseSuccessPopup::ClickActionContinue>>;

  void OnCreated() override;
  void OnStarted() override;
  void OnDisabled() override;

 protected:
  /// False for one that tells of its end in a way of its own.
  virtual bool RaisesContinue() const { return true; }
};

}  // namespace quillon
