#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/Fields.h"

namespace quillon {

struct ABTest;

/// A test of how hard levels should be: each level draws one of some groups, which says it in a text. No level asks.
struct DifficultyTestEntity {
  struct DifficultyTestGroup {
    std::string Group;
    std::vector<std::string> DifficultyStringList;  ///< by level from 1: "level_1:2,5"
    std::int32_t DifficultyGroupProbability = 0;

    using Members =
        Fields<Field<&DifficultyTestGroup::Group, "dtg">, Field<&DifficultyTestGroup::DifficultyStringList, "dsl">,
               Field<&DifficultyTestGroup::DifficultyGroupProbability, "dgp">>;

    /// What is behind the colon; empty if there is nothing for this level.
    std::string DifficultyOf(std::int32_t level) const;
  };

  // What was chosen last.
  std::int32_t CurrentLevel = 0;
  std::string CurrentLevelString;
  std::string CurrentDifficultyGroup;
  std::vector<DifficultyTestGroup> DifficultyTestList;

  using Members =
      Fields<Field<&DifficultyTestEntity::CurrentLevel, "cl">, Field<&DifficultyTestEntity::CurrentLevelString, "cls">,
             Field<&DifficultyTestEntity::CurrentDifficultyGroup, "cdg">,
             Field<&DifficultyTestEntity::DifficultyTestList, "dtl">>;

  void SetTestGroupList(const ABTest& test, const std::string& currentCountry);
  /// Chooses a group at the first call for a level. Empty without a test.
  std::string GetDifficultyGroupForLevel(std::int32_t level);

  // Nothing in this game calls these.
  /// The same for the player's level.
  std::string SetDifficultyGroupForCurrentLevel();
  void SetSpecificDifficultyGroup(const std::string& group);
  void ResetCurrentLevel();

 private:
  const DifficultyTestGroup* Find(const std::string& group) const;
  void Choose(std::int32_t level, const std::string& group, const std::string& difficulty);
};

}  // namespace quillon
