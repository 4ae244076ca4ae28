#pragma once
#include <cstdint>

#include "engine/core/Fields.h"

namespace quillon {

/// How often the player was asked to rate the game.
struct ReviewEntity {
  std::int32_t RateUsPopupShownCount = 0;
  std::int32_t ReviewRequestCount = 0;  ///< 4 at most
  std::int32_t LastReviewLevel = 0;

  using Members = Fields<Field<&ReviewEntity::RateUsPopupShownCount, "rpc">,
                         Field<&ReviewEntity::ReviewRequestCount, "rrc">, Field<&ReviewEntity::LastReviewLevel, "lrl">>;

  void IncreaseReviewRequestCount();
};

}  // namespace quillon
