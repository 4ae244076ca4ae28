#pragma once
#include <cstdint>

namespace quillon {

class Text;

/// What the bars of home and of the board have in common.
struct GameViewHelper {
  /// Shows a number, or adds it to the one that is shown.
  static void UpdateCurrencyText(Text& text, std::int32_t to, bool increment);
  /// The same for coins. Those of the balance that are still on their way to the counters are left out.
  static void UpdateCoinText(Text& text, std::int32_t to, bool increment);
};

}  // namespace quillon
