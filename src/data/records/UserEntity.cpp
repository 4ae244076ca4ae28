/*
 * Moves the player through the levels and works out how hard the next board is. The end of a level
 * is first only noted and saved; the next request for the difficulty counts it into a score, which
 * shifts the result at the thresholds of the player's chapter, and then clears the note.
 */
#include "data/records/UserEntity.h"

#include <algorithm>

#include "config/RemoteValues.h"
#include "data/Game.h"
#include "data/records/Amount.h"
#include "events/CommonEvents.h"
#include "framework/core/LogManager.h"

namespace quillon {

BalanceTestEntityModel BalanceTestEntityModel::FirstRun() {
  LogManager::LogAll("Balance test entity created");
  return {.SavedGroup = -1};
}

// Only the latest design is remembered: after "a", "a", "b" the count is 1, and going back to "a"
// starts at 1 again. The comparison must come before the string is replaced.
void UserEntity::VersionAttempt::Count(const std::string& version) {
  VersionAttempts = VersionString == version ? ChangedAmount(VersionAttempts, 1) : 1;
  VersionString = version;
}

std::shared_ptr<UserEntity> UserEntity::FirstRun() {
  auto user = std::make_shared<UserEntity>();
  user->Level = 1;
  user->StartedNewGame = true;
  user->CheckForNullEntities();
  *FirstTimeSession = true;
  SaveManager::SaveUserEntity(user);
  return user;
}

void UserEntity::CheckForNullEntities() {
  Level = std::max(Level, 1);
  // The member hides the type of the same name in here, hence the namespace.
  if (!CosmeticSettingsEntity) CosmeticSettingsEntity = quillon::CosmeticSettingsEntity::FirstRun();
}

// Levels.

std::int32_t UserEntity::GetLoopLevel() const { return SaveManager::CalculateLoopLevel(); }

void UserEntity::AdvanceLevel(bool save, std::int32_t advanceTo) {
  // Has to be read before `Level` changes, to tell below whether the bundle changes too.
  const std::int32_t before = GetLoopLevel();
  if (advanceTo != 0) {
    Level = advanceTo;
  } else {
    Level = ChangedAmount(Level, 1);
    EventBus<CommonEvents::LevelAdvanced>::Raise({.Level = Level});
  }
  const std::int32_t after = GetLoopLevel(), size = SaveManager::LevelBundleSize();
  // With bundles of 50, a step from 50 to 51 loads by the remainder, and a jump from 10 to 130 by
  // the quotient, which goes from 0 to 2.
  const bool isInAnotherBundle = after % size == 1 || after / size != before / size;
  if (Game::Instance() && (isInAnotherBundle || SaveManager::LoadedBundleLacks(after)))
    SaveManager::LoadLevelBundle({.Level = after});
  LogManager::Log("Level advanced. Next level: ", Level);
  if (save) SaveManager::SaveUserEntity();
}

void UserEntity::ResetAttempts(bool save) {
  CurrentLevelAttempts = 0;
  CurrentVersionAttempts = {};
  if (save) SaveManager::SaveUserEntity();
}

void UserEntity::ResetDailyChallengeAttempts() {
  CurrentDailyAttempts = 0;
  CurrentDailyVersionAttempts = {};
  SaveManager::SaveUserEntity();
}

// How hard the next board is.

/// It moves the score, which moves the result where it comes to a threshold.
static void CountLevelEnd(UserEntity& user, const VeskDynamicDifficultyConfig::ChapterModel& chapter) {
  // Both were saved, and may be anything.
  constexpr std::int32_t far = 10'000'000;
  // Leaves room for the steps of one below, which could otherwise overflow.
  std::int32_t score = std::clamp(user.DynamicDifficultyScore, -far, far);
  std::int32_t result = std::clamp(user.DynamicDifficultyResult, -far, far);
  // With an upper threshold of 3, a win at 2 gives 3 and raises the result; the score stays at 3,
  // so each further win raises it again. A win that leaves both at 0 or below clears them: score
  // -2 and result -1 become 0 and 0.
  if (user.LevelEndResult == UserEntity::LevelEnd::Win) {
    if (++score >= chapter.UpperThreshold) {
      score = chapter.UpperThreshold;
      result++;
    } else if (score <= 0 && result <= 0) {
      score = result = 0;
    }
  } else if (--score <= chapter.LowerThreshold) {
    // The score stays here as well, so each further loss lowers the result again.
    score = chapter.LowerThreshold;
    // Otherwise a loss right at the top takes one step back: with a threshold of 3, score 3 and
    // result 2 become 2 and 1.
    result--;
  } else if (score >= chapter.UpperThreshold - 1 && result > 0) {
    result--;
  }
  user.DynamicDifficultyScore = score;
  // Unlike `std::clamp`, this is defined even if the configured limits are the wrong way round;
  // the lower one then wins.
  user.DynamicDifficultyResult =
      std::max(std::min(result, chapter.MaxDifficultyDifferenceUp), chapter.MaxDifficultyDifferenceDown);
  // Comes last, since its save also stores the new score and result.
  user.ResetLevelResult();
}

// More than a question: it may count a level's end and save. Without an enabled configuration or a
// fitting chapter, that end stays noted for a later call.
UserEntity::DynamicDifficulty UserEntity::GetDynamicDifficultyResult() {
  const auto config = Remote<VeskDynamicDifficultyConfig>();
  if (!config || !config->IsEnabled) return {};
  const auto& chapters = config->Chapters;
  // From the back, the first hit is the latest chapter reached: with starts 1, 20 and 50, level 30
  // finds 20, whose index is 1. This needs the chapters in ascending order.
  auto found =
      std::find_if(chapters.rbegin(), chapters.rend(), [&](const auto& one) { return one.StartLevel <= Level; });
  if (found == chapters.rend()) return {};
  const VeskDynamicDifficultyConfig::ChapterModel& chapter = *found;
  const auto chapterIndex = std::int32_t(chapters.rend() - found) - 1;

  if (LevelEndResult != LevelEnd::None) CountLevelEnd(*this, chapter);
  return {.Result = DynamicDifficultyResult, .Chapter = chapter, .ChapterIndex = chapterIndex};
}

void UserEntity::SaveLevelResult(bool win) {
  LevelEndResult = win ? LevelEnd::Win : LevelEnd::Loss;
  SaveManager::SaveUserEntity();
}

void UserEntity::ResetLevelResult() {
  LevelEndResult = LevelEnd::None;
  SaveManager::SaveUserEntity();
}

// The choice is saved even for a background that was unlocked before, as the active one may have
// changed.
bool UserEntity::UnlockBackground(std::int32_t index) {
  ActiveBackground = index;
  const bool isNew = std::ranges::find(UnlockedBackgrounds, index) == UnlockedBackgrounds.end();
  if (isNew) UnlockedBackgrounds.push_back(index);
  SaveManager::SaveUserEntity();
  return isNew;
}

}  // namespace quillon
