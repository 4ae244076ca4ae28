#pragma once
#include "framework/popups/BaseFeaturePopup.h"

namespace quillon {

/// Asks whether the player likes the game. A yes leads on to the store's own question.
class RateUsPopup : public BaseFeaturePopup {
 public:
  std::string GetName() const override { return "rate_us"; }
  void ClickActionYes();
  void ClosePopupClick(bool checkMute) override;
  using Actions = Methods<BasePopup::Actions, Method<&RateUsPopup::ClickActionYes>>;

  void OnCreated() override;

 private:
  bool answer_ = false;
};

}  // namespace quillon
