#include "features/streak/StreakChestPopup.h"

#include "app/Localizer.h"
#include "data/assets/AnimationData.h"
#include "engine/tween/Tweens.h"
#include "events/SoundEvents.h"
#include "features/streak/StreakPopup.h"
#include "framework/core/InputBlock.h"
#include "framework/tweens/AnimationItems.h"
#include "rewards/flights/Landing.h"
#include "rewards/flights/RewardStage.h"

namespace quillon {

Task<> StreakChestPopup::ShowReward(std::string skin) {
  InputBlock block;
  Owner().SetActive(true);
  EventBus<SoundEvents::Stop>::Raise({.StopSecondaryMusic = true});
  EventBus<SoundEvents::Play>::Raise({.Sound = Sounds::ChestAmb});
  TitleText->SetContent(Localizer::GetLocalizedString("key_reward_exclaim"));
  ChestSkeleton->SetSkin(skin);
  ChestSkeleton->ResetSlots();
  IdleJump();
  const auto& motions = Animations().AnimationItems;
  dynamic_cast<DoFade&>(*motions.At(AnimationItemLabel::CalendarRewardBackgroundFadeIn)).StartSingle(Background);
  co_await motions.At(AnimationItemLabel::CalendarChestDisplayScaleUp)->StartSingle(ChestSkeleton->Owner());
  if (IsObjectDestroyed()) co_return;
  Frame->SetActive(false);
  block.Release();
}

void StreakChestPopup::OnStep() {
  if (!isOpen_ && idle_.IsComplete()) IdleJump();
}

Task<> StreakChestPopup::IdleJump() {
  idle_ = ChestSkeleton->Play("IDLE");
  co_await Seconds(idle_.AnimationEnd() - 0.2).Under(LifeToken());
  if (isOpen_) co_return;
  PlaySound(Sounds::ChestIdleJump);
  PlayHaptic(Haptic::ChestJump);
}

void StreakChestPopup::ClickActionChest() {
  if (!std::exchange(isOpen_, true)) {
    Open();
    return;
  }
  Owner().SetActive(false);
  Owner().GetInParents<StreakPopup>()->ClosePopupAfterReward();
}

Task<> StreakChestPopup::Open() {
  InputBlock block;
  ChestSkeleton->Play("OPEN");
  PlaySound(Sounds::ChestOpen);
  PlayHaptic(Haptic::ChestOpen);
  co_await Tweens::Scale(ContinueText->Owner(), 1, 0.5f);
  block.Release();
}

/// Only a screen that was shown was ever created.
void StreakChestPopup::OnDestroyed() {
  EventBus<SoundEvents::Stop>::Raise({.StopSecondaryMusic = true});
  EventBus<SoundEvents::Play>::Raise({.Sound = Sounds::Meta});
  EventBus<MetaEvents::LadderOfFameChestScreenDismissed>::Raise({});
}

}  // namespace quillon
