/*
 * Carries a tutorial step from the check whether it is due to its end, and shows it through the
 * controller. InitializeTutorialStepIfReady puts the game into its tutorial state, StartStep of
 * the subclass dresses the stage, and CompleteStep or Abandon clears the stage again. A step that
 * is finished or abandoned sets the game's state back and leaves the controller; one completed
 * without being finished keeps both. Steps with CharIntro set have no sData, so code that reads
 * the data must rule them out first.
 */
#include "popups/tutorial/TutorialStep.h"

#include <algorithm>

#include "data/Game.h"
#include "data/records/TutorialEntity.h"
#include "events/FirebaseEvents.h"
#include "framework/core/InputBlock.h"
#include "framework/popups/PopupManager.h"
#include "popups/tutorial/TutorialController.h"

namespace quillon {

// Of the steps below 100, which the game no longer takes, only these peculiarities are left.
constexpr std::int32_t StepsThatLeaveTheDim[] = {1, 12};  ///< for the step that follows
constexpr std::int32_t StepsInPopups[] = {2, 13, TutorialStep::FeatureClicked};
constexpr std::int32_t StepWithLowTextBox = 34;
/// How far above its usual place the text stands that an arrow belongs to.
constexpr std::pair<std::int32_t, float> TextOffsetsWithArrow[] = {{1, 2},  {4, 2},     {12, 2},
                                                                   {29, 1}, {30, 2.2f}, {37, -1.6f}};

// Members are initialized in the order of their declaration. Index must stay declared ahead of
// sData, because it is read through stepData before that pointer is moved away.
TutorialStep::TutorialStep(TutorialController& controller, std::shared_ptr<TutorialStepData> stepData)
    : Index(stepData->Index), sData(std::move(stepData)), tController(controller) {}

TutorialStep::TutorialStep(TutorialController& controller, std::int32_t characterIndex, std::int32_t numberOfTextBlocks)
    : CharIntro(true), Index(characterIndex), tController(controller), numberOfTextBlocks_(numberOfTextBlocks) {}

// Its beginning.

bool TutorialStep::IsReady() const {
  // Answers before sData is touched, which is null for an introduction.
  if (CharIntro) return !TutorialEntity::IntroducedCharacter(Index);
  // A prerequisite of 0 means none. With 101 here, the step waits until 101 is completed, and once
  // completed itself it is never ready again.
  const std::int32_t before = sData->PreRequisiteIndex;
  return !TutorialController::IsStepCompleted(Index) && (before == 0 || TutorialController::IsStepCompleted(before));
}

std::shared_ptr<TutorialStep> TutorialStep::InitializeTutorialStepIfReady() {
  if (!IsReady()) {
    // A refused step never reaches OpenStage, so input has to be given back here before the caller
    // gets null.
    GiveInputBack(InputBlock::Prioritized);
    return nullptr;
  }
  Game::SetStatus(Game::State::TUTORIAL);
  if (!CharIntro) {
    if (sData->ActivateExtraBackground) tController->SetExtraBackground(true);
    EventBus<FirebaseEvents::TutorialStarted>::Raise({.HandlerId = HandlerIdOr(0), .TutorialNo = Index});
  }
  return shared_from_this();
}

void TutorialStep::OpenStage(bool forward) const {
  GiveInputBack(InputBlock::Tutorial);
  tController->SetBackground({.Alpha = sData->BackgroundAlpha, .DisableBackground = sData->Force, .Forward = forward});
}

// Its end.

void TutorialStep::CompleteStep(bool setFinished, TutorialFinishTrigger finishTrigger) {
  const auto self = shared_from_this();  // the controller lets go of it on the way
  // An introduction ends its own way; both arguments are ignored for it.
  if (CharIntro) return CompleteCharStep();
  if (setFinished) {
    EventBus<FirebaseEvents::TutorialFinished>::Raise(
        {.HandlerId = HandlerIdOr(0), .TutorialNo = Index, .Trigger = finishTrigger});
    Finished = true;
  }
  tController->ClearStage();
  if (IsShown()) SetBackgroundAfterwards();
  // Asks the member, not the argument: a step that was marked finished earlier is recorded and
  // removed too. An unfinished one stays with the controller, and the game stays in its tutorial
  // state.
  if (Finished) {
    PlayedGame().TutorialEntity->AddCompletedTutorialStep(HandlerIdOr(-1), Index);
    Game::SetStatus(Game::State::GAMEPLAY_ACTIVE);
    tController->RemoveStep();
  }
  // Raised for unfinished steps as well, so listeners must look at Finished. A step without a
  // handler reports -1 here, but 0 in the Firebase events.
  EventBus<CommonEvents::TutorialCompleted>::Raise(
      {.Index = Index, .Finished = Finished, .HandlerId = HandlerIdOr(-1)});
}

// Unfinished steps fade the dim to 0, unless the index is 1 or 12 or a popup is open. Finished
// ones end at 0.8 for 2, 13 and 102, and any other index switches the background off.
void TutorialStep::SetBackgroundAfterwards() const {
  const bool isPopupOpen = PopupManager::IsAnyPopupActive();
  if (!Finished) {
    const bool leavesDim = std::ranges::count(StepsThatLeaveTheDim, Index) > 0;
    if (!leavesDim && !isPopupOpen) tController->SetBackground({.Alpha = 0, .DisableBackground = true});
  } else if (std::ranges::count(StepsInPopups, Index) > 0) {
    // The popup gets its dim back.
    tController->SetBackground({.Alpha = 0.8f, .DisableBackground = true});
    tController->SetBackground({.Alpha = 0.8f});
  } else {
    tController->DisableBackground();
  }
}

void TutorialStep::CompleteCharStep() {
  Finished = true;
  tController->HideDialogue();
  tController->DisableBackground();
  Game::SetStatus(Game::State::GAMEPLAY_ACTIVE);
  tController->RemoveStep();
  // Index keeps its default in this event, since a character's index could be mistaken for a
  // step's.
  EventBus<CommonEvents::TutorialCompleted>::Raise({.Finished = true});
}

void TutorialStep::Abandon() {
  const auto self = shared_from_this();
  // Asked once, before the stage is cleared, so that the background and the state set below follow
  // the same answer.
  const bool isPopupOpen = PopupManager::IsAnyPopupActive();
  tController->ClearStage();
  if (!isPopupOpen) tController->DisableBackground();
  tController->RemoveStep();
  Game::SetStatus(isPopupOpen ? Game::State::GAMEPLAY_PAUSED : Game::State::GAMEPLAY_ACTIVE);
  // Finished is left out and nothing is recorded, so IsReady can let the step through another
  // time.
  EventBus<CommonEvents::TutorialCompleted>::Raise({.Index = Index, .HandlerId = HandlerIdOr(-1)});
}

// Its kinds.

void TutorialStepWithDialogue::StartStep() {
  if (CharIntro) {
    // An introduction has no data to take an alpha from.
    tController->SetBackground({.Alpha = 0});
  } else {
    tController->SetBackground({.Alpha = sData->BackgroundAlpha, .DisableBackground = sData->Force});
  }
  tController->SetDialogueText();
}

void TutorialStepWithDialogueArrow::StartStep() {
  tController->SetBackground({.Alpha = sData->BackgroundAlpha, .DisableBackground = sData->Force});
  tController->SetArrowAnimation(true);
  tController->SetDialogueText({}, sData->ArrowPointDirection);
}

void TutorialStepWithTextBox::StartStep() {
  OpenStage();
  tController->SetTextBoxText(true, Index == StepWithLowTextBox ? -2 : 0);
}

void TutorialStepWithTextBoxArrow::StartStep() {
  // Looks the index up by the first half of each pair: 37 gives -1.6, and an index without a row
  // gives the end of the table and so 0.
  const auto* offset = std::ranges::find(TextOffsetsWithArrow, Index, &std::pair<std::int32_t, float>::first);
  OpenStage();
  tController->SetArrowAnimation(true);
  tController->SetTextBoxText(true, offset == std::end(TextOffsetsWithArrow) ? 0 : offset->second);
}

void TutorialStepWithTextBoxHand::StartStep() {
  // The hand belongs to step 100 alone. Any other index must still give input back, or the player
  // would be left waiting for a stage that does not open.
  if (Index != FirstLevel) return GiveInputBack(InputBlock::Tutorial);
  OpenStage();
  // Remembered for TapSoon, which picks the kind of tapping to restart by it.
  movingTap_ = true;
  MovingTap();
  tController->SetTextBoxText(true, 2);
}

std::weak_ptr<TutorialStepWithTextBoxHand> TutorialStepWithTextBoxHand::Weak() {
  return std::static_pointer_cast<TutorialStepWithTextBoxHand>(shared_from_this());
}

void TutorialStepWithTextBoxHand::MovingTap() {
  handTargets_ = tController->GetHandTargets();
  if (!handTargets_.empty()) TapAndMoveOn(0);
}

// Taps, moves the hand to the next target and calls itself from there. Three targets are visited
// as 0, 1, 2, 0 and so on, until the step is finished or gone.
void TutorialStepWithTextBoxHand::TapAndMoveOn(std::size_t target) {
  // MovingTap may have fetched a shorter list while the hand was on its way.
  if (target >= handTargets_.size()) return;
  tController->StartHandTapAnimation(handTargets_[target], [weak = Weak(), target] {
    const auto step = weak.lock();
    // The check for an empty list also keeps the modulo below from dividing by zero.
    if (!step || step->Finished || step->handTargets_.empty()) return;
    const std::size_t next = (target + 1) % step->handTargets_.size();
    step->tController->MoveHandToTarget(step->handTargets_[next], [weak, next] {
      if (const auto arrived = weak.lock()) arrived->TapAndMoveOn(next);
    });
  });
}

void TutorialStepWithTextBoxHand::LoopingTap() {
  handTargets_ = tController->GetHandTargets();
  if (!handTargets_.empty()) tController->StartHandTapAnimation(handTargets_.front());
}

void TutorialStepWithTextBoxHand::RestartHandAnimationWithDelay() {
  tController->StopHandTapAnimation();
  TapSoon(Weak());
}

// Static and given a weak pointer, so the wait neither keeps the step alive nor touches one that
// has gone.
Task<> TutorialStepWithTextBoxHand::TapSoon(std::weak_ptr<TutorialStepWithTextBoxHand> step) {
  co_await Seconds(1);
  if (const auto running = step.lock()) running->movingTap_ ? running->MovingTap() : running->LoopingTap();
}

void TutorialStepWithTooltip::StartStep() {
  // Step 102 is the one that opens its stage with Forward set.
  OpenStage(Index == FeatureClicked);
  tController->SetTooltipActive(true);
}

}  // namespace quillon
