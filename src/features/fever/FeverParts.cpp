/*
 * Small views that the fever's bar, rows and reward screens are built from: the flying points, the
 * bubble over a chest and the reward at the end of the bar. That reward moves between resting on
 * the bar, being exchanged and jumping into a screen. A change counter lets a newer change or a
 * jump overrule an exchange that is still waiting for its animation.
 */
#include "features/fever/FeverParts.h"

#include <algorithm>

#include "data/assets/AnimationLabels.h"
#include "data/assets/Motions.h"
#include "data/records/CheckpointEntity.h"
#include "engine/scene/Instantiate.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/Canvas.h"
#include "features/checkpoints/Prize.h"
#include "popups/WarningText.h"
#include "rewards/flights/Landing.h"

namespace quillon {

void FeverToken::Initialize(FeverType type, std::int32_t count) {
  if (type == FeverType::Balloon) {
    // Made transparent rather than inactive, so the object of the bubble goes on living beneath
    // the balloon.
    BubbleImage->Tint.a = 0;
    BalloonImage->Owner().SetActive(true);
  }
  SetCount(count);
}

// The bubble.

void FeverChestDisplay::Initialize(const FeverCheckpoint& rewardData) {
  Prizes placed;
  for (const Prize& prize : ContentsOf(rewardData)) {
    if (prize.IsTimed() && !BoosterSpriteOf(prize.Kind)) break;
    // The first prize of a kind wins: kinds A, B, A leave two entries, with the first A.
    if (!std::ranges::count(placed, prize.Kind, &Prize::Kind)) placed.push_back(prize);
  }
  Fill(placed);
}

void FeverChestDisplay::Warning(FeverType type) {
  ShowWords(true);
  WarningText->SetKey(type == FeverType::Bubble ? "key_fever_step_locked" : "key_balloon_step_locked");
}

// The reward on the bar.

void FeverBarReward::OnCreated() {
  defaultPosition_ = Place().AnchoredPosition();
  defaultScale_ = Place().LocalScale();
}

Task<> FeverBarReward::SetRewardImage(FeverCheckpoint checkpoint, Change change, Last last) {
  // Each call takes a new number, also one that changes at once. If call 2 arrives while call 1 is
  // still shrinking, call 1 wakes up, finds 2 instead of its own 1 and leaves the picture alone.
  const std::uint32_t mine = ++latestChange_;
  if (change == Change::AtOnce) co_return SetRewardImageMain(checkpoint, last);

  co_await MotionOf(AnimationItemLabel::BubbleFeverBarRewardScaleDown).StartSingle(Owner());
  if (IsObjectDestroyed() || mine != latestChange_) co_return;
  SetRewardImageMain(checkpoint, last);
  // The new reward has to start from scale zero, since the animation below makes it grow.
  ResetReward(Size::Zero);
  Instantiate(*RewardParticle, &Owner());
  MotionOf(AnimationItemLabel::BubbleFeverBarRewardScaleUp).StartSingle(Owner());
}

void FeverBarReward::SetRewardImageMain(const FeverCheckpoint& checkpoint, Last last) {
  // For the last checkpoint the grand prize covers up a chest. JumpToTarget passes Last::No and
  // thereby uncovers it.
  const bool isChest = last == Last::No && checkpoint.RewardType == RewardType::CHEST;
  GrandPrize->SetActive(last == Last::Yes);
  ChestSkeleton->Owner().Parent()->SetActive(isChest);
  RewardImage->ShowFirst(isChest || last == Last::Yes ? Prizes() : PrizesOf(checkpoint));
  if (!isChest) return;
  const std::int32_t look = checkpoint.ChestIndex;
  ChestSkeleton->SetSkin(look == 2 ? "_CHESTS/_GOLD" : look == 1 ? "_CHESTS/_SILVER" : "_CHESTS/_BRONZ");
  SetChestPose();
}

// Thaws the skeleton just long enough to apply the start of IDLE, then freezes it again, so the
// chest stands still on the bar.
void FeverBarReward::SetChestPose() {
  ChestSkeleton->Frozen = false;
  ChestSkeleton->ResetSlots();
  ChestSkeleton->Play("IDLE");
  ChestSkeleton->ApplyAnimation();
  ChestSkeleton->Frozen = true;
}

void FeverBarReward::ResetReward(Size size) {
  SetChestPose();
  Place().SetAnchoredPosition(defaultPosition_);
  Place().SetLocalScale(size == Size::Zero ? Vec3() : defaultScale_);
  Owner().Get<Canvas>()->OverridesSorting = false;
}

Tween FeverBarReward::JumpToTarget(const FeverCheckpoint& checkpoint, Vec3 target) {
  // Together with killing the tweens this stops a running exchange, which would otherwise replace
  // the picture in the middle of the jump.
  ++latestChange_;
  Tweens::Kill(Owner());
  SetRewardImageMain(checkpoint, Last::No);
  // Placed under the parent and before the jump starts, so the particles stay at the bar while the
  // reward leaves. ResetReward later undoes the sorting set below.
  Instantiate(*RewardParticle, Owner().Parent(), Place().Position());
  Owner().Get<Canvas>()->OverridesSorting = true;
  return MotionOf(AnimationLoopLabel::BubbleFeverBarRewardJump).StartAnim(Owner(), {}, {}, target);
}

}  // namespace quillon
