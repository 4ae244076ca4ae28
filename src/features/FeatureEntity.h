#pragma once
#include <cstdint>
#include <vector>

#include "engine/core/Fields.h"

namespace quillon {

/// How far the player is in one round of a feature. Only which feature it is is known yet.
struct FeatureEntity {
  std::int32_t FeatureID = 0;
  std::int32_t Points = 0;
  std::vector<std::int32_t> EarnedRewardIndexes;
  std::vector<std::int32_t> ClaimedRewardIndexes;

  using Members = Fields<Field<&FeatureEntity::FeatureID>>;
};

}  // namespace quillon
