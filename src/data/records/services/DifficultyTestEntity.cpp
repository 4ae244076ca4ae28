/*
 * Turns the groups of a difficulty test into one text per level and remembers the last choice.
 * SetTestGroupList fills the list, and GetDifficultyGroupForLevel then looks for a stored choice,
 * for a rollout named by group A and finally draws by weight. Choose stores the result and asks
 * for a save, so further calls for the same level return the same text without a new draw.
 */
#include "data/records/services/DifficultyTestEntity.h"

#include <algorithm>

#include "data/Game.h"
#include "data/backend/ABTest.h"
#include "data/records/UserEntity.h"
#include "data/records/WeightedDraw.h"
#include "framework/core/LogManager.h"

namespace quillon {

/// The part of a text between two separators, from 0. Empty beyond the last one.
static std::string PartOf(const std::string& text, char separator, int index) {
  // For "level_1:2,5", ':' and index 1, start moves to 8 and the result is "2,5". Without a
  // further separator the count is huge, and substr cuts it to the end of the text.
  std::size_t start = 0;
  for (; index > 0; index--) {
    const std::size_t end = text.find(separator, start);
    if (end == text.npos) return {};
    start = end + 1;
  }
  return text.substr(start, text.find(separator, start) - start);
}

std::string DifficultyTestEntity::DifficultyTestGroup::DifficultyOf(std::int32_t level) const {
  // Level 1 reads entry 0. The test for less than 1 comes first, as a negative level would become
  // a huge index in the cast. Only the position counts; the "level_1" in the text is not compared.
  if (level < 1 || std::size_t(level) > DifficultyStringList.size()) return {};
  return PartOf(DifficultyStringList[std::size_t(level - 1)], ':', 1);
}

void DifficultyTestEntity::SetTestGroupList(const ABTest& test, const std::string& currentCountry) {
  const std::optional<std::vector<ABTestItem>>* items = &test.Items;
  if (test.CustomCountries) {
    auto country = std::ranges::find_if(*test.CustomCountries, [&](const ABTestCountry& one) {
      return one.Countries && std::ranges::find(*one.Countries, currentCountry) != one.Countries->end();
    });
    // The first entry that lists the country replaces the general items entirely, even if it has
    // none itself.
    if (country != test.CustomCountries->end()) items = &country->Items;
  }
  // The stored choice stays, so the current level keeps its text when the groups change.
  DifficultyTestList.clear();
  for (const ABTestItem& item : items->value_or(std::vector<ABTestItem>())) {
    if (item.StringValues) DifficultyTestList.push_back({item.Group, *item.StringValues, item.Probability});
  }
  SaveManager::SaveAnalyticsEntity();
}

const DifficultyTestEntity::DifficultyTestGroup* DifficultyTestEntity::Find(const std::string& group) const {
  auto found = std::ranges::find(DifficultyTestList, group, &DifficultyTestGroup::Group);
  // Points into DifficultyTestList, so it holds only until the list is filled again.
  return found == DifficultyTestList.end() ? nullptr : &*found;
}

void DifficultyTestEntity::Choose(std::int32_t level, const std::string& group, const std::string& difficulty) {
  CurrentLevel = level;
  CurrentLevelString = difficulty;
  CurrentDifficultyGroup = group;
  SaveManager::SaveAnalyticsEntity();
}

std::string DifficultyTestEntity::GetDifficultyGroupForLevel(std::int32_t level) {
  // An empty text means that nothing is chosen, whatever CurrentLevel says.
  if (level == CurrentLevel && !CurrentLevelString.empty()) return CurrentLevelString;

  // Group A can name the group that everybody plays: "level_1:2,C".
  if (const DifficultyTestGroup* first = Find("A")) {
    // With "2,C" the name is "C", and that group's text for the level is used. With "2,5" the name
    // is "5"; if no group is called so, the draw below decides.
    const std::string text = first->DifficultyOf(level);
    const std::string name = std::ranges::count(text, ',') == 1 ? PartOf(text, ',', 1) : "";
    const DifficultyTestGroup* rollout = name.empty() ? nullptr : Find(name);
    const std::string difficulty = rollout ? rollout->DifficultyOf(level) : "";
    if (!difficulty.empty()) {
      LogManager::Log("Difficulty A/B Test Rollout: Level ", level, " difficulty set as rollout group ", name,
                      ", difficulty string: ", difficulty, ".");
      Choose(level, name, difficulty);
      return difficulty;
    }
  }

  const DifficultyTestGroup* group = DrawByWeight(DifficultyTestList, &DifficultyTestGroup::DifficultyGroupProbability);
  const std::string difficulty = group ? group->DifficultyOf(level) : "";
  // Nothing is stored here, so the next call draws again.
  if (difficulty.empty()) return {};
  LogManager::Log("Level ", level, " difficulty set as group ", group->Group, ", difficulty string: ", difficulty, ".");
  Choose(level, group->Group, difficulty);
  return difficulty;
}

std::string DifficultyTestEntity::SetDifficultyGroupForCurrentLevel() {
  return GetDifficultyGroupForLevel(PlayedGame().UserEntity->GetLoopLevel());
}

void DifficultyTestEntity::SetSpecificDifficultyGroup(const std::string& group) {
  const DifficultyTestGroup* chosen = Find(group);
  // An unknown group, or one without a text for this level, leaves the earlier choice as it was.
  if (!chosen) return;
  const std::int32_t level = PlayedGame().UserEntity->GetLoopLevel();
  const std::string difficulty = chosen->DifficultyOf(level);
  if (difficulty.empty()) return;
  Choose(level, group, difficulty);
  LogManager::Log("Level ", level, " difficulty set as group ", group, ", difficulty string ", difficulty, ".");
}

void DifficultyTestEntity::ResetCurrentLevel() {
  // CurrentLevel may stay, since the empty text alone makes the next request choose anew.
  CurrentLevelString.clear();
  CurrentDifficultyGroup.clear();
}

}  // namespace quillon
