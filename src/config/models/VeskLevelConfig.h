#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Fields.h"

namespace quillon {

/// A level bundle that came with the remote configuration, packed like a saved record.
struct VeskLevelBundleModel {
  std::int32_t BundleIndex = 0;  ///< from 1
  std::string BundleString;

  using Members = Fields<Field<&VeskLevelBundleModel::BundleIndex>, Field<&VeskLevelBundleModel::BundleString>>;
};

/// Which levels there are, and whether a board that was left is kept.
struct VeskLevelConfig {
  std::string Group;
  std::int32_t LevelBundleSize = 0;
  std::int32_t CurrentMaxLevel = 0;
  std::int32_t LoopStartLevel = 0;
  bool SaveEnabled = false;
  bool KillSaveEnable = false;
  std::vector<std::int32_t> LoopExcludedLevels;
  std::vector<VeskLevelBundleModel> LevelBundles;

  using Members = Fields<Field<&VeskLevelConfig::Group>, Field<&VeskLevelConfig::LevelBundleSize>,
                         Field<&VeskLevelConfig::CurrentMaxLevel>, Field<&VeskLevelConfig::LoopStartLevel>,
                         Field<&VeskLevelConfig::SaveEnabled>, Field<&VeskLevelConfig::KillSaveEnable>,
                         Field<&VeskLevelConfig::LoopExcludedLevels>, Field<&VeskLevelConfig::LevelBundles>>;

  /// What holds until the remote configuration is there.
  static VeskLevelConfig LocalDefault() {
    return {.Group = "A", .LevelBundleSize = 50, .CurrentMaxLevel = 1600, .LoopStartLevel = 600};
  }
  /// Never none.
  static std::shared_ptr<const VeskLevelConfig> GetLevelConfig();
  /// The group of players whose levels these are: one letter or digit. Testers can choose one.
  static std::string GetGroup();
};

}  // namespace quillon
