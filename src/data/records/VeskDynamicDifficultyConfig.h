/*
 * Holds the limits by which a run of wins or losses makes boards harder or easier, chapter by
 * chapter. `UserEntity` picks the last chapter whose first level the player has reached, keeps its
 * score between the two thresholds and its result between the two differences.
 */
#pragma once
#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "data/records/Limits.h"

namespace quillon {

/// How wins and losses change the difficulty of the next boards.
struct VeskDynamicDifficultyConfig {
  struct ChapterModel {
    std::int32_t StartLevel = 0;
    std::int32_t MaxDifficultyDifferenceUp = 0;
    std::int32_t MaxDifficultyDifferenceDown = 0;  ///< below 0
    // A win that brings the score here raises the result by one.
    std::int32_t UpperThreshold = 0;
    // A loss that brings the score down to this lowers the result by one.
    std::int32_t LowerThreshold = 0;

    using Members =
        Fields<CountField<&ChapterModel::StartLevel>, FactorField<&ChapterModel::MaxDifficultyDifferenceUp>,
               Bounded<&ChapterModel::MaxDifficultyDifferenceDown, -1'000, 1'000>,
               CountField<&ChapterModel::UpperThreshold>, Bounded<&ChapterModel::LowerThreshold, -1'000, 1'000>>;
  };

  bool IsDefault = false;
  bool IsEnabled = false;
  std::int32_t Version = 0;
  // Must ascend by `StartLevel`, because the search runs from the back and takes the first fit.
  std::vector<ChapterModel> Chapters;  ///< by their first levels

  using Members = Fields<Field<&VeskDynamicDifficultyConfig::IsDefault>, Field<&VeskDynamicDifficultyConfig::IsEnabled>,
                         Field<&VeskDynamicDifficultyConfig::Version>, Field<&VeskDynamicDifficultyConfig::Chapters>>;
  std::string_view DefaultResource() const { return "default_dynamic_difficulty_config"; }

  /// None before the remote configuration has begun.
  static std::shared_ptr<VeskDynamicDifficultyConfig> GetDynamicDifficultyConfig();
};

}  // namespace quillon
