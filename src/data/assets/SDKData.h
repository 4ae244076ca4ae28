#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/Fields.h"

namespace quillon {

/// How often ads are shown.
struct SDKData {
  std::vector<std::int32_t> InterstitialOfferShowCounts;  ///< after how many the player is offered to go without
  std::int32_t RewardedAdTime = 0;                        ///< in seconds

  using Members = Fields<Field<&SDKData::InterstitialOfferShowCounts>, Field<&SDKData::RewardedAdTime>>;
};

/// Which build of the game this is.
struct BuildDataAsset {
  std::string BuildNumber;

  using Members = Fields<Field<&BuildDataAsset::BuildNumber>>;
};

}  // namespace quillon
