#pragma once
#include <cstdint>
#include <vector>

#include "config/models/rewards/MetaEpisodeRewardData.h"
#include "data/records/CheckpointEntity.h"
#include "data/records/Limits.h"

namespace quillon {

/// A step of a fever, which sleeps: how many points it takes, and what it gives.
struct FeverCheckpoint {
  struct TimedBoosterReward {
    TimedBoosterType Type{};
    std::int64_t DurationMinutes = 0;

    using Members = Fields<Field<&TimedBoosterReward::Type>, CountField<&TimedBoosterReward::DurationMinutes>>;
  };

  std::int32_t Step = 0;
  std::int32_t RequiredPoints = 0;
  quillon::RewardType RewardType{};
  std::int32_t ChestIndex = 0;
  std::vector<CurrencyEpisodeReward> CurrencyRewards;
  std::vector<GameplayBoosterEpisodeReward> GameplayBoosterRewards;
  std::vector<PreBoosterEpisodeReward> PreBoosterRewards;
  std::vector<TimedBoosterReward> TimedBoosterRewards;

  using Members = Fields<Field<&FeverCheckpoint::Step>, CountField<&FeverCheckpoint::RequiredPoints>,
                         Field<&FeverCheckpoint::RewardType>, Field<&FeverCheckpoint::ChestIndex>,
                         Field<&FeverCheckpoint::CurrencyRewards>, Field<&FeverCheckpoint::GameplayBoosterRewards>,
                         Field<&FeverCheckpoint::PreBoosterRewards>, Field<&FeverCheckpoint::TimedBoosterRewards>>;
};

/// How likely a token of a fever lies in a slot of the tray. The event sleeps.
struct FeverSlotProbability {
  std::int32_t SlotIndex = 0;
  float Probability = 0;  ///< a weight among the others

  using Members = Fields<Field<&FeverSlotProbability::SlotIndex>, Field<&FeverSlotProbability::Probability>>;
};

}  // namespace quillon
