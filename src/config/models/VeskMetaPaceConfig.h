#pragma once
#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "config/models/MetaTaskData.h"
#include "data/records/Limits.h"

namespace quillon {

/// What an episode gives beside its chest.
struct VeskEpisodeSettingsConfig {
  std::int32_t Episode = 0;
  std::int32_t RevealLikeReward = 0;  ///< likes for a finished episode, when its new look is shown to everybody

  using Members =
      Fields<Field<&VeskEpisodeSettingsConfig::Episode>, CountField<&VeskEpisodeSettingsConfig::RevealLikeReward>>;
};

/// How fast the story at home goes on: its tasks with their prices, and the likes they bring.
struct VeskMetaPaceConfig {
  bool IsDefault = false;
  std::int32_t MetaEditUnlockLevel = 0;  ///< from this level on, home leads to the tasks
  float StarLikeMultiplier = 0;          ///< likes for each star that a task costs
  std::vector<VeskEpisodeSettingsConfig> EpisodeSettings;
  std::shared_ptr<quillon::MetaTaskData> MetaTaskData;

  using Members = Fields<Field<&VeskMetaPaceConfig::IsDefault>, CountField<&VeskMetaPaceConfig::MetaEditUnlockLevel>,
                         FactorField<&VeskMetaPaceConfig::StarLikeMultiplier>,
                         Field<&VeskMetaPaceConfig::EpisodeSettings>, Field<&VeskMetaPaceConfig::MetaTaskData>>;
  std::string_view DefaultResource() const { return "default_meta_pace_config"; }

  /// None until the configuration is activated.
  static std::shared_ptr<VeskMetaPaceConfig> GetConfig();
};

}  // namespace quillon
