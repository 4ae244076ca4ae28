#pragma once
#include <cstdint>

namespace quillon {

/// What can be owned and spent. Saved records and remote values know these by number. Nobody wins or spends a life, and
/// the season's currency only stands in reports.
enum class CurrencyType : std::int32_t { Coin, Life, Star, Like, CosmeticCurrency, SeasonCurrency };

}  // namespace quillon
