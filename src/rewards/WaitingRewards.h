#pragma once
#include <cstdint>
#include <variant>
#include <vector>

#include "events/kinds/BoosterTypes.h"
#include "events/kinds/CurrencyType.h"

namespace quillon {

/// Anything that a player can be given.
using RewardKind = std::variant<CurrencyType, GameplayBoosterType, PreBoosterType, TimedBoosterType>;

/// A reward that is booked, and waits to be seen.
struct AnimatedRewardParameters {
  RewardKind Type;
  std::int32_t Quantity = 0;
  std::int64_t Seconds = 0;  ///< of a booster that works for a time
  bool LevelWin = false;

  /// 1 for coins, unlimited lives and the other currencies; 2 for boosters and stars.
  std::int32_t Tier() const;
  /// Its turn within the tier.
  std::int32_t SortingOrder() const;
  /// Of two that have the same turn, the one that asks comes later.
  int CompareTo(const AnimatedRewardParameters& other) const;
};

/// The rewards that wait to fly, in the order in which they will; one record for each kind.
class WaitingRewards {
 public:
  /// More of a kind that waits already only makes that record larger.
  void Add(const AnimatedRewardParameters& reward);
  /// Takes those off the list that fly next, together.
  std::vector<AnimatedRewardParameters> TakeTier();

  bool IsEmpty() const { return list_.empty(); }
  const std::vector<AnimatedRewardParameters>& List() const { return list_; }

 private:
  std::vector<AnimatedRewardParameters> list_;
};

}  // namespace quillon
