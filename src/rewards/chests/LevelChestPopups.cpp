/*
 * Runs a popup that opens a level chest, and one that explains a feature in pictures. The first
 * gives `AutoOpeningChest` two callbacks, one to close the popup and one to let the reward burst
 * out, and shrinks its own panel while the chest appears. Both popups block input while they come
 * in, and hand the block over so that it outlasts the function that made it.
 */
#include "rewards/chests/LevelChestPopups.h"

#include "data/Game.h"
#include "engine/scene/Object.h"
#include "engine/tween/Tweens.h"
#include "events/MetaEvents.h"
#include "framework/core/InputBlock.h"
#include "framework/popups/PopupManager.h"
#include "popups/tutorial/TutorialHelper.h"
#include "rewards/AnimationHelper.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/chests/AutoOpeningChest.h"

namespace quillon {

// The chest.

void LevelChestRewardPopup::Initialize(const LevelChestModel& rewardData) {
  // Kept before the chest gets its callbacks, because `ChestEntityAction` reads the reward from
  // here.
  rewardData_ = rewardData;
  AutoOpeningChest->SetupAndDisable();
  InputBlock block(InputBlock::Prioritized);
  const float appearing =
      AutoOpeningChest->Initialize([popup = Ref(*this)] { popup->ClosePopupClickNoTutorial(/*checkMute=*/true); },
                                   [popup = Ref(*this)] { popup->ChestEntityAction(); });
  EventBus<MetaEvents::MetaTaskPopupDestroyed>::Raise({});
  // The panel is gone in a quarter of the chest's time: if that takes 2 seconds, after 0.5.
  Tweens::Scale(InnerPopupParent, 0, appearing / 4);
  block.HandOver();  // until the chest asks for a tap
}

void LevelChestRewardPopup::SetUpSample() { AutoOpeningChest->SetupAndDisable(); }

void LevelChestRewardPopup::ChestEntityAction() const {
  PlayedGame().RewardAnimationController->SetChestRewards(rewardData_.Reward,
                                                          {.Origin = {0, -245}, .IsLevelChest = true});
}

void LevelChestRewardPopup::ClickActionInfo() { PopupManager::Instance()->Show<LevelChestInfoPopup>({}, GetName()); }

void LevelChestRewardPopup::ClickActionPlay() {
  ClosePopupClick(/*checkMute=*/true);
  EventBus<MetaEvents::OpenLevelStartPopup>::Raise({});
}

void LevelChestRewardPopup::OnEvent(CommonEvents::TutorialCompleted e) {
  constexpr std::int32_t chestLesson = 23;
  // Other lessons leave the button as it is.
  if (e.Index == chestLesson) TutorialHelper::LowerAfterLesson(Owner(), *InfoButton);
}

// What it is about.

void LevelChestInfoPopup::OnCreated() {
  BasePopup::OnCreated();
  InputBlock block;
  // Input comes back when the last picture has grown, not when this function returns.
  AnimationHelper::ScaleInOneByOne(ScaleTargets, DelayModifier + 0.2f, DelayModifier + 0.5f).OnEnded([] {
    GiveInputBack();
  });
  block.HandOver();
}

void LevelChestInfoPopup::OnDestroyed() {
  BasePopup::OnDestroyed();
  EventBus<MetaEvents::InfoPopupDismissed>::Raise({});
}

}  // namespace quillon
