/*
 * Opens the fever's popup and fills its list. Build creates one row per step from the highest
 * down, then shows the current goal and scrolls while the popup grows into view. From then on
 * OnStep renews the countdown and closes the popup when the climb is over. The order of the rows
 * matters, because FocusList works out a row's index from the player's step.
 */
#include "features/fever/FeverPopup.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "data/Game.h"
#include "data/assets/AnimationLabels.h"
#include "data/assets/Motions.h"
#include "data/persistence/SaveManager.h"
#include "data/records/CheckpointEntity.h"
#include "data/records/RewardMechanicEntity.h"
#include "engine/core/Text.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Instantiate.h"
#include "engine/tween/Sequence.h"
#include "engine/ui/arranging/LayoutPass.h"
#include "features/checkpoints/Prize.h"
#include "framework/core/InputBlock.h"
#include "framework/popups/PopupManager.h"
#include "framework/utils/UtilsScreen.h"
#include "framework/utils/UtilsScroll.h"
#include "popups/CombinedPopupManager.h"
#include "popups/tutorial/TutorialController.h"
#include "popups/tutorial/TutorialHelper.h"
#include "rewards/Countdown.h"

namespace quillon {

void CombinedPopupManager::ShowFeverPopup(const FeverClimb& climb) {
  constexpr std::int32_t bubbleLesson = 27, balloonLesson = 31;
  const quillon::TutorialController* tutorial = quillon::TutorialController::Instance();
  // Without a tutorial controller this is no lesson, and the list opens at the player's own step.
  const bool isLesson = tutorial && (tutorial->IsRunning(bubbleLesson) || tutorial->IsRunning(balloonLesson));
  if (isLesson) InputBlock(InputBlock::Tutorial).HandOver();
  PopupManager::Instance()->ShowLayout<FeverPopup>(
      climb.Type == FeverType::Balloon ? "FeverBalloonPopup" : "FeverPopup", {}, climb, FeverPopup::Focus(isLesson));
}

// A row.

void FeverStep::Initialize(const FeverCheckpoint& checkpoint, const FeverClimb& climb, Ref<Object> viewport) {
  viewport_ = viewport;
  StepCountText->SetContent(std::to_string(checkpoint.Step));
  // Step 1 is the lowest row, so there is nothing below it to connect to.
  BarDown->SetActive(checkpoint.Step != 1);
  // With CurrentFeverStep 3 and steps 1 and 2 claimed, rows 1 and 2 show as claimed, row 3 as
  // current and row 4 as locked. A claimed row returns early, so isChest_ and locked_ stay false
  // and a tap on it does nothing.
  if (climb.Entity->CurrentFeverStep < checkpoint.Step) {
    SetLocked();
  } else if (climb.IsClaimed(checkpoint.Step)) {
    return SetClaimed(checkpoint);
  } else {
    SetCurrent();
  }

  // Prepared for each unclaimed row, but RewardClickAction brings the bubble up only for a chest
  // or a locked step.
  ChestRewardPopup->Warning(climb.Type);
  if (climb.IsLast(checkpoint)) {
    GrandPrize->SetActive(true);
  } else if (checkpoint.RewardType == RewardType::CHEST) {
    isChest_ = true;
    RewardImage->ShowChest(ChestClosedSprites, checkpoint.ChestIndex);
    ChestRewardPopup->Initialize(checkpoint);
  } else {
    RewardImage->ShowFirst(PrizesOf(checkpoint));
  }
}

void FeverStep::SetClaimed(const FeverCheckpoint& checkpoint) {
  StepCounterImage->Sprite = ClaimedSprite;
  if (checkpoint.RewardType == RewardType::CHEST)
    return RewardImage->ShowChest(ChestOpenSprites, checkpoint.ChestIndex);
  RewardImage->ShowPicture(TickSprite);
}

void FeverStep::SetLocked() {
  locked_ = true;
  LockIcon->SetActive(true);
}

void FeverStep::RewardClickAction() {
  constexpr float roomForBubble = 2;
  if (!isChest_ && !locked_) return;
  // The distance from the row up to the top edge of the visible list. A row with 1.5 left is below
  // the limit of 2, and the bubble is turned to its other side.
  const float room = UtilsScreen::GetWorldTop(viewport_->Place()) - Place().Position().y;
  ChestRewardPopup->Rotate(PrizeBubble::Side(room < roomForBubble));
  ChestRewardPopup->Owner().SetActive(true);
}

// The popup.

void FeverPopup::Initialize(FeverClimb climb, Focus focus) {
  climb_ = std::move(climb);
  Build(focus).Under(LifeToken());
}

// Fills the popup from a made-up record on step 3 with 48 points, so the player's own progress is
// not used. The round starts now, and its length is turned from seconds into milliseconds.
void FeverPopup::SetUpSample() {
  FeverClimb climb = FeverClimb::Now(FeverType);
  const auto now = std::int64_t(Game::CurrentTime());
  climb.Round = {now, now + climb.Config->DurationSeconds * 1000};
  climb.Entity = std::make_shared<FeverEntity>(FeverEntity{
      .CurrentStartDateMs = now, .CurrentFeverStep = 3, .ClaimedCheckpoints = {1, 2}, .CollectedPoints = 48});
  Initialize(std::move(climb), Focus::Player);
}

Task<> FeverPopup::Build(Focus focus) {
  InputBlock block(InputBlock::Prioritized);
  OpenScaleTarget->Place().SetLocalScale(0);
  const std::vector<FeverCheckpoint>& checkpoints = climb_.Config->Checkpoints;
  // Takes the last checkpoint for the highest, so the list must be in ascending order. Steps
  // without a checkpoint get a row too: checkpoints at 5 and 10 make ten rows.
  const std::int32_t top = checkpoints.empty() ? 0 : std::min(checkpoints.back().Step, MostSteps);
  for (std::int32_t step = top; step > 0; step--) {
    // Spreads the work over several frames, five rows at a time. With 12 steps it pauses before
    // steps 7 and 2.
    if (step < top && (top - step) % 5 == 0) co_await Seconds(0.03);
    FeverStep& row = Instantiate(*StepTemplate, ContentParent.Get());
    row.Owner().SetName(JoinText("Step", step));
    const auto checkpoint = std::ranges::find(checkpoints, step, &FeverCheckpoint::Step);
    if (checkpoint != checkpoints.end()) row.Initialize(*checkpoint, climb_, ContentParent->Parent());
  }
  // Saves only if the flag was really set, so opening the popup again writes nothing.
  if (std::exchange(climb_.Entity->WaitingWin, false)) SaveManager::SaveRewardMechanicEntity();
  // Until now OnStep has stood still, so the popup can't close for a climb that is over while its
  // rows are being made.
  initialized_ = true;

  co_await NextFrame();
  block.Release();
  ShowGoal();
  const Sequence arrival = MotionOf(AnimationLoopLabel::PopupArrivalLoopScaleOne).StartAnim(OpenScaleTarget);
  // The list is focused again on each update, while the popup is still growing from scale zero.
  arrival.OnUpdate([this, focus](float) { FocusList(focus); }, this);
  SetOpeningSequence(arrival);
}

void FeverPopup::ShowGoal() {
  const std::optional<FeverClimb::Goal> goal = climb_.CurrentGoal();
  if (!goal) return;
  if (goal->Checkpoint.RewardType == RewardType::CHEST) {
    RewardImage->ShowChest(ChestSprites, goal->Checkpoint.ChestIndex);
  } else {
    RewardImage->ShowFirst(PrizesOf(goal->Checkpoint));
  }
  ProgressBar->Initialize(100, goal->Percent());
  // Progress is capped at the goal: 120 points towards 100 read 100/100.
  ProgressText->SetContent(JoinText(std::min(goal->Progress, goal->Points()), "/", goal->Points()));
}

void FeverPopup::FocusList(Focus focus) {
  const auto rows = ContentParent->Children();
  if (rows.empty()) return;
  const auto last = std::int32_t(rows.size()) - 1;
  // Index 0 is the highest step. With ten rows and the player on step 3 this gives 9 - 3 = 6, the
  // row of step 4, the one after his own. Step 10 would give -1 and is held at 0.
  const std::int32_t above = focus == Focus::Tutorial ? 0 : std::clamp(last - climb_.Entity->CurrentFeverStep, 0, last);
  // The new rows need their places before the scroll view can aim at one of them.
  LayoutPass::RebuildNow(*ContentParent);
  UtilsScroll::FocusOnItem(*ScrollView, *rows[std::size_t(above)]);
}

void FeverPopup::OnStep() {
  if (!initialized_) return;
  if (climb_.IsOver()) return ClosePopupClick(/*checkMute=*/true);
  CountdownText->SetContent(CountdownWords(SecondsLeft(climb_.Round.End)));
}

void FeverPopup::ClickActionInfo() {
  FeverType == FeverType::Balloon ? CombinedPopupManager::OpenFeverBalloonInfoPopup()
                                  : CombinedPopupManager::OpenFeverInfoPopup();
}

void FeverPopup::OnEvent(CommonEvents::TutorialCompleted e) {
  constexpr std::int32_t bubbleLesson = 28, balloonLesson = 32;
  // Only the end of these two lessons matters here; other tutorials are ignored.
  if (e.Index == bubbleLesson || e.Index == balloonLesson) TutorialHelper::LowerAfterLesson(Owner(), *InfoButton);
}

void FeverPopup::OnDestroyed() {
  BasePopup::OnDestroyed();
  // Tied to destruction rather than to a button, so it happens whichever way the popup was closed.
  AnimateRewardsAndGoOn();
}

}  // namespace quillon
