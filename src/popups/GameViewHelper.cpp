/*
 * Writes amounts into the number texts of the bars, either as a new total or as a step from the
 * number shown.
 */
#include "popups/GameViewHelper.h"

#include <charconv>

#include "data/Game.h"
#include "data/records/Amount.h"
#include "engine/ui/Text.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {

void GameViewHelper::UpdateCurrencyText(Text& text, std::int32_t to, bool increment) {
  std::int32_t shown = 0;
  const std::string& content = text.Content();
  // Text that doesn't start with a number leaves `shown` at 0. "40" and 5 give 45.
  if (increment) std::from_chars(content.data(), content.data() + content.size(), shown);
  text.SetContent(std::to_string(ChangedAmount(shown, to)));
}

void GameViewHelper::UpdateCoinText(Text& text, std::int32_t to, bool increment) {
  if (!increment) to = ChangedAmount(to, -PlayedGame().RewardMechanicController->CoinDisplayMargin);
  UpdateCurrencyText(text, to, increment);
}

}  // namespace quillon
