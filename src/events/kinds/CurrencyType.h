#pragma once
#include <cstdint>

namespace quillon {

/// What can be owned and spent. Saved records and remote values know these by number.
enum class CurrencyType : std::int32_t { Coin, Life, Star, Like, CosmeticCurrency, SeasonCurrency };

}  // namespace quillon
