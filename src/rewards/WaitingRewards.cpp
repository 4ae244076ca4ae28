/*
 * Keeps waiting rewards sorted by tier and then by turn, with one record for each kind. Add merges
 * or inserts in order, and TakeTier relies on that order to cut the next group off the front.
 */
#include "rewards/WaitingRewards.h"

#include <algorithm>
#include <utility>

#include "data/records/Amount.h"
#include "framework/utils/UtilsList.h"

namespace quillon {

std::int32_t AnimatedRewardParameters::Tier() const {
  if (std::holds_alternative<CurrencyType>(Type)) return Type == RewardKind(CurrencyType::Star) ? 2 : 1;
  return Type == RewardKind(TimedBoosterType::UnlimitedLife) ? 1 : 2;
}

std::int32_t AnimatedRewardParameters::SortingOrder() const {
  if (Type == RewardKind(CurrencyType::Coin) || std::holds_alternative<GameplayBoosterType>(Type)) return 1;
  return std::holds_alternative<TimedBoosterType>(Type) ? 2 : 3;
}

int AnimatedRewardParameters::CompareTo(const AnimatedRewardParameters& other) const {
  if (this == &other) return 0;
  // Pairs compare by tier first. Coins are (1, 1), unlimited lives (1, 2), gameplay boosters (2,
  // 1) and stars (2, 3), so they fly in that order.
  return std::pair(Tier(), SortingOrder()) < std::pair(other.Tier(), other.SortingOrder()) ? -1 : 1;
}

void WaitingRewards::Add(const AnimatedRewardParameters& reward) {
  const auto same = std::ranges::find(list_, reward.Type, &AnimatedRewardParameters::Type);
  if (same == list_.end()) {
    UtilsList::InsertSorted(list_, reward);
    return;
  }
  // The record can stay where it is, since its place depends on the kind alone. It also keeps its
  // own LevelWin, whatever the new reward says.
  same->Quantity = ChangedAmount(same->Quantity, reward.Quantity);
  same->Seconds += reward.Seconds;
}

std::vector<AnimatedRewardParameters> WaitingRewards::TakeTier() {
  // The first record of another tier ends the group. On an empty list the condition never runs, so
  // front() isn't touched and the answer is empty.
  const auto later = std::ranges::find_if(list_, [&](const auto& one) { return one.Tier() != list_.front().Tier(); });
  std::vector<AnimatedRewardParameters> tier(list_.begin(), later);
  list_.erase(list_.begin(), later);
  return tier;
}

}  // namespace quillon
