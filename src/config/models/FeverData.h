#pragma once
#include <cstdint>
#include <vector>

#include "data/records/CheckpointEntity.h"
#include "data/records/Limits.h"

namespace quillon {

/// The steps of a fever and what they give. Only what saved records need is known yet.
struct FeverData {
  std::int32_t UnlockLevel = 0;
  std::int64_t DurationSeconds = 0;
  std::vector<CheckpointEntity> Checkpoints;  ///< by their steps

  using Members =
      Fields<CountField<&FeverData::UnlockLevel>, Field<&FeverData::DurationSeconds>, Field<&FeverData::Checkpoints>>;
};

/// The same for the ladder of fame.
using LadderOfFameData = FeverData;

}  // namespace quillon
