#pragma once
#include <cstdint>

#include "data/records/Limits.h"
#include "engine/core/Fields.h"
#include "engine/core/types/KindField.h"

namespace quillon {

/// One line of a reward: so many of a currency, or of a booster. Chests, gifts and checkpoints each have a name for it.
template <class Kind>
struct RewardAmount {
  Kind Type{};
  std::int32_t Quantity = 0;

  using Members = Fields<KindField<&RewardAmount::Type>, CountField<&RewardAmount::Quantity>>;
};

}  // namespace quillon
