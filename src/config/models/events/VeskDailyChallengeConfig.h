#pragma once
#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "config/models/VeskLevelConfig.h"
#include "config/models/rewards/FeatureRewardModel.h"
#include "data/records/Limits.h"

namespace quillon {

/// A chest of the daily challenge.
struct VeskRewardChestConfig {
  FeatureRewardModel Reward;
  std::int32_t ChestIndex = 0;  ///< which picture the chest has

  using Members = Fields<Field<&VeskRewardChestConfig::Reward>, Field<&VeskRewardChestConfig::ChestIndex>>;
};

/// The levels of the daily challenge, and what its calendar gives.
struct VeskDailyChallengeConfig {
  bool IsDefault = false;
  bool Disabled = false;
  bool CalendarDisabled = false;
  std::int32_t ShowLevel = 0;
  std::int64_t StartTimeStampUnixSeconds = 0;
  std::int64_t CalendarStartTimeStampUnixSeconds = 0;
  std::vector<std::vector<VeskRewardChestConfig>> Chests;  ///< by month, each a first one and one for the whole month
  std::int32_t CurrentDailyChallengeMaxLevel = 0;
  std::int32_t DailyChallengeBundleSize = 0;
  FeatureRewardModel Reward;                                ///< of one win
  std::vector<VeskLevelBundleModel> DailyChallengeBundles;  ///< attached when the configuration is activated
  std::int32_t FirstChestDayIndex = 15;  ///< after so many days of a month; all of them open the second one

  using Members =
      Fields<Field<&VeskDailyChallengeConfig::IsDefault>, Field<&VeskDailyChallengeConfig::Disabled>,
             Field<&VeskDailyChallengeConfig::CalendarDisabled>, CountField<&VeskDailyChallengeConfig::ShowLevel>,
             MomentField<&VeskDailyChallengeConfig::StartTimeStampUnixSeconds>,
             MomentField<&VeskDailyChallengeConfig::CalendarStartTimeStampUnixSeconds>,
             Field<&VeskDailyChallengeConfig::Chests>,
             CountField<&VeskDailyChallengeConfig::CurrentDailyChallengeMaxLevel>,
             CountField<&VeskDailyChallengeConfig::DailyChallengeBundleSize>, Field<&VeskDailyChallengeConfig::Reward>,
             Field<&VeskDailyChallengeConfig::DailyChallengeBundles>,
             Bounded<&VeskDailyChallengeConfig::FirstChestDayIndex, 1, 27>>;
  std::string_view DefaultResource() const { return "default_daily_challenge_config"; }

  static std::shared_ptr<VeskDailyChallengeConfig> GetConfig();
};

}  // namespace quillon
