#pragma once
#include <array>
#include <cstdint>
#include <map>
#include <string>

#include "events/kinds/BoosterTypes.h"
#include "events/kinds/CurrencyType.h"

namespace quillon {

class Game;

/// So much of all that can be owned and counted.
struct Goods {
  std::int32_t Coins = 0, Stars = 0, Likes = 0, Gems = 0;
  std::array<std::int32_t, 5> Boosters{};  ///< by `GameplayBoosterType`

  /// What the game's records say that the player has.
  static Goods InRecords(const Game& game);
  /// What the lists of a reward promise, of whichever kind it is.
  static Goods Of(const auto& currencies, const auto& boosters) {
    Goods goods;
    for (const auto& line : currencies) goods.Add(line.Type, line.Quantity);
    for (const auto& line : boosters) goods.Add(line.Type, line.Quantity);
    return goods;
  }
  static Goods Of(const auto& reward) { return Of(reward.Currencies, reward.GameplayBoosters); }

  Goods& Add(CurrencyType type, std::int32_t count);
  Goods& Add(GameplayBoosterType type, std::int32_t count);
  Goods& operator+=(const Goods& more);
  std::int32_t Count(GameplayBoosterType type) const { return Boosters.at(std::size_t(type)); }
  std::int32_t AllBoosters() const;
  std::string Text() const;
};

/// A player's own book. He writes down what the designers' lists and the screen promise him for what he does, and what
/// they ask of him. It never looks into the records, so it shows what the game forgets to give, gives twice, or loses.
class Ledger {
 public:
  enum class Kind { Earned, Bought, Spent };

  /// What is spent is written with a minus.
  void Write(Kind kind, const std::string& cause, const Goods& goods);

  Goods Sum(Kind kind) const;
  Goods Balance() const;
  /// A line a cause.
  std::string Text() const;
  bool Knows(const std::string& cause) const;

 private:
  std::map<Kind, std::map<std::string, Goods>> lines_;
};

}  // namespace quillon
