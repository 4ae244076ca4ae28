/*
 * Gathers the registrations of the feature components in one function. Content kinds go in through
 * AddKinds together with FeatureContent, the chest, daily challenge and streak components go
 * straight to ComponentType, and the remaining groups are left to functions of their own.
 */
#include "features/FeaturesComponents.h"

#include "features/FeatureContent.h"
#include "features/checkpoints/CheckpointComponents.h"
#include "features/chests/RewardChest.h"
#include "features/daily/DailyChallengeButton.h"
#include "features/daily/DailyChallengePopup.h"
#include "features/fever/FeverComponents.h"
#include "features/ladder/LadderComponents.h"
#include "features/streak/StreakChestPopup.h"
#include "features/streak/StreakIcon.h"
#include "features/streak/StreakPopup.h"
#include "features/treasure/TreasureComponents.h"

namespace quillon {

void RegisterFeaturesComponents() {
  AddKinds<FeatureContent, FireworkRainContent, LadderOfFameContent>();
  ComponentType::Register<DisplayReward, RewardChest, StreakChestDisplay>();
  ComponentType::Register<DailyChallengeButton, DailyChallengeChest, DailyChallengeDay, DailyChallengePopup,
                          DailyChallengeTag, DailyChallengeView>();
  ComponentType::Register<StreakChestPopup, StreakEligibilityPopup, StreakIconInner, StreakIconOuter, StreakPopup,
                          StreakRow>();
  // Each of these four keeps its own list, so a new component of such a group is added there and
  // not here.
  RegisterCheckpointComponents();
  RegisterFeverComponents();
  RegisterLadderComponents();
  RegisterTreasureComponents();
}

}  // namespace quillon
