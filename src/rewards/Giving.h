#pragma once
#include <cstdint>
#include <string>

#include "rewards/WaitingRewards.h"

namespace quillon {

/// How a reward reaches the counters. Until then they leave out its coins.
enum class Arrival {
  ByFlight,  ///< with all that waits, when somebody lets it fly
  Later,     ///< a chest brings it, or whoever puts it on the waiting list
  AtOnce,    ///< the player has seen it already
};

/// The one way to give something: it is booked and saved, and counted once. The amount is in seconds if it works for a
/// time. A whole reward goes by `RewardLists::Give`, that of a feature's chest by
/// `FeatureRewardModel::AddRewardsToEntity`.
void GiveToPlayer(const RewardKind& reward, std::int64_t amount, const std::string& trigger,
                  Arrival arrival = Arrival::ByFlight);

}  // namespace quillon
