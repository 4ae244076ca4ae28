#pragma once
#include <cstdint>

#include "framework/popups/BasePopup.h"

namespace quillon {

/// Why the player goes shopping.
struct ShopRequest {
  bool IsMeta = false;  ///< from home
  std::string Trigger;  ///< for analytics
  bool IsCoinInsufficient = false;
  std::int32_t CoinAmountRequired = 0;
  bool EditPage = false;
  bool DuringLevel = false;
};

/// The shop. It doesn't open yet.
class ShopPopup : public BasePopup {
 public:
  std::string GetName() const override { return "shop"; }
  void Initialize(const ShopRequest& /*request*/, bool /*isLevelLost*/) {}
};

}  // namespace quillon
