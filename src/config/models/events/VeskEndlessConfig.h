#pragma once
#include <cstdint>
#include <string_view>
#include <vector>

#include "config/models/rewards/RewardOfferData.h"
#include "data/records/Limits.h"

namespace quillon {

/// An offer after the other, some of them free. The game only notes which one a player would get: the
/// endless treasure sleeps, and has offers of its own.
struct VeskEndlessConfig {
  bool IsDefault = false;
  std::int64_t StartUnix = 0;
  std::int64_t DurationSeconds = 0;
  std::int64_t IntervalSeconds = 0;
  std::int32_t ShowLevel = 0;
  std::vector<RewardOfferData> VerticalEndlessOfferDataList;
  std::vector<RewardOfferData> VodorEndlessOfferDataList;

  using Members =
      Fields<Field<&VeskEndlessConfig::IsDefault>, MomentField<&VeskEndlessConfig::StartUnix>,
             SecondsField<&VeskEndlessConfig::DurationSeconds>, SecondsField<&VeskEndlessConfig::IntervalSeconds>,
             CountField<&VeskEndlessConfig::ShowLevel>, Field<&VeskEndlessConfig::VerticalEndlessOfferDataList>,
             Field<&VeskEndlessConfig::VodorEndlessOfferDataList>>;
  std::string_view DefaultResource() const { return "default_endless_config"; }
};

}  // namespace quillon
