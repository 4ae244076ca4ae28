#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "config/models/VeskMetaPaceConfig.h"
#include "data/levels/LevelCreateBundleData.h"
#include "data/records/Limits.h"

namespace quillon {

/// A level bundle that came with the remote configuration, packed like a saved record.
struct VeskLevelBundleModel {
  std::int32_t BundleIndex = 0;  ///< from 1
  std::string BundleString;      ///< empty: none came

  using Members = Fields<Field<&VeskLevelBundleModel::BundleIndex>, Field<&VeskLevelBundleModel::BundleString>>;
};

/// Which levels there are, and whether a board that was left is kept.
struct VeskLevelConfig {
  std::string Group;
  std::int32_t LevelBundleSize = 0;
  std::int32_t CurrentMaxLevel = 0;  ///< behind it, the levels from `LoopStartLevel` on come again
  std::int32_t LoopStartLevel = 0;
  bool SaveEnabled = false;     ///< a board that was left is laid out again
  bool KillSaveEnable = false;  ///< boards are saved at all
  std::vector<std::int32_t> LoopExcludedLevels;
  // Attached when the configuration is activated.
  std::vector<VeskLevelBundleModel> LevelBundles;
  std::shared_ptr<VeskMetaPaceConfig> MetaPaceConfig;

  using Members = Fields<Field<&VeskLevelConfig::Group>, CountField<&VeskLevelConfig::LevelBundleSize>,
                         CountField<&VeskLevelConfig::CurrentMaxLevel>, CountField<&VeskLevelConfig::LoopStartLevel>,
                         Field<&VeskLevelConfig::SaveEnabled>, Field<&VeskLevelConfig::KillSaveEnable>,
                         Field<&VeskLevelConfig::LoopExcludedLevels>, Field<&VeskLevelConfig::LevelBundles>,
                         Field<&VeskLevelConfig::MetaPaceConfig>>;

  /// What holds until the remote configuration is there.
  static VeskLevelConfig LocalDefault() {
    return {.Group = "A",
            .LevelBundleSize = UsualBundleSize,
            .CurrentMaxLevel = UsualLastLevel,
            .LoopStartLevel = UsualLoopStart};
  }
  /// Never none.
  static std::shared_ptr<VeskLevelConfig> GetLevelConfig();
  /// The group of players whose levels these are: one letter or digit. Testers can choose one.
  static std::string GetGroup();
};

}  // namespace quillon
