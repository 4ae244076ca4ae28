#pragma once
#include <cstdint>

namespace quillon {

/// The popups of special offers. Saved records know them by name.
enum class SpecialOfferPopupLabel : std::int32_t { SuperDealPopup, TrendyBundlePopup, MakeoverBundlePopup };

}  // namespace quillon
