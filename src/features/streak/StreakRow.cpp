/*
 * Fills a row of the streak's tower and takes its chest from a closed picture to the popup that
 * opens it. A row given a reward keeps it, shows the closed chest and counts as a checkpoint. Taps
 * and claims do nothing until the row is also made claimable, and claiming ends that state again.
 */
#include "features/streak/StreakRow.h"

#include "data/Game.h"
#include "framework/core/InputBlock.h"
#include "popups/CombinedPopupManager.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/chests/ChestAnimPopup.h"
#include "rewards/flights/ChestBurst.h"

namespace quillon {

// Switches the chest's parent off, so a row that pays needs InitializeWithReward after this call.
// ShowChest reads last_ then.
void StreakRow::Initialize(std::int32_t step, Last last, SpriteRef rowSprite, Ref<Object> viewport) {
  last_ = last;
  viewport_ = viewport;
  RewardParent->SetActive(false);
  StepCountText->SetContent(std::to_string(step));
  StepBackgroundImage->Sprite = rowSprite;
}

void StreakRow::InitializeWithReward(const FeatureRewardModel& checkpointData) {
  checkpointData_ = checkpointData;
  isCheckpoint_ = true;
  ShowChest(ChestClosedSprites);
  ChestRewardPopup->InitializeByInstantiating(checkpointData, StreakChestDisplay::TopRow(isTopRow_));
  RewardParent->SetActive(true);
}

void StreakRow::InitializeTopRow(const FeatureRewardModel& checkpointData, Ref<Object> viewport) {
  // Set before InitializeWithReward, which hands it to the chest's bubble. Last_ keeps its default
  // here, so the roof's chest picture stays visible.
  isTopRow_ = true;
  viewport_ = viewport;
  InitializeWithReward(checkpointData);
}

void StreakRow::ShowChest(const std::vector<SpriteRef>& pictures) {
  // A negative index turns into a huge one, fails the range check and hides the picture like any
  // index without a sprite.
  const auto index = std::size_t(checkpointData_.ChestIndex);
  if (index < pictures.size()) RewardImage->Sprite = pictures[index];
  if (index >= pictures.size() || last_ == Last::Yes) RewardImage->Owner().SetActive(false);
}

void StreakRow::SetClaimed() {
  if (!isCheckpoint_) return;
  isClaimable_ = false;
  ShowChest(ChestOpenSprites);
}

// A look inside.

void StreakRow::RewardClickAction() {
  if (!isClaimable_) return;
  const float roomAbove = viewport_->Place().WorldCorners()[1].y - Place().WorldCenter().y;
  // With 2.8 left above, an ordinary row opens below (2.8 < 3), but the top row still opens above.
  const bool isTight = roomAbove < (isTopRow_ ? 2.6f : 3.f);
  ShowContents(isTight ? StreakChestDisplay::Opens::Below : StreakChestDisplay::Opens::Above);
}

Task<> StreakRow::ShowContents(StreakChestDisplay::Opens side) {
  co_await ChestRewardPopup->Rotate(side);
  // The row may be destroyed during the turn.
  if (!IsObjectDestroyed()) ChestRewardPopup->Owner().SetActive(true);
}

// The opening.

bool StreakRow::ClaimReward() {
  if (!isClaimable_) return false;
  InputBlock block;
  GiveReward([] {
    EventBus<MetaEvents::DismissLadderOfFamePopup>::Raise({});
    SendChestRewardsHome();
  });
  SetClaimed();
  block.HandOver();
  return true;
}

void StreakRow::GiveReward(std::function<void()> callback) {
  const auto index = std::size_t(checkpointData_.ChestIndex);
  if (index < ChestSkins.size()) ChestSkeleton->SetSkin(ChestSkins[index]);
  ChestSkeleton->ResetSlots();
  if (last_ == Last::Yes) ChestSkeleton->Place().SetPosition(StepBackgroundImage->Place().Position());

  InputBlock block(InputBlock::Prioritized);
  RewardImage->Owner().SetActive(false);
  // Holds a copy of the reward, so it doesn't depend on the row.
  auto spill = [reward = checkpointData_] {
    PlayedGame().RewardAnimationController->SetChestRewards(reward, {.Origin = {0, -400}});
  };
  CombinedPopupManager::GetInstance()->OpenChestAnimPopup(
      {.FinishAction = std::move(callback),
       .EntityAction = spill,
       .Jump = {last_ == Last::Yes ? TopRowAnimationCurve : AnimationCurve},
       .Chest = ChestSkeleton},
      FeatureID::None);
  block.HandOver();
}

}  // namespace quillon
