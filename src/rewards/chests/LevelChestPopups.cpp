#include "rewards/chests/LevelChestPopups.h"

#include "app/GameController.h"
#include "data/assets/AnimationData.h"
#include "engine/scene/Object.h"
#include "framework/core/InputBlock.h"
#include "framework/popups/PopupManager.h"
#include "popups/tutorial/TutorialHelper.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/chests/AutoOpeningChest.h"
#include "rewards/flights/Landing.h"
#include "rewards/flights/RewardStage.h"

namespace quillon {

// The chest.

void LevelChestRewardPopup::Initialize(const LevelChestModel& rewardData) {
  rewardData_ = rewardData;
  AutoOpeningChest->SetupAndDisable();
  InputBlock block(InputBlock::Prioritized);
  const float appearing =
      AutoOpeningChest->Initialize([popup = Ref(*this)] { popup->ClosePopupClickNoTutorial(/*checkMute=*/true); },
                                   [popup = Ref(*this)] { popup->ChestEntityAction(); });
  EventBus<MetaEvents::MetaTaskPopupDestroyed>::Raise({});
  Tweens::Scale(InnerPopupParent, 0, appearing / 4);
  block.HandOver();  // until the chest asks for a tap
}

void LevelChestRewardPopup::SetUpSample() { AutoOpeningChest->SetupAndDisable(); }

void LevelChestRewardPopup::ChestEntityAction() const {
  if (const GameController* game = GameController::Instance()) {
    game->RewardAnimationController->SetChestRewards(rewardData_.Reward, {.Origin = {0, -245}, .IsLevelChest = true});
  }
}

void LevelChestRewardPopup::ClickActionInfo() { PopupManager::Instance()->Show<LevelChestInfoPopup>({}, GetName()); }

void LevelChestRewardPopup::ClickActionPlay() {
  ClosePopupClick(/*checkMute=*/true);
  EventBus<MetaEvents::OpenLevelStartPopup>::Raise({});
}

void LevelChestRewardPopup::OnEvent(CommonEvents::TutorialCompleted e) {
  constexpr std::int32_t chestLesson = 23;
  if (e.Index == chestLesson) TutorialHelper::LowerAfterLesson(Owner(), *InfoButton);
}

// What it is about.

void LevelChestInfoPopup::OnCreated() {
  BasePopup::OnCreated();
  for (const Ref<Object>& target : ScaleTargets) target->Place().SetLocalScale(0);
  if (!GameController::Instance() || ScaleTargets.empty()) return;
  const auto scaleUp = Animations().GetAnimationItemByLabel(AnimationItemLabel::DiscoveryInfoScaleUp);
  if (!scaleUp) return;

  InputBlock block;
  float delay = 0.2f;
  for (const Ref<Object>& target : ScaleTargets) {
    const bool isLast = &target == &ScaleTargets.back();
    if (isLast) delay += DelayModifier + 0.5f;
    const Tween tween = scaleUp->StartSingle(target).Delay(delay);
    if (isLast) tween.OnEnded([] { GiveInputBack(); });
    delay += DelayModifier + 0.2f;
  }
  block.HandOver();
}

void LevelChestInfoPopup::OnDestroyed() {
  BasePopup::OnDestroyed();
  EventBus<MetaEvents::InfoPopupDismissed>::Raise({});
}

}  // namespace quillon
