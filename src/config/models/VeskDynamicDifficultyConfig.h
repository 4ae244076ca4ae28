#pragma once
#include <cstdint>
#include <vector>

#include "engine/core/Fields.h"

namespace quillon {

/// How wins and losses change the difficulty of the next boards.
struct VeskDynamicDifficultyConfig {
  struct ChapterModel {
    std::int32_t StartLevel = 0;
    std::int32_t MaxDifficultyDifferenceUp = 0;
    std::int32_t MaxDifficultyDifferenceDown = 0;  ///< below 0
    std::int32_t UpperThreshold = 0;
    std::int32_t LowerThreshold = 0;

    using Members = Fields<Field<&ChapterModel::StartLevel>, Field<&ChapterModel::MaxDifficultyDifferenceUp>,
                           Field<&ChapterModel::MaxDifficultyDifferenceDown>, Field<&ChapterModel::UpperThreshold>,
                           Field<&ChapterModel::LowerThreshold>>;
  };

  bool IsEnabled = false;
  std::vector<ChapterModel> Chapters;  ///< by their first levels

  using Members = Fields<Field<&VeskDynamicDifficultyConfig::IsEnabled>, Field<&VeskDynamicDifficultyConfig::Chapters>>;
};

}  // namespace quillon
