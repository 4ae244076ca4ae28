#pragma once
#include "framework/popups/BasePopup.h"

namespace quillon {

/// Presents a new booster. It doesn't open yet.
class BoosterUnlockPopup : public BasePopup {
 public:
  std::string GetName() const override { return "booster_unlock"; }
  virtual void ClickActionClaim() {}
  void BackgroundAction() override { ClickActionClaim(); }
};

}  // namespace quillon
