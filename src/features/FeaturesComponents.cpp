#include "features/FeaturesComponents.h"

#include "features/FeatureContent.h"
#include "features/chests/RewardChest.h"
#include "features/daily/DailyChallengeButton.h"
#include "features/daily/DailyChallengePopup.h"
#include "features/streak/StreakChestPopup.h"
#include "features/streak/StreakIcon.h"
#include "features/streak/StreakPopup.h"

namespace quillon {

void RegisterFeaturesComponents() {
  AddKinds<FeatureContent, FireworkRainContent, LadderOfFameContent>();
  ComponentType::Register<DisplayReward, RewardChest, StreakChestDisplay>();
  ComponentType::Register<DailyChallengeButton, DailyChallengeChest, DailyChallengeDay, DailyChallengePopup,
                          DailyChallengeTag, DailyChallengeView>();
  ComponentType::Register<StreakChestPopup, StreakEligibilityPopup, StreakIconInner, StreakIconOuter, StreakPopup,
                          StreakRow>();
}

}  // namespace quillon
