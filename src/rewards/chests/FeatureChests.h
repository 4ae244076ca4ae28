#pragma once
#include <vector>

#include "config/models/events/FeverCheckpoint.h"
#include "config/models/rewards/FeatureRewardModel.h"
#include "data/records/CheckpointEntity.h"
#include "engine/core/Math.h"
#include "engine/core/Task.h"

namespace quillon {

/// The chests at the checkpoints of timed features, at the moment they open. Nothing is booked here. Origins are the
/// chest's mouth, in units of the canvas from the middle of the screen. These events sleep: the streak's chests open by
/// `OpenChestAnimPopup`.
struct FeatureChests {
  static Task<> SetStreakChestRewards(Vec2 origin, FeatureRewardModel reward);  ///< nothing in this game calls it

  // When these have landed, the icons of home go on with their turns.
  static Task<> SetFeverChestRewards(Vec2 origin, FeverCheckpoint checkpoint, bool initialLoad);
  static Task<> SetFeverChestMultipleRewards(Vec2 origin, std::vector<FeverCheckpoint> checkpoints, bool initialLoad);
  /// Several as one chest. Of a booster that works for a time the last one's minutes count.
  static FeverCheckpoint Merge(const std::vector<FeverCheckpoint>& checkpoints);

  // The ladder's chest only glows: its rewards come by the waiting list, when its screen is gone.
  enum class Ladder { Reached, Unclaimed };
  static Task<> SetLadderOfFameChestRewards(Vec2 origin, Ladder chest);
  /// Queues all of them, and strikes them from the ladder's record.
  static void SetLadderOfFameClaimAllRewards(Vec2 origin, const std::vector<LadderOfFameCheckpointEntity>& claimed);
};

}  // namespace quillon
