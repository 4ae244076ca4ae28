#pragma once
#include <cstdint>
#include <vector>

#include "engine/core/Fields.h"
#include "events/kinds/BoosterTypes.h"
#include "events/kinds/CurrencyType.h"

namespace quillon {

/// What a checkpoint shows as its reward. Saved records and remote values know these by number.
enum class RewardType : std::int32_t { EMPTY, CHEST, COIN, GAMEPLAY_BOOSTER, PRE_BOOSTER, TIMED_BOOSTER };

/// A step of a fever or of the ladder of fame with its reward, as it was when the player reached it. Both events sleep.
struct CheckpointEntity {
  template <class Kind>
  struct Reward {
    Kind Type{};
    std::int32_t Quantity = 0;

    using Members = Fields<Field<&Reward::Type, "t">, Field<&Reward::Quantity, "q">>;
  };
  struct TimedReward {
    TimedBoosterType Type{};
    std::int64_t DurationMinutes = 0;

    using Members = Fields<Field<&TimedReward::Type, "t">, Field<&TimedReward::DurationMinutes, "d">>;
  };

  std::int32_t Step = 0;
  quillon::RewardType RewardType{};
  std::int32_t ChestIndex = 0;
  std::vector<Reward<CurrencyType>> CurrencyRewards;
  std::vector<Reward<GameplayBoosterType>> GameplayBoosterRewards;
  std::vector<Reward<PreBoosterType>> PreBoosterRewards;
  std::vector<TimedReward> TimedBoosterRewards;

  using Members =
      Fields<Field<&CheckpointEntity::Step, "s">, Field<&CheckpointEntity::RewardType, "rt">,
             Field<&CheckpointEntity::ChestIndex, "ci">, Field<&CheckpointEntity::CurrencyRewards, "cr">,
             Field<&CheckpointEntity::GameplayBoosterRewards, "gb">, Field<&CheckpointEntity::PreBoosterRewards, "pb">,
             Field<&CheckpointEntity::TimedBoosterRewards, "tb">>;
};

using FeverCheckpointEntity = CheckpointEntity;
using LadderOfFameCheckpointEntity = CheckpointEntity;

}  // namespace quillon
