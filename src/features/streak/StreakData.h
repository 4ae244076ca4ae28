#pragma once
#include <cstdint>
#include <vector>

#include "config/models/events/FeverCheckpoint.h"

namespace quillon {

/// A step of the streak with its reward, as designers describe it. The running streak goes by its remote configuration
/// instead.
struct StreakCheckpoint {
  std::int32_t Step = 0;
  std::int32_t ChestIndex = 0;
  std::vector<CurrencyEpisodeReward> CurrencyRewards;
  std::vector<GameplayBoosterEpisodeReward> GameplayBoosterRewards;
  std::vector<PreBoosterEpisodeReward> PreBoosterRewards;
  std::vector<FeverCheckpoint::TimedBoosterReward> TimedBoosterRewards;

  using Self = StreakCheckpoint;
  using Members =
      Fields<Field<&Self::Step>, Field<&Self::ChestIndex>, Field<&Self::CurrencyRewards>,
             Field<&Self::GameplayBoosterRewards>, Field<&Self::PreBoosterRewards>, Field<&Self::TimedBoosterRewards>>;
};

/// The same in the short form of saved records. No record of this game has any.
struct StreakCheckpointEntity {
  std::int32_t Step = 0;
  std::int32_t ChestIndex = 0;
  std::vector<CheckpointEntity::Reward<CurrencyType>> CurrencyRewards;
  std::vector<CheckpointEntity::Reward<GameplayBoosterType>> GameplayBoosterRewards;
  std::vector<CheckpointEntity::Reward<PreBoosterType>> PreBoosterRewards;
  std::vector<CheckpointEntity::TimedReward> TimedBoosterRewards;

  using Self = StreakCheckpointEntity;
  using Members = Fields<Field<&Self::Step, "s">, Field<&Self::ChestIndex, "ci">, Field<&Self::CurrencyRewards, "cr">,
                         Field<&Self::GameplayBoosterRewards, "gb">, Field<&Self::PreBoosterRewards, "pb">,
                         Field<&Self::TimedBoosterRewards, "tb">>;
};

// Only tests call these two.
StreakCheckpointEntity ToEntity(const StreakCheckpoint& checkpoint);
StreakCheckpoint ToCheckpoint(const StreakCheckpointEntity& entity);

/// A whole streak as designers describe it. Nothing in this game reads one: a `VeskStreakConfig` describes the streak.
struct StreakData {
  std::int32_t EligibilityLevel = 0;
  std::int32_t UnlockLevel = 0;
  std::int32_t ShowLevel = 0;
  std::int64_t StartTimeStampLocalSeconds = 0;
  std::int64_t DurationSeconds = 0;
  std::int64_t IntervalSeconds = 0;
  std::vector<StreakCheckpoint> Checkpoints;

  using Self = StreakData;
  using Members = Fields<Field<&Self::EligibilityLevel>, Field<&Self::UnlockLevel>, Field<&Self::ShowLevel>,
                         Field<&Self::StartTimeStampLocalSeconds>, Field<&Self::DurationSeconds>,
                         Field<&Self::IntervalSeconds>, Field<&Self::Checkpoints>>;
};

}  // namespace quillon
