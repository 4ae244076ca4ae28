/*
 * Opens the ladder's popup, fills it with rows and keeps it current. Initialize stores the climb
 * and starts Build, which adds the rows from the top down over several frames and then scrolls to
 * the player's step. Only then does OnStep begin to count the rewards below, renew the clock and
 * close the popup when the round is over. A popup for leftover rewards has no clock; it closes
 * once a reward screen is dismissed and the list of leftovers is empty. Rewards that wait are sent
 * flying when the popup is destroyed.
 */
#include "features/ladder/LadderOfFamePopup.h"

#include <algorithm>
#include <utility>

#include "config/models/events/FeverData.h"
#include "data/Game.h"
#include "data/persistence/SaveManager.h"
#include "data/records/CheckpointEntity.h"
#include "data/records/RewardMechanicEntity.h"
#include "engine/core/Text.h"
#include "engine/scene/Instantiate.h"
#include "engine/ui/arranging/LayoutPass.h"
#include "framework/core/InputBlock.h"
#include "framework/popups/PopupManager.h"
#include "framework/utils/UtilsScreen.h"
#include "framework/utils/UtilsScroll.h"
#include "popups/CombinedPopupManager.h"
#include "popups/tutorial/TutorialController.h"
#include "popups/tutorial/TutorialHelper.h"
#include "program/GameController.h"
#include "rewards/Countdown.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/chests/LevelChestPopups.h"

namespace quillon {

void CombinedPopupManager::ShowLadderOfFamePopup(const LadderClimb& climb, bool unclaimedRewards) {
  constexpr std::int32_t iconLesson = 24;
  const quillon::TutorialController* tutorial = quillon::TutorialController::Instance();
  const bool isLesson = tutorial && tutorial->IsRunning(iconLesson);
  // The temporary block hands itself over instead of ending with this statement, so input stays
  // held for the lesson while the popup opens.
  if (isLesson) InputBlock(InputBlock::Tutorial).HandOver();
  PopupManager::Instance()->Show<LadderOfFamePopup>({.DisableBackground = true}, climb,
                                                    LadderOfFamePopup::Opening{unclaimedRewards, isLesson});
}

void CombinedPopupManager::OpenLadderOfFameInfoPopup() {
  PopupManager::Instance()->ShowLayout<LevelChestInfoPopup>("LadderOfFameInfoPopup", {}, "ladder");
}

void LadderOfFamePopup::Initialize(LadderClimb climb, Opening opening) {
  // The climb is a copy, but its record is a shared pointer, so a claim made here shows in the
  // other copies of the climb too.
  climb_ = std::move(climb);
  opening_ = opening;
  opening.UnclaimedRewards ? SetClaimText() : TopText->SetKey("key_ladder_active");
  Build().Under(LifeToken());
}

void LadderOfFamePopup::SetUpSample() {
  LadderClimb climb = LadderClimb::Now();
  const auto now = std::int64_t(Game::CurrentTime());
  // Round times are in milliseconds and the configured duration is in seconds.
  climb.Round = {now, now + climb.Data->DurationSeconds * 1000};
  // The sample has a record of its own: five steps climbed, the fifth gem still waiting to light,
  // and step 2 taken.
  climb.Entity = std::make_shared<LadderOfFameEntity>(LadderOfFameEntity{.Active = true,
                                                                         .CurrentStartDateMs = now,
                                                                         .CurrentLadderStep = 5,
                                                                         .ClaimedCheckpoints = {2},
                                                                         .WaitingWin = true});
  Initialize(std::move(climb), {});
}

void LadderOfFamePopup::SetClaimText() {
  ClockAnimator->TimeScale = 0;
  CountdownText->SetKey("key_finished_upper");
  TopText->SetKey("key_ladder_finished");
  ClaimAllButton->SetActive(true);
}

// The rows.

Task<> LadderOfFamePopup::Build() {
  // Scaled to nothing while the rows arrive over several frames, so that a half-built ladder isn't
  // seen.
  OpenScaleTarget->Place().SetLocalScale(0);
  const std::vector<LadderOfFameCheckpoint>& checkpoints = climb_.Data->Checkpoints;
  // Takes the last checkpoint as the highest, so the list must be in ascending order.
  const std::int32_t top = checkpoints.empty() ? 0 : std::min(checkpoints.back().Step, MostSteps);
  for (std::int32_t step = top; step > 0; step--) {
    // Spreads the cost of making rows by pausing after every five. With a top of 12, it waits
    // before steps 7 and 2.
    if (step < top && (top - step) % 5 == 0) co_await Seconds(0.03);
    AddRow(step);
  }
  // AddRow reads this flag to choose the gem's lighting, so it is cleared only after the last row.
  // The record is saved only if the flag was set, and the next opening lights the gem at once.
  if (std::exchange(climb_.Entity->WaitingWin, false)) SaveManager::SaveRewardMechanicEntity();
  // The rows were appended behind the floor, which has to end up below them.
  Floor->SetAsLastSibling();

  co_await NextFrame();
  initialized_ = true;
  OpenScaleTarget->Place().SetLocalScale({0.82f, 0.82f, 1});
  LayoutPass::RebuildNow(*ContentParent);
  if (opening_.Tutorial) co_return;
  // Children run from the top down, so the index is the distance from the top: with 30 steps, step
  // 5 is child 25 and step 0 is child 30, the floor.
  const std::int32_t row = std::clamp(top - climb_.Entity->CurrentLadderStep, 0, top);
  UtilsScroll::FocusOnItem(*ScrollRect, *ContentParent->Children()[std::size_t(row)]);
}

void LadderOfFamePopup::AddRow(std::int32_t step) {
  const LadderOfFameEntity& entity = *climb_.Entity;
  LadderOfFameStep& row = Instantiate(*StepTemplate, ContentParent.Get());
  row.Owner().SetName(JoinText("Step", step));
  rows_.push_back(row);

  const auto checkpoint = std::ranges::find(climb_.Data->Checkpoints, step, &LadderOfFameCheckpoint::Step);
  if (checkpoint == climb_.Data->Checkpoints.end()) {
    row.Initialize(step);
  } else {
    row.Initialize(*checkpoint, {climb_, RewardController, ChestController, opening_.UnclaimedRewards});
  }

  // For leftovers the record has already moved to another round, so the height of the old climb
  // comes from PreviousCurrentStep.
  const std::int32_t reached = opening_.UnclaimedRewards ? entity.PreviousCurrentStep : entity.CurrentLadderStep;
  // The next step stays unmasked as the goal: with 5 reached, row 6 has neither gem nor mask, and
  // the mask starts at 7.
  if (step > reached + 1) row.SetMask();
  if (step > reached) return;
  row.SetGems(LadderOfFameStep::Lighting(entity.WaitingWin && step == entity.CurrentLadderStep));
  if (!row.IsCheckpoint()) return;
  const bool isLeftOver = std::ranges::count(entity.UnclaimedCheckpoints, step, &CheckpointEntity::Step) > 0;
  // While the climb runs, a reached checkpoint is claimable unless the record says it was taken.
  // Once it is over, only those in the list of leftovers are, and the others show as claimed.
  isLeftOver || !(opening_.UnclaimedRewards || climb_.IsClaimed(step)) ? row.SetClaimable() : row.SetClaimed();
}

void LadderOfFamePopup::OnStep() {
  if (!initialized_) return;
  CountRewardsBelow();
  if (opening_.UnclaimedRewards) return;
  if (!climb_.IsOver()) {
    CountdownText->SetContent(CountdownWords(SecondsLeft(climb_.Round.End)));
  } else if (!IsPresenting()) {
    // While a reward is on screen the popup stays open past its end; a later step closes it.
    ClosePopupClick(/*checkMute=*/true);
  }
}

void LadderOfFamePopup::CountRewardsBelow() {
  const float edge = UtilsScreen::GetWorldBottom(ContentParent->Parent()->Place());
  std::int32_t count = 0;
  highestBelow_ = nullptr;
  for (const Ref<LadderOfFameStep>& row : rows_) {
    if (!row->IsClaimable() || row->ClaimButton->Place().Position().y >= edge) continue;
    // Rows are stored from the top down, so the first match is the highest one out of sight.
    if (count++ == 0) highestBelow_ = row;
  }
  ArrowCountText->SetContent(std::to_string(count));
  ArrowDown->SetActive(count > 0);
}

// Buttons.

void LadderOfFamePopup::ClickActionArrow() {
  // Further taps are ignored until the scroll ends. The callback holds a Ref because the popup may
  // be gone by then.
  if (!highestBelow_ || std::exchange(lerping_, true)) return;
  UtilsScroll::FocusOnItemRoutine(ScrollRect, highestBelow_->Owner(), 1, [self = Ref(this)](bool) {
    if (self) self->lerping_ = false;
  });
}

void LadderOfFamePopup::ClickActionInfo() { CombinedPopupManager::OpenLadderOfFameInfoPopup(); }

void LadderOfFamePopup::ClickActionClaimAll() { ChestController->DisplayReward(climb_.Entity->UnclaimedCheckpoints); }

void LadderOfFamePopup::BackButtonAction() {
  // While a reward is presented, going back moves that screen on and leaves the popup open.
  if (RewardScreen* screen = RewardScreen::InFront()) return screen->GoOn();
  BasePopup::BackButtonAction();
}

void LadderOfFamePopup::CloseIfNothingIsLeft() {
  if (opening_.UnclaimedRewards && climb_.Entity->UnclaimedCheckpoints.empty()) ClosePopupClick(/*checkMute=*/true);
}

void LadderOfFamePopup::OnEvent(CommonEvents::TutorialCompleted e) {
  constexpr std::int32_t popupLesson = 25;
  if (e.Index == popupLesson) TutorialHelper::LowerAfterLesson(Owner(), *InfoButton);
}

void LadderOfFamePopup::OnDestroyed() {
  BasePopup::OnDestroyed();
  const Game* game = Game::Instance();
  // The game itself may already be gone at shutdown.
  if (!game) return;
  RewardAnimationController& rewards = *game->RewardAnimationController;
  rewards.AnimateWaitingRewards([] { GameController::CheckForTutorial(); });
}

}  // namespace quillon
