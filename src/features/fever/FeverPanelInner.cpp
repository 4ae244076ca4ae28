/*
 * Plays back at home what a won level brought to the fever. The record is ahead of the display,
 * since Collect has already stored the points and paid. Initialize therefore winds the bar back by
 * SavedGameplayScore, AnimateToken flies the points in, and the bar then either fills or runs
 * through the reached checkpoints and opens their screen. goal_ is the checkpoint on display, and
 * earnedCheckpointList_ holds what was taken out of the record and is still to be presented.
 */
#include "features/fever/FeverPanelInner.h"

#include <algorithm>
#include <utility>

#include "data/Game.h"
#include "data/assets/AnimationLabels.h"
#include "data/assets/Motions.h"
#include "data/persistence/SaveManager.h"
#include "data/records/CheckpointEntity.h"
#include "data/records/TimedBoosterEntity.h"
#include "data/records/UserEntity.h"
#include "engine/core/Text.h"
#include "engine/scene/Instantiate.h"
#include "engine/tween/Sequence.h"
#include "engine/tween/Tween.h"
#include "engine/tween/Tweens.h"
#include "events/kinds/BoosterTypes.h"
#include "events/kinds/Sounds.h"
#include "features/checkpoints/PrizeView.h"
#include "framework/core/InputBlock.h"
#include "framework/tweens/AnimationItems.h"
#include "framework/tweens/AnimationLoop.h"
#include "framework/widgets/MorvelButton.h"
#include "popups/CombinedPopupManager.h"
#include "rewards/Countdown.h"
#include "rewards/RewardMechanicController.h"
#include "rewards/flights/Landing.h"

namespace quillon {

static const RewardMechanicController& LastLevel() { return *PlayedGame().RewardMechanicController; }

bool FeverPanelInner::GetGoalAndProgress() {
  std::vector<std::int32_t>& saved = climb_.Entity->SavedFeverCheckPoints;
  for (const FeverCheckpoint& checkpoint : climb_.Config->Checkpoints) {
    if (checkpoint.Step > climb_.Entity->CurrentFeverStep) break;
    if (std::ranges::count(saved, checkpoint.Step)) earnedCheckpointList_.push_back(checkpoint);
  }
  // Everything saved is cleared, even steps that the table no longer has, so a second call adds no
  // duplicates to the list.
  if (!std::exchange(saved, {}).empty()) SaveManager::SaveRewardMechanicEntity();
  goal_ = climb_.CurrentGoal();
  return goal_.has_value();
}

void FeverPanelInner::Initialize(const FeverClimb& climb) {
  climb_ = climb;
  ending_ = {};
  if (!GetGoalAndProgress()) return;

  if (LastLevel().SavedGameplayScore > 0) {
    // If 20 of 35 points are new and the checkpoints ask for 10, 20 and 30, this is the goal at 15
    // points: 5 of 20 on step 2, though the record is on step 3. The goal found above proves that
    // there are checkpoints, which GoalAt needs.
    goal_ = climb_.GoalAt(std::int64_t(climb_.Entity->CollectedPoints) - LastLevel().SavedGameplayScore);
  } else {
    earnedCheckpointList_.clear();  // only the win that reached them presents them; they are paid all the same
  }
  goal_->Progress = std::min(goal_->Progress, goal_->Points());

  ProgressBar->Initialize(100, goal_->Percent());
  ProgressText->SetContent(JoinText(goal_->Progress, "/", goal_->Points()));
  ShowOnMarker(goal_->Checkpoint, FeverBarReward::Change::AtOnce);
}

void FeverPanelInner::ShowOnMarker(const FeverCheckpoint& checkpoint, quillon::FeverBarReward::Change change) {
  FeverBarReward->SetRewardImage(checkpoint, change, quillon::FeverBarReward::Last(climb_.IsLast(checkpoint)));
}

void FeverPanelInner::SetCountdown(std::int64_t seconds, ClimbEnding ending) {
  // Only Initialize lifts this, so later ticks can't overwrite the words of the end.
  if (ending_) return;
  ending_ = ending;
  Owner().Get<MorvelButton>()->SetClickableStatus(!ending);
  if (ending) {
    CountdownText->SetKey(ending.TextKey());
  } else {
    ShowWideCountdown(*CountdownText, seconds);
  }
}

// The token.

Task<> FeverPanelInner::AnimateToken(std::function<void()> startCallback) {
  const Game& game = PlayedGame();
  const UserEntity& user = *game.UserEntity;
  if (climb_.Config->UnlockLevel == user.Level || LastLevel().SavedGameplayScore == 0) co_return;
  const auto* doubler = game.TimedBoosterEntity->GetTimedBoosterEntity(TimedBoosterType::FeverX2);
  // The doubler must have run when the points were collected and still run now; otherwise the
  // token shows the full score from the start.
  const bool isDoubled = !LastLevel().FeverX2NotActive && doubler && doubler->Active;

  // IsPresenting goes by this object, which stays active until TokenMove has landed the token.
  TokenBackground->Owner().SetActive(true);
  TokenBackground->Tint.a = 0.8f;
  const Ref<FeverToken> token = Instantiate(*Token, &TokenBackground->Owner());
  // The score is already doubled, so 40 starts as 20 and DoubleToken does the rest.
  token->Initialize(climb_.Type, LastLevel().SavedGameplayScore / (isDoubled ? 2 : 1));
  token->Place().SetLocalScale(0.1f);

  const AnimationLoop& appear = MotionOf(AnimationLoopLabel::BubbleFeverTokenAppearLoop);
  const Sequence appearing = appear.StartAnim(token->Owner());
  // Times the particle and the haptic by the first growing and shrinking; the appearance as a
  // whole is awaited after them.
  co_await Seconds(appear.AnimationItems.At("scaleup1")->Duration + appear.AnimationItems.At("scaledown1")->Duration);
  Instantiate(*TokenAppearParticle, &TokenBackground->Owner());
  PlayHaptic(Haptic::BubbleTokenAppear);
  co_await appearing;

  if (isDoubled) co_await DoubleToken(token);
  // Isn't awaited, so the fade overlaps with the token's move.
  MotionOf<DoFade>(AnimationItemLabel::BubbleFeverTokenBackgroundFadeOut).StartSingle(TokenBackground).Delay(0.5f);
  co_await TokenMove(token, std::move(startCallback));
}

Task<> FeverPanelInner::DoubleToken(Ref<FeverToken> token) {
  // X2Token is reused, unlike the token, so its place is noted here and restored at the end for
  // the next win.
  const Vec2 home = X2Token->Place().AnchoredPosition();
  X2Token->Owner().SetActive(true);
  X2Token->Owner().SetAsLastSibling();
  co_await MotionOf(AnimationLoopLabel::TokenLoop).StartAnim(X2Token->Owner(), {}, X2Token, token->X2TokenTarget());
  Sequence::Make()
      .Append(Tweens::Scale(token->Owner(), 1.35f, 0.05f).Ease(Ease::OutQuad))
      .Append(Tweens::Scale(token->Owner(), 1.5f, 0.05f).Ease(Ease::OutQuad));
  Instantiate(*X2Particle, &TokenBackground->Owner(), token->X2TokenTarget());
  token->DoubleCount();
  X2Token->Owner().SetActive(false);
  X2Token->Place().SetAnchoredPosition(home);
}

Task<> FeverPanelInner::TokenMove(Ref<FeverToken> token, std::function<void()> startCallback) {
  const Tween flight = MotionOf(AnimationLoopLabel::BubbleFeverTokenLoop)
                           .StartAnim(token->Owner(), {}, token->BubbleImage, TokenTarget->Place().Position())
                           .Delay(1);
  // The flight has a delay of 1 second, so the callback runs about a tenth of a second after it
  // sets off.
  co_await Seconds(1.1);
  if (startCallback) startCallback();
  co_await flight;
  LandToken(*TokenTarget);
  Instantiate(*TokenParticle, TokenTarget.Get());
  token->Owner().Destroy();
  TokenBackground->Owner().SetActive(false);
}

// The bar.

void FeverPanelInner::FillProgressBar(From from) {
  if (!GetGoalAndProgress()) return;
  const std::int32_t progress = std::min(goal_->Progress, goal_->Points());
  // With 25 points now and 10 of them new, the text counts from 15 to 25; a win greater than the
  // progress starts at 0.
  const std::int32_t first = from == From::Zero ? 0 : std::max(0, progress - LastLevel().SavedGameplayScore);
  if (from == From::Zero) {
    ProgressText->SetContent(JoinText("0/", goal_->Points()));
    ProgressBar->Initialize(100, 0);
  }
  ProgressBar->SetFillAmountWithProgressText(ProgressText, goal_->Percent(), first, progress, goal_->Points());
  ShowOnMarker(goal_->Checkpoint, quillon::FeverBarReward::Change(from == From::Zero));
  // DisplayReward switches these taps off while a reward is presented.
  ChestButtonImage->TakesTaps = true;
}

bool FeverPanelInner::IsFeverRewardPopupShown(bool initialLoad) {
  if (earnedCheckpointList_.empty()) return false;
  ShowRewardsOnProgressBar(initialLoad).Under(LifeToken());
  return true;
}

Task<> FeverPanelInner::ShowRewardsOnProgressBar(bool initialLoad) {
  InputBlock block(InputBlock::Prioritized);
  // A copy, because the loop waits between its steps and the member may change meanwhile.
  const std::vector<FeverCheckpoint> earned = earnedCheckpointList_;
  for (std::size_t i = 0; i < earned.size(); i++) {
    const std::int32_t points = earned[i].RequiredPoints;
    // The first checkpoint is on the bar since Initialize, with the progress from before the win;
    // each later one starts from an empty bar.
    if (i > 0) {
      ShowOnMarker(earned[i], FeverBarReward::Change::WithParticle);
      ProgressBar->Initialize(100, 0);
      ProgressText->SetContent(JoinText(points, "/", points));
      co_await NextFrame();
    }
    ProgressBar->IncreaseToMaxWithProgressText(ProgressText, i == 0 ? goal_.value().Progress : 0, points);
    co_await Until([this] { return !Tweens::IsTweening(ProgressBar->slider); });
    PlaySound(Sounds::MetaTaskTick);
    PlayHaptic(Haptic::MetaProgressBarFilled);
  }

  // Replaces the goal from before the win by the current one. After a single reward the bar stays
  // full and goal_ as it was.
  if (earned.size() > 1 && GetGoalAndProgress()) {
    ProgressBar->Initialize(100, 0);
    ProgressText->SetContent(JoinText("0/", goal_->Points()));
  }
  DisplayReward(initialLoad);
  block.HandOver();
}

void FeverPanelInner::DisplayReward(bool initialLoad) {
  // Emptied before a screen opens, so HasRewardsToShow turns false and nothing is presented twice.
  const std::vector<FeverCheckpoint> earned = std::exchange(earnedCheckpointList_, {});
  ChestButtonImage->TakesTaps = false;
  // Several rewards go to the chest screen together, without the marker; a single one takes the
  // marker along, and its type decides the screen.
  if (earned.size() != 1) {
    ChestController->DisplayReward(earned, initialLoad);
  } else if (earned[0].RewardType == RewardType::CHEST) {
    ChestController->DisplayReward(earned[0], initialLoad, FeverBarReward);
  } else {
    RewardController->DisplayReward(earned[0], initialLoad, FeverBarReward);
  }
}

bool FeverPanelInner::IsPresenting() const {
  return TokenBackground->Owner().IsActive() || ChestController->Owner().IsActive() ||
         RewardController->Owner().IsActive();
}

// Taps.

void FeverPanelInner::ClickActionSteps() { CombinedPopupManager::ShowFeverPopup(climb_); }

void FeverPanelInner::ClickActionChest() {
  // There is no goal if the player's step has no checkpoint, and taps are ignored while the chest
  // screen is open.
  if (!goal_ || ChestController->Owner().IsActive()) return;
  ChestRewardPopup->Initialize(goal_->Checkpoint);
  ChestRewardPopup->Rotate(PrizeBubble::Side::Below);
  ChestRewardPopup->Owner().SetActive(true);
}

}  // namespace quillon
