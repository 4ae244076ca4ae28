#pragma once
#include "events/kinds/BoosterTypes.h"
#include "framework/popups/BasePopup.h"

namespace quillon {

/// Sells boosters. It doesn't open yet.
class BoosterPurchasePopup : public BasePopup {
 public:
  std::string GetName() const override { return "pre_booster_purchase"; }
  void Initialize(PreBoosterType /*type*/, bool /*restart*/) {}
};

}  // namespace quillon
