#pragma once
#include <cstdint>
#include <vector>

#include "config/models/VeskLevelConfig.h"
#include "features/FeatureRewardModel.h"

namespace quillon {

struct VeskRewardChestConfig {
  FeatureRewardModel Reward;
  std::int32_t ChestIndex = 0;

  using Members = Fields<Field<&VeskRewardChestConfig::Reward>, Field<&VeskRewardChestConfig::ChestIndex>>;
};

/// The levels of the daily challenge, and what its calendar gives.
struct VeskDailyChallengeConfig {
  std::int64_t StartTimeStampUnixSeconds = 0;
  std::vector<std::vector<VeskRewardChestConfig>> Chests;  ///< by month, each a first one and one for the whole month
  std::int32_t DailyChallengeBundleSize = 0;
  std::vector<VeskLevelBundleModel> DailyChallengeBundles;
  std::int32_t FirstChestDayIndex = 0;

  using Members =
      Fields<Field<&VeskDailyChallengeConfig::StartTimeStampUnixSeconds>, Field<&VeskDailyChallengeConfig::Chests>,
             Field<&VeskDailyChallengeConfig::DailyChallengeBundleSize>,
             Field<&VeskDailyChallengeConfig::DailyChallengeBundles>,
             Field<&VeskDailyChallengeConfig::FirstChestDayIndex>>;
};

}  // namespace quillon
