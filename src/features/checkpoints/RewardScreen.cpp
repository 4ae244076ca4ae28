/*
 * Runs the screens that present a reward, from the darkening to the return of the home music. Open
 * notes the screen in `latest_`, where InFront finds it. On a ChestScreen, GrowChest sets
 * `waiting_`, OnStep repeats the hop for as long as it is set, and OpenChest clears it. OpenChest
 * uses `waiting_` unchecked, so a chest must be waiting when it is called.
 */
#include "features/checkpoints/RewardScreen.h"

#include "app/Localizer.h"
#include "data/assets/AnimationLabels.h"
#include "data/assets/Motions.h"
#include "events/SoundEvents.h"
#include "events/kinds/Sounds.h"
#include "framework/core/EventBus.h"
#include "framework/tweens/AnimationItems.h"
#include "rewards/chests/ChestFeedback.h"

namespace quillon {

RewardScreen* RewardScreen::InFront() {
  RewardScreen* latest = latest_->Get();
  // Close leaves `latest_` as it is, so it is this test that rules out a closed screen.
  return latest && latest->Owner().IsActive() ? latest : nullptr;
}

Tween RewardScreen::Open(std::string_view titleKey) {
  *latest_ = this;
  Owner().SetActive(true);
  EventBus<SoundEvents::Stop>::Raise({.StopSecondaryMusic = false});
  StartChestMusic();
  TitleText->SetContent(Localizer::GetLocalizedString(titleKey));
  // A tween still running from an earlier opening would scale the hint up again after it is set to
  // 0.
  Tweens::Kill(ContinueText);
  ContinueText->Place().SetLocalScale(0);
  Background->Tint.a = 0;
  return MotionOf<DoFade>(AnimationItemLabel::CalendarRewardBackgroundFadeIn).StartSingle(Background);
}

void RewardScreen::Close() {
  Owner().SetActive(false);
  PlayHomeMusic();
}

void RewardScreen::PlayHomeMusic() {
  StopChestMusic();
  EventBus<SoundEvents::Play>::Raise({.Sound = Sounds::Meta});
}

void ChestScreen::WaitForTap(Ref<SkeletonView> chest) {
  waiting_ = chest;
  // With no track, OnStep starts a hop for the new chest without waiting for an old one to end.
  currentTrack_ = {};
  TapText->SetActive(bool(chest));
}

Tween ChestScreen::GrowChest(SkeletonView& chest, std::string_view skin) {
  chest.Owner().SetActive(true);
  chest.SetSkin(skin);
  chest.ResetSlots();
  chest.Place().SetLocalScale(0);
  WaitForTap(chest);
  return MotionOf(AnimationItemLabel::CalendarChestDisplayScaleUp).StartSingle(chest.Owner());
}

void ChestScreen::OnStep() {
  if (waiting_ && (!currentTrack_ || currentTrack_.IsComplete())) ChestIdleJump();
}

void ChestScreen::ChestIdleJump() {
  waiting_->Frozen = false;
  currentTrack_ = waiting_->Play("IDLE");
  PlayChestHop(currentTrack_, [this] { return IsChestActive(); }).Under(LifeToken());
}

Tween ChestScreen::OpenChest() {
  waiting_->Frozen = false;
  waiting_->Play("OPEN");
  // Comes after Play, which still needs the chest; from here on OnStep starts no more hops.
  WaitForTap({});
  PlayChestOpening();
  return OfferToGoOn();
}

}  // namespace quillon
