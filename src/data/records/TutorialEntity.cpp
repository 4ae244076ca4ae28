/*
 * Answers what the player has already been taught, and saves the record as that changes. Single
 * changes go through one helper that adds and one that removes, and both save only if the list
 * really changed. Lessons of features are kept as pairs of handler and tutorial, apart from the
 * plain step numbers.
 */
#include "data/records/TutorialEntity.h"

#include <algorithm>

#include "data/persistence/SaveManager.h"

namespace quillon {

template <class T>
static bool Has(const std::vector<T>& list, const T& item) {
  return std::ranges::find(list, item) != list.end();
}

/// Saves only if that changes the list.
template <class T>
static void AddAndSave(std::vector<T>& list, const T& item) {
  if (Has(list, item)) return;
  list.push_back(item);
  SaveManager::SaveTutorialEntity();
}

// Takes out every equal entry, so doubles in a saved list go together; a count of 0 means there is
// nothing to save.
template <class T>
static void RemoveAndSave(std::vector<T>& list, const T& item) {
  if (std::erase(list, item)) SaveManager::SaveTutorialEntity();
}

std::shared_ptr<TutorialEntity> TutorialEntity::FirstRun() {
  auto tutorials = std::make_shared<TutorialEntity>();
  SaveManager::SaveTutorialEntity(tutorials);
  return tutorials;
}

// Steps.

bool TutorialEntity::IsTutorialStepCompleted(std::int32_t index) const { return Has(CompletedTutorialSteps, index); }

// The handler matters only for 101 and 102: (7, 101) is kept as the pair {7, 101}, while (7, 5)
// keeps just the 5. Ask `IsFeatureTutorialSeen` for the former, as `IsTutorialStepCompleted` looks
// only at the plain numbers.
void TutorialEntity::AddCompletedTutorialStep(std::int32_t handlerId, std::int32_t index) {
  if (index == SeenTrigger || index == ClickedTrigger) {
    AddFeatureTutorial(handlerId, index);
  } else {
    AddAndSave(CompletedTutorialSteps, index);
  }
}

void TutorialEntity::RemoveCompletedTutorialStep(std::int32_t index) { RemoveAndSave(CompletedTutorialSteps, index); }

// Fills in 0 to 41 without the helper, so that there is one save at the end and not up to 42.
void TutorialEntity::AddAllTutorialStepsAsCompleted() {
  for (std::int32_t step = 0; step < NumberedSteps; step++) {
    if (!IsTutorialStepCompleted(step)) CompletedTutorialSteps.push_back(step);
  }
  SaveManager::SaveTutorialEntity();
}

bool TutorialEntity::IsFeatureTutorialSeen(std::int32_t handlerId, std::int32_t tutorialId) const {
  return Has(SeenFeatureTutorials, {handlerId, tutorialId});
}
void TutorialEntity::AddFeatureTutorial(std::int32_t handlerId, std::int32_t tutorialId) {
  AddAndSave(SeenFeatureTutorials, {handlerId, tutorialId});
}

// Boosters and obstacles.

bool TutorialEntity::Introduced(GameplayBoosterType type) const { return Has(IntroducedGameplayBoosterTypes, type); }
bool TutorialEntity::Introduced(PreBoosterType type) const { return Has(IntroducedPreBoosterTypes, type); }
bool TutorialEntity::Introduced(TileType type) const { return Has(IntroducedTileTypes, type); }
void TutorialEntity::IntroductionClaimed(GameplayBoosterType type) { AddAndSave(IntroducedGameplayBoosterTypes, type); }
void TutorialEntity::IntroductionClaimed(PreBoosterType type) { AddAndSave(IntroducedPreBoosterTypes, type); }
void TutorialEntity::IntroductionClaimed(TileType type) { AddAndSave(IntroducedTileTypes, type); }
void TutorialEntity::RemoveCompletedObstacleTutorial(TileType type) { RemoveAndSave(IntroducedTileTypes, type); }

}  // namespace quillon
