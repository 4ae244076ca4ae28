#pragma once
#include <cstdint>

namespace quillon {

/// The kinds of special offers. Saved records and remote values know them by number.
enum class SpecialOfferType : std::int32_t { Empty, SuperDeal, TrendyBundle, MakeoverBundle };

}  // namespace quillon
