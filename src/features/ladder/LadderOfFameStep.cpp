/*
 * Shows one rung of the ladder, plain or with a checkpoint's reward, and handles the tap on it.
 * The popup first calls one of the two Initialize methods, then SetGems for a step that was
 * reached, and SetClaimable or SetClaimed if it bears a reward. A tap on a claimable row pays
 * first and then hands the reward to the chest or reward screen; on any other checkpoint it shows
 * what is to be won.
 */
#include "features/ladder/LadderOfFameStep.h"

#include "data/assets/AnimationLabels.h"
#include "data/assets/Motions.h"
#include "engine/draw/animation/SkeletonTrack.h"
#include "engine/tween/Tweens.h"
#include "events/kinds/Sounds.h"
#include "features/checkpoints/Prize.h"
#include "features/chests/DisplayReward.h"
#include "framework/core/InputBlock.h"
#include "rewards/flights/Landing.h"

namespace quillon {

void LadderOfFameChestDisplay::Initialize(const LadderOfFameCheckpoint& rewardData) {
  Prizes placed;
  for (const Prize& prize : ContentsOf(rewardData)) {
    // The first timed prize without a booster sprite ends the list, so prizes after it are left
    // out as well.
    if (prize.IsTimed() && !BoosterSpriteOf(prize.Kind)) break;
    // Neighbours of the same sort share one picture: sorts A, A, B are shown as A, B, but A, B, A
    // keeps all three.
    if (placed.empty() || placed.back().Kind.index() != prize.Kind.index()) placed.push_back(prize);
  }
  Fill(placed);
}

// For a step without a reward. The checkpoint stays unset, so SetClaimed and taps have no effect
// on such a row.
void LadderOfFameStep::Initialize(std::int32_t step) {
  StepCountText->SetContent(std::to_string(step));
  RewardParent->SetActive(false);
  Place().SetSizeDelta({1125, 220});
}

void LadderOfFameStep::Initialize(const LadderOfFameCheckpoint& checkpoint, Claiming claiming) {
  checkpoint_ = checkpoint;
  claiming_ = std::move(claiming);
  StepCountText->SetContent(std::to_string(checkpoint.Step));
  if (IsChest()) ChestRewardPopup->Initialize(checkpoint);

  // The last checkpoint in the list is the grand prize, whose row is 850 high instead of a plain
  // row's 220.
  if (checkpoint.Step == claiming_.Climb.Data->Checkpoints.back().Step) {
    RewardImage->Owner().Parent()->SetActive(false);
    GrandPrize->SetActive(true);
    Place().SetSizeDelta({1125, 850});
    Rails->Place().SetAnchors({0.5f, 0}, {0.5f, 0.4f});  // they end in the cloud
    RewardParent->Place().SetAnchoredPosition({0, 168});
  } else if (IsChest()) {
    RewardImage->ShowChest(ChestClosedSprites, checkpoint.ChestIndex);
  } else {
    RewardImage->ShowFirst(PrizesOf(checkpoint));
  }
}

Task<> LadderOfFameStep::SetGems(Lighting lighting) {
  DarkMask->SetActive(false);
  PlatformTick->SetActive(true);
  GemSkeleton->Frozen = false;
  const SkeletonTrack shine = GemSkeleton->Play("LIGHT");
  // A gem from an earlier visit jumps to the end of its shine, without sound or haptics.
  if (lighting == Lighting::AtOnce) co_return shine.SetTime(shine.AnimationEnd());

  PlatformTick->Place().SetLocalScale(0);
  co_await Seconds(1);
  // The popup can be closed during either wait, so the row is checked each time before it is
  // touched again.
  if (IsObjectDestroyed()) co_return;
  PlayHaptic(Haptic::LadderDiamond);
  PlaySound(Sounds::Collide);
  co_await Seconds(0.2);
  if (IsObjectDestroyed()) co_return;
  MotionOf(AnimationLoopLabel::LadderTickArrivalLoop).StartAnim(PlatformTick).OnCompleted([] {
    PlaySound(Sounds::MetaTaskTick);
  });
}

void LadderOfFameStep::SetClaimable() {
  isClaimable_ = true;
  DarkMask->SetActive(false);
  ClaimButton->Owner().SetActive(true);
}

void LadderOfFameStep::SetClaimed() {
  // Also guards the checkpoint that is read below for the chest's picture.
  if (!IsCheckpoint()) return;
  isClaimable_ = false;
  DisableButtons();
  DarkMask->SetActive(false);
  ClaimButton->Owner().SetActive(false);
  RewardTick->SetActive(true);
  if (IsChest()) RewardImage->ShowChest(ChestOpenSprites, checkpoint_->ChestIndex);
}

void LadderOfFameStep::DisableButtons() {
  ClaimButton->SetClickableStatus(false);
  StepButton->SetClickableStatus(false);
}

void LadderOfFameStep::RewardClickAction() {
  if (isClaimable_) {
    Claim().Under(LifeToken());
  } else if (IsCheckpoint()) {
    // A checkpoint that is out of reach or already taken opens its preview, and the argument tells
    // chests from single rewards.
    ChestRewardPopup->Warning(!IsChest());
    ChestRewardPopup->Owner().SetActive(true);
  }
}

Task<> LadderOfFameStep::Claim() {
  InputBlock block;
  // Switched off before the payment and the animation, so a second tap can't start another claim.
  DisableButtons();
  // Paid at the tap: whatever becomes of the screen, the reward is the player's, and only once.
  if (!claiming_.Climb.Claim(*checkpoint_)) co_return;
  // The button shrinks first, because SetClaimed hides it at once.
  co_await Tweens::Scale(ClaimButton->Owner(), 0, 0.2f).Ease(Ease::InCubic);
  SetClaimed();
  if (IsChest()) {
    const auto look = std::size_t(checkpoint_->ChestIndex);
    // An index outside the skins falls back to the first one. A negative index becomes a huge
    // unsigned number and ends up there too.
    claiming_.ChestController->DisplayReward(ChestSkins.at(look < ChestSkins.size() ? look : 0), *checkpoint_);
  } else {
    claiming_.RewardController->DisplayReward(*checkpoint_, claiming_.UnclaimedRewards);
  }
  // Passed on rather than released, so that input isn't freed between this row and the reward
  // screen.
  block.HandOver();
}

}  // namespace quillon
