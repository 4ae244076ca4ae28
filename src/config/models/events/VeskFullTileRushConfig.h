#pragma once
#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "data/records/Limits.h"

namespace quillon {

/// How much of the time must be left for each further star of a timed level, in percent. No level is timed.
struct VeskFullTileRushConfig {
  bool IsDefault = false;
  std::vector<std::int32_t> EarnStarPercentages;
  std::vector<std::int32_t> EarnStarPercentagesHard;
  std::vector<std::int32_t> EarnStarPercentagesSuperHard;
  std::int32_t LevelEndOfferAddSeconds = 0;

  using Members = Fields<Field<&VeskFullTileRushConfig::IsDefault>, Field<&VeskFullTileRushConfig::EarnStarPercentages>,
                         Field<&VeskFullTileRushConfig::EarnStarPercentagesHard>,
                         Field<&VeskFullTileRushConfig::EarnStarPercentagesSuperHard>,
                         SecondsField<&VeskFullTileRushConfig::LevelEndOfferAddSeconds>>;

  /// None, since no service sends it.
  static std::shared_ptr<VeskFullTileRushConfig> GetFullTileRushConfig();
};

}  // namespace quillon
