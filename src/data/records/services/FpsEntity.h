#pragma once
#include <cstdint>

#include "engine/core/Fields.h"

namespace quillon {

/// How smoothly the game has run for a while, in frames a second, and how often it fell below some marks.
struct FpsEntity {
  float FpsMax = 0;
  float FpsMin = 0;
  float FpsMean = 0;
  std::int32_t FpsBelow40 = 0;
  std::int32_t FpsBelow30 = 0;
  std::int32_t FpsBelow20 = 0;

  using Members = Fields<Field<&FpsEntity::FpsMax, "fmx">, Field<&FpsEntity::FpsMin, "fmn">,
                         Field<&FpsEntity::FpsMean, "fme">, Field<&FpsEntity::FpsBelow40, "f40">,
                         Field<&FpsEntity::FpsBelow30, "f30">, Field<&FpsEntity::FpsBelow20, "f20">>;
};

}  // namespace quillon
