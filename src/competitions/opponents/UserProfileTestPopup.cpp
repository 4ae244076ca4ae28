/*
 * Rebuilds the developers' list of a round: the old entries are destroyed, the rows sorted by
 * currency, and a copy of the item template is made and filled for each row.
 */
#include "competitions/opponents/UserProfileTestPopup.h"

#include <cstdio>

#include "engine/scene/Instantiate.h"
#include "framework/utils/StableSort.h"

namespace quillon {

// Rounds to one digit after the point, so 0.96 reads "1.0". Even the largest float needs only some
// 40 characters, which the buffer holds.
static std::string WithOneDecimal(float number) {
  char text[64];
  std::snprintf(text, sizeof text, "%.1f", double(number));
  return text;
}

void UserProfileTestItem::SetData(const DebugBotUserProfile& row) {
  Name->SetContent(row.Name);
  // A row without a model stands for the player, who has no bot type to name.
  BotUserType->SetContent(row.Model ? std::string(EnumName(row.Model->BotUserType)) : "Player");
  IsActive->SetContent(row.IsActive ? "True" : "False");
  ResultCurrency->SetContent(std::to_string(row.Currency));
  RandomCurrencyMultiplier->SetContent(WithOneDecimal(row.RandomCurrencyMultiplier));
  RandomConstantMultiplier->SetContent(WithOneDecimal(row.RandomConstantMultiplier));
  Multiplier->SetContent(std::to_string(row.Multiplier));
  LeagueCurrencyMultiplier->SetContent(WithOneDecimal(row.LeagueCurrencyMultiplier));
  LeagueConstantMultiplier->SetContent(WithOneDecimal(row.LeagueConstantMultiplier));
  CurrencyRelatedPoint->SetContent(WithOneDecimal(row.CurrencyRelatedPoint));
  ConstantRelatedPoint->SetContent(WithOneDecimal(row.ConstantRelatedPoint));
}

void UserProfileTestPopup::ShowResults(std::vector<DebugBotUserProfile> rows) {
  while (!Content->Children().empty()) Content->Children().back()->Destroy();
  // `rows` is a copy, so the caller's order stays. Equal scores keep their order: 50, 80, 50
  // becomes 80, 50, 50 with the two fifties as they came.
  StableSort(rows, std::greater(), &DebugBotUserProfile::Currency);
  for (const DebugBotUserProfile& row : rows) Instantiate(*UserProfileTestItem, Content.Get()).SetData(row);
}

}  // namespace quillon
