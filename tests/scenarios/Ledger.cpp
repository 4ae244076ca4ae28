/*
 * Arithmetic for counted belongings, and a book that adds them up. Goods is a bundle of counters
 * summed member by member, and its Add overloads turn a type into one of them. Ledger files such
 * bundles by kind and cause and works out sums and text from those lines when asked, so there is
 * no running total to keep in step.
 */
#include "scenarios/Ledger.h"

#include <algorithm>
#include <numeric>
#include <stdexcept>

#include "data/Game.h"
#include "data/records/BoosterEntity.h"
#include "data/records/CurrencyEntity.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Text.h"

namespace quillon {

Goods Goods::InRecords(const Game& game) {
  const CurrencyEntity& wallet = *game.MainCurrencyEntity;
  Goods goods{.Coins = wallet.Coins, .Stars = wallet.Stars, .Likes = wallet.Likes, .Gems = wallet.CosmeticCurrency};
  for (GameplayBoosterType type : EnumValues<GameplayBoosterType>()) {
    goods.Add(type, game.BoosterEntity->GetGameplayBoosterCount(type));
  }
  return goods;
}

Goods& Goods::Add(CurrencyType type, std::int32_t count) {
  switch (type) {
    case CurrencyType::Coin:
      return *this += {.Coins = count};
    case CurrencyType::Star:
      return *this += {.Stars = count};
    case CurrencyType::Like:
      return *this += {.Likes = count};
    case CurrencyType::CosmeticCurrency:
      return *this += {.Gems = count};
    // A currency without a case here throws, so that it can't drop out of the sums unnoticed.
    default:
      throw std::invalid_argument(JoinText("the ledger has no column for ", EnumName(type)));
  }
}

Goods& Goods::Add(GameplayBoosterType type, std::int32_t count) {
  // The array has five places; at() throws for a type beyond them.
  Boosters.at(std::size_t(type)) += count;
  return *this;
}

Goods& Goods::operator+=(const Goods& more) {
  Coins += more.Coins, Stars += more.Stars, Likes += more.Likes, Gems += more.Gems;
  std::ranges::transform(Boosters, more.Boosters, Boosters.begin(), std::plus());
  return *this;
}

std::int32_t Goods::AllBoosters() const { return std::reduce(Boosters.begin(), Boosters.end()); }

std::string Goods::Text() const {
  std::string text;
  // Zeros are left out, but negative counts are shown: -70 coins and 2 gems give "-70 coins, 2
  // gems".
  auto add = [&text](std::int32_t count, std::string_view name) {
    if (count != 0) text += JoinText(text.empty() ? "" : ", ", count, " ", name);
  };
  add(Coins, "coins"), add(Stars, "stars"), add(Likes, "likes"), add(Gems, "gems");
  for (GameplayBoosterType type : EnumValues<GameplayBoosterType>()) add(Count(type), EnumName(type));
  return text;
}

// operator[] makes a missing kind or cause with zero goods, so a first line needs no preparation
// and a repeated cause adds up.
void Ledger::Write(Kind kind, const std::string& cause, const Goods& goods) { lines_[kind][cause] += goods; }

Goods Ledger::Sum(Kind kind) const {
  Goods sum;
  // Without this, at() would throw for a kind that has no line yet.
  if (!lines_.contains(kind)) return sum;
  for (const auto& [cause, goods] : lines_.at(kind)) sum += goods;
  return sum;
}

Goods Ledger::Balance() const {
  Goods sum;
  // Plain adding is enough because spending is negative: 500 earned and -200 spent leave 300.
  for (const auto& [kind, causes] : lines_) sum += Sum(kind);
  return sum;
}

std::string Ledger::Text() const {
  std::string text;
  for (const auto& [kind, causes] : lines_) {
    for (const auto& [cause, goods] : causes) text += JoinText(cause, ": ", goods.Text(), "\n");
  }
  return text;
}

bool Ledger::Knows(const std::string& cause) const {
  return std::ranges::any_of(lines_, [&](const auto& kind) { return kind.second.contains(cause); });
}

}  // namespace quillon
