#pragma once
#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "config/models/events/FeatureVeskConfig.h"
#include "data/records/Limits.h"

namespace quillon {

/// Rewards for wins in a row.
struct VeskStreakConfig : FeatureVeskConfig {
  bool IsDefault = false;
  std::vector<std::int32_t> Checkpoints;  ///< wins in a row, one number for each of the rewards

  using Members = Fields<FeatureVeskConfig::Members, Field<&VeskStreakConfig::IsDefault>,
                         CountField<&VeskStreakConfig::Checkpoints>>;
  std::string_view DefaultResource() const { return "default_streak_config"; }

  /// None before the remote configuration has begun.
  static std::shared_ptr<VeskStreakConfig> GetConfig();
};

/// A competition for the fireworks that are collected with the tiles.
struct FireworkRainVeskConfig : FeatureVeskConfig {
  std::vector<std::vector<std::int32_t>> SpawnLocations;  ///< slots of the tray that get a firework, one list at a time

  using Members = Fields<FeatureVeskConfig::Members, Field<&FireworkRainVeskConfig::SpawnLocations>>;
};

}  // namespace quillon
