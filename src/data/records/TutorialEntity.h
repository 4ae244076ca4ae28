#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "data/levels/TileItemData.h"
#include "engine/core/Fields.h"
#include "events/kinds/BoosterTypes.h"

namespace quillon {

/// What was explained to the player.
struct TutorialEntity {
  /// What a feature explains when it is first seen or tapped.
  struct FeatureTutorialEntity {
    std::int32_t HandlerId = 0;
    std::int32_t TutorialId = 0;

    using Members = Fields<Field<&FeatureTutorialEntity::HandlerId>, Field<&FeatureTutorialEntity::TutorialId>>;
    bool operator==(const FeatureTutorialEntity&) const = default;
  };
  /// The tutorials of features that are marked by what the player did first, by their numbers.
  static constexpr std::int32_t SeenTrigger = 101, ClickedTrigger = 102;
  static constexpr std::int32_t NumberedSteps = 42;

  std::vector<PreBoosterType> IntroducedPreBoosterTypes;  ///< always empty: none is ever unlocked
  std::vector<GameplayBoosterType> IntroducedGameplayBoosterTypes;
  std::vector<TileType> IntroducedTileTypes;         ///< always empty: no level has an obstacle
  std::vector<std::int32_t> IntroducedCharacterIds;  ///< always empty
  std::vector<std::int32_t> CompletedTutorialSteps;
  bool RemovedFrameTutorial = false;  ///< nobody sets it
  std::vector<FeatureTutorialEntity> SeenFeatureTutorials;
  bool RemembersNewBoosters = false;  ///< those that aren't listed above have yet to be introduced

  using Members =
      Fields<Field<&TutorialEntity::IntroducedPreBoosterTypes, "ipb">,
             Field<&TutorialEntity::IntroducedGameplayBoosterTypes, "igb">,
             Field<&TutorialEntity::IntroducedTileTypes, "it">, Field<&TutorialEntity::IntroducedCharacterIds, "ic">,
             Field<&TutorialEntity::CompletedTutorialSteps, "cts">, Field<&TutorialEntity::RemovedFrameTutorial, "rft">,
             Field<&TutorialEntity::SeenFeatureTutorials, "sft">, Field<&TutorialEntity::RemembersNewBoosters, "rnb">>;

  /// Nothing yet, saved at once.
  static std::shared_ptr<TutorialEntity> FirstRun();

  // Steps. All that changes is saved.
  bool IsTutorialStepCompleted(std::int32_t index) const;
  void AddCompletedTutorialStep(std::int32_t handlerId, std::int32_t index);
  void RemoveCompletedTutorialStep(std::int32_t index);
  /// All numbered steps, so that only the lessons of the board and of features are left.
  void AddAllTutorialStepsAsCompleted();
  bool IsFeatureTutorialSeen(std::int32_t handlerId, std::int32_t tutorialId) const;
  void AddFeatureTutorial(std::int32_t handlerId, std::int32_t tutorialId);

  // Boosters and obstacles.
  bool Introduced(GameplayBoosterType type) const;
  bool Introduced(PreBoosterType type) const;
  bool Introduced(TileType type) const;
  void IntroductionClaimed(GameplayBoosterType type);
  void IntroductionClaimed(PreBoosterType type);
  void IntroductionClaimed(TileType type);
  void RemoveCompletedObstacleTutorial(TileType type);  ///< nothing in this game calls it

  /// Characters need no introduction.
  static bool IntroducedCharacter(std::int32_t /*charId*/) { return true; }
};

}  // namespace quillon
