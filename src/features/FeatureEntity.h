#pragma once
#include <cstdint>

#include "engine/core/Fields.h"

namespace quillon {

/// How far the player is in one round of a feature. Only which feature it is is known yet.
struct FeatureEntity {
  std::int32_t FeatureID = 0;

  using Members = Fields<Field<&FeatureEntity::FeatureID>>;
};

}  // namespace quillon
