#pragma once
#include <cstdint>
#include <string>

namespace quillon {

/// Why the player goes shopping.
struct ShopRequest {
  bool IsMeta = false;  ///< from home
  std::string Trigger;  ///< for analytics
  bool IsCoinInsufficient = false;
  std::int32_t CoinAmountRequired = 0;
  bool EditPage = false;
  bool DuringLevel = false;  ///< nobody reads it
};

}  // namespace quillon
