#pragma once
#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "config/models/events/FeatureVeskConfig.h"
#include "config/models/events/SeasonPassJsonData.h"
#include "data/records/Limits.h"

namespace quillon {

/// One season, with its phases.
struct VeskSeasonPassItem {
  std::int32_t ID = 0;
  bool Enabled = false;
  std::shared_ptr<SeasonPassJsonData> JsonData;

  using Members =
      Fields<Field<&VeskSeasonPassItem::ID>, Field<&VeskSeasonPassItem::Enabled>, Field<&VeskSeasonPassItem::JsonData>>;

  /// One without phases has nothing to win, and nothing to sell.
  bool IsOn() const { return Enabled && JsonData && !JsonData->Phases.empty(); }
};

/// The season that runs, and when.
struct VeskSeasonPassConfig {
  bool IsDefault = false;
  std::int32_t UnlockLevel = 0;
  VeskSeasonPassItem SeasonPassItem;
  bool UseLocalTime = false;      ///< the clock on the player's wall
  std::int64_t StartSeconds = 0;  ///< of the first round, since 1970
  std::int64_t DurationSeconds = 0;
  std::int64_t IntervalSeconds = 0;  ///< between two rounds
  std::vector<Days> ActiveDays;      ///< nobody reads it: a season runs on all days

  using Members =
      Fields<Field<&VeskSeasonPassConfig::IsDefault>, CountField<&VeskSeasonPassConfig::UnlockLevel>,
             Field<&VeskSeasonPassConfig::SeasonPassItem>, Field<&VeskSeasonPassConfig::UseLocalTime>,
             MomentField<&VeskSeasonPassConfig::StartSeconds>, SecondsField<&VeskSeasonPassConfig::DurationSeconds>,
             SecondsField<&VeskSeasonPassConfig::IntervalSeconds>, Field<&VeskSeasonPassConfig::ActiveDays>>;
  std::string_view DefaultResource() const { return "default_season_pass_config"; }

  /// None for players of the old test that goes without a season pass.
  static std::shared_ptr<VeskSeasonPassConfig> GetSeasonConfig();
};

}  // namespace quillon
