/*
 * Shows the way to the next level chest and plays what a win has changed. The outer part decides
 * by configuration and level whether the icon is there, and the inner part keeps the numbers. The
 * work is split in two: when the main page is enabled, the inner part compares the numbers from
 * before and after the win, keeps the difference in win_ and queues the chest's popup. The
 * animation waits for the icon's turn, which takes win_ and then asks for the next popup.
 */
#include "home/icons/LevelChestIcon.h"

#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "engine/tween/Tweens.h"
#include "events/kinds/FeatureID.h"
#include "framework/core/InputBlock.h"
#include "popups/AutoPopupManager.h"
#include "popups/CombinedPopupManager.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/RewardMechanicController.h"
#include "rewards/chests/ChestAnimPopup.h"

namespace quillon {

// The outer part.

bool LevelChestIconOuter::IsUnlocked() const {
  return config_ && !config_->LevelChestList.empty() && PlayedGame().UserEntity->Level >= config_->ShowLevel;
}

void LevelChestIconOuter::OnEvent(MetaEvents::MetaDataInitialized) {
  const auto balance = VeskBalanceConfig::GetBalanceConfig();
  config_ = balance ? balance->LevelChestConfig : nullptr;
  IsUnlocked() ? Inner().Initialize(config_) : Disable();
}

// An icon that was hidden and has been unlocked since gets its numbers and then appears, without a
// win animation in that turn.
Task<IconInitResponse> LevelChestIconOuter::InitAction(IconTurn) {
  InitActionInvoked = true;
  if (!IsDisabled()) co_return co_await Inner().InitAction();
  if (IsUnlocked()) {
    Inner().Initialize(config_);
    Enable();
  }
  co_return IconInitResponse::Continue;
}

// The inner part.

void LevelChestIconInner::Initialize(std::shared_ptr<const VeskLevelChestConfig> config) {
  // Read before the next line moves the configuration away.
  const bool isEarly = PlayedGame().UserEntity->Level < config->ShowLevel;
  data_.emplace(std::move(config));
  isEarly ? DisableIcon() : ShowStretch();
}

void LevelChestIconInner::OnEnabled() {
  BaseHomeIconInner::OnEnabled();
  AnimateProgressBar(/*hide=*/false);
  if (OuterParent && OuterParent->IsDisabled()) Owner().SetActive(false);
}

void LevelChestIconInner::AddOnEnableEvent(std::function<void(TutorialTriggerAction)> action, std::function<bool()>) {
  tutorial_.AddListener(std::move(action));
}

void LevelChestIconInner::AnimateProgressBar(bool hide) {
  for (Object* part : {&ProgressBar->Owner(), &ProgressText->Owner()}) Tweens::Scale(part, hide ? 0.f : 1.f, 0.15f);
}

// Draws whatever data_ holds at the moment, so the numbers must be brought up to date first.
void LevelChestIconInner::ShowStretch() {
  ProgressBar->Initialize(data_->CurrentIntervalGoal, data_->CurrentIntervalProgress);
  ProgressText->SetContent(JoinText(data_->CurrentIntervalProgress, "/", data_->CurrentIntervalGoal));
}

void LevelChestIconInner::OnEvent(MetaEvents::MetaPageEnabled) {
  if (data_ && !OuterParent->IsDisabled()) CheckForInputBlock();
}

// The stretch from before the win is copied because SetGoalAndProgress overwrites data_. With
// chests at 10 and 20, a win that leads from 19 to 20 finds 9 of 10 in the copy and leaves 0 in
// data_, so win_ becomes 9, 10 and true.
void LevelChestIconInner::CheckForInputBlock() {
  const Game& game = PlayedGame();
  win_.reset();
  if (!game.RewardMechanicController->LevelWon()) return GiveInputBack();

  const LevelChestDataContainer before = *data_;
  const std::int32_t level = game.UserEntity->Level;
  data_->SetGoalAndProgress(level);
  // A bar that was full already is that of the last chest, which doesn't repeat.
  const bool wasFull = before.CurrentIntervalProgress == before.CurrentIntervalGoal;
  // Measured against the old goal, since data_ already names the next chest.
  const bool hasReachedChest = !wasFull && level >= before.GoalLevel;
  if (wasFull || (!hasReachedChest && data_->CurrentIntervalProgress == before.CurrentIntervalProgress))
    return ShowStretch();
  win_ = {before.CurrentIntervalProgress, before.CurrentIntervalGoal, hasReachedChest};
  // The chest that was reached is in the copy; data_ has moved on to its successor.
  if (hasReachedChest) QueueChest(before.CurrentChestGoal);
}

void LevelChestIconInner::QueueChest(const LevelChestModel& chest) {
  CombinedPopupManager* popups = CombinedPopupManager::GetInstance();
  if (!popups) return;
  const Ref self(this);
  auto hideBar = [self] {
    if (self) self->AnimateProgressBar(/*hide=*/true);
  };
  // The new stretch is drawn before the bar grows back, so a full bar isn't seen to drop.
  auto showBar = [self] {
    if (!self) return;
    self->ShowStretch();
    self->AnimateProgressBar(/*hide=*/false);
  };
  // Holds a copy of the chest, as the caller's record is a local that is gone when the popup
  // opens.
  auto spread = [self, chest] {
    if (self) self->ChestEntityAction(chest);
  };
  constexpr std::int32_t priority = 999;
  BlockInput(InputBlock::Prioritized);
  popups->AddChestAnimPopup(priority, hideBar,
                            {.FinishAction = showBar,
                             .EntityAction = spread,
                             .Jump = {AnimationCurve},
                             .Chest = ChestObject,
                             .ButtonKey = "key_next_chapter",
                             .MoveRewardsAtChestOpen = true},
                            FeatureID::Reward);
}

Task<IconInitResponse> LevelChestIconInner::InitAction() {
  // Emptied as it is taken, so a second turn doesn't play the same win again.
  if (const std::optional<Win> win = std::exchange(win_, std::nullopt)) co_await AnimateLevelWin(*win);
  co_return IconInitResponse::Continue;
}

// Counts one level up within the old stretch: from 9 of 10 the bar fills to 10 of 10, though data_
// may already describe the next one.
Task<> LevelChestIconInner::AnimateLevelWin(Win win) {
  ProgressText->SetContent(JoinText(win.OldProgress + 1, "/", win.OldGoal));
  co_await ProgressBar->SetFillAmountAsync(win.OldProgress + 1);
  // The icon can be destroyed while the bar fills, and its members must not be touched after that.
  if (IsObjectDestroyed()) co_return;

  const auto queue = PlayedGame().AutoPopupManager;
  const bool chestOpens = win.HasReachedChest && queue->IsRewardPopupWaiting();
  if (win.HasReachedChest) {
    BlockInput(InputBlock::Prioritized);
    EventBus<MetaEvents::MetaTaskPopupDestroyed>::Raise({});
  }
  if (!chestOpens) ShowStretch();  // else the bar stays full until the chest has been opened
  // The chest's popup ends the block that was taken for it. Without one, nobody would.
  GiveInputBack(win.HasReachedChest && !chestOpens ? InputBlock::Prioritized : InputBlock::Plain);
  queue->IsNextRewardPopupOpened(/*delayed=*/false, /*rewardCallback=*/false);
}

void LevelChestIconInner::ChestEntityAction(const LevelChestModel& chest) {
  auto finish = [self = Ref(this)] {
    if (self) self->FinishAction();
  };
  PlayedGame().RewardAnimationController->SetChestRewards(
      chest.Reward, {.Origin = {0, -247}, .Callback = finish, .IsLevelChest = true});
}

}  // namespace quillon
