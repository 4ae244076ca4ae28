#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/Fields.h"

namespace quillon {

/// How often ads are shown.
struct SDKData {
  std::int32_t InterstitialShowLevel = 0;
  std::int32_t InterstitialInterArrivalTimeSecond = 0;
  std::vector<std::int32_t> InterstitialOfferShowCounts;  ///< after how many the player is offered to go without
  std::int32_t RewardedAdTime = 0;                        ///< in seconds
  bool AutoLoadRewarded = false;

  using Members = Fields<Field<&SDKData::InterstitialShowLevel>, Field<&SDKData::InterstitialInterArrivalTimeSecond>,
                         Field<&SDKData::InterstitialOfferShowCounts>, Field<&SDKData::RewardedAdTime>,
                         Field<&SDKData::AutoLoadRewarded>>;
};

/// Which build of the game this is.
struct BuildDataAsset {
  std::string BuildNumber;

  using Members = Fields<Field<&BuildDataAsset::BuildNumber>>;
};

}  // namespace quillon
