#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "config/models/events/FeverData.h"
#include "data/records/CheckpointEntity.h"
#include "events/kinds/BoosterTypes.h"
#include "rewards/Giving.h"
#include "rewards/RewardAnimationController.h"

namespace quillon {

/// One thing that a checkpoint or an offer of a sleeping event gives: coins, boosters, or minutes of an unlimited
/// booster.
struct Prize {
  RewardKind Kind;
  std::int64_t Amount = 0;

  bool IsTimed() const { return std::holds_alternative<TimedBoosterType>(Kind); }
  bool operator==(const Prize&) const = default;
};
using Prizes = std::vector<Prize>;

/// All rows of a checkpoint: coins, boosters for in a level, for before one, and for a time. Of its currencies only the
/// first counts, and as coins.
Prizes ContentsOf(const CheckpointEntity& checkpoint);
/// What it gives: a chest all of that, any other the first row of its kind.
Prizes PrizesOf(const CheckpointEntity& checkpoint);

template <class Checkpoint>
Prizes ContentsOf(const Checkpoint& checkpoint) {
  return ContentsOf(CopyCheckpoint<CheckpointEntity>(checkpoint));
}
template <class Checkpoint>
Prizes PrizesOf(const Checkpoint& checkpoint) {
  return PrizesOf(CopyCheckpoint<CheckpointEntity>(checkpoint));
}

void GrantPrizes(const Prizes& prizes, const std::string& trigger, Arrival arrival);
/// Lets those wait for their flight home that were granted for `Later`.
void QueuePrizes(const Prizes& prizes, RewardQueueing queueing = {});
/// For a popup that has gone: what waits flies home, and then the next reward's popup or a new booster has its turn.
void AnimateRewardsAndGoOn();

}  // namespace quillon
