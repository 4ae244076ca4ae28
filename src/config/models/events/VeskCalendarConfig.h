#pragma once
#include <cstdint>
#include <string_view>
#include <vector>

#include "config/models/rewards/DailyRewardData.h"
#include "data/assets/RewardProbability.h"
#include "data/records/Limits.h"

namespace quillon {

/// The tables from which a chest of the calendar below would be drawn.
struct VeskCalendarChestConfig {
  std::vector<GenericRewardProbability> ProbabilityTierList;

  using Members = Fields<Field<&VeskCalendarChestConfig::ProbabilityTierList>>;
};

/// A calendar of gifts. The service is asked for it, but nobody reads it, and none ships with the game.
struct VeskCalendarConfig {
  bool IsDefault = false;
  std::int32_t ShowLevel = 0;
  std::vector<DailyRewardData> DailyRewardDataList;
  std::vector<VeskCalendarChestConfig> ChestDataList;

  using Members = Fields<Field<&VeskCalendarConfig::IsDefault>, CountField<&VeskCalendarConfig::ShowLevel>,
                         Field<&VeskCalendarConfig::DailyRewardDataList>, Field<&VeskCalendarConfig::ChestDataList>>;
  std::string_view DefaultResource() const { return "default_calendar_config"; }
};

}  // namespace quillon
