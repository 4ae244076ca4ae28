#pragma once
#include <memory>

#include "framework/popups/BaseFeaturePopup.h"

namespace quillon {

struct ShopPiggyBankPackage;

/// Sells what has gathered in the piggy bank. It doesn't open yet.
class PiggyBankPopup : public BaseFeaturePopup {
 public:
  std::string GetName() const override { return "piggy_bank"; }
  void Initialize(const std::shared_ptr<ShopPiggyBankPackage>& /*package*/) {}
};

}  // namespace quillon
