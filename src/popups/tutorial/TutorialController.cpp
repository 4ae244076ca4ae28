/*
 * Runs one tutorial step at a time, held in ActiveStep, and goes by the player's record to tell
 * which are due. StartStep makes the step; a dialogue starts at once, a tooltip is announced after
 * a wait, and the other kinds are announced right away by InitializeTutorial, whose receiver can
 * call StartWaitingStep. Taps, tiles, closing popups and the start or end of a level complete or
 * abandon the step, and TutorialCompleted can lead on to the next. A tooltip blocks input from its
 * start, which is why DropTooltip gives input back too.
 */
#include "popups/tutorial/TutorialController.h"

#include "data/Game.h"
#include "data/assets/AnimationData.h"
#include "data/assets/Motions.h"
#include "data/records/TutorialEntity.h"
#include "data/records/UserEntity.h"
#include "engine/ui/Selection.h"
#include "framework/core/InputBlock.h"
#include "framework/core/MorvelBase.h"
#include "framework/popups/PopupManager.h"
#include "gameplay/tutorial/GameplayTutorialController.h"
#include "home/MetaScene.h"
#include "popups/tutorial/TutorialHelper.h"

namespace quillon {

namespace {

TutorialEntity& TutorialRecord() { return *PlayedGame().TutorialEntity; }

std::int32_t StepOfTrigger(TutorialTriggerAction trigger) {
  return trigger == TutorialTriggerAction::Seen ? TutorialStep::FeatureSeen : TutorialStep::FeatureClicked;
}

}  // namespace

// Null until the popup manager exists and OnCreated has entered this controller in it.
TutorialController* TutorialController::Instance() {
  const PopupManager* popups = PopupManager::Instance();
  return popups ? popups->TutorialController.Get() : nullptr;
}

void TutorialController::OnCreated() {
  TutorialStage::OnCreated();
  PopupBg->Owner().GetInParents<PopupManager>()->TutorialController = this;
  for (std::int32_t step : TutorialHelper::StepsToCompleteAtStartIfRequired) {
    // These steps count as done once the step before them is, so a player who has that one on
    // record doesn't get them later.
    if (IsStepCompleted(GetStepData(step)->PreRequisiteIndex)) TutorialRecord().AddCompletedTutorialStep(-1, step);
  }
}

// What is due.

std::shared_ptr<TutorialStepData> TutorialController::GetStepData(std::int32_t step) const {
  // The step numbers leave a gap before FirstLevel, but the list has none. If NumberedSteps were
  // 30 and FirstLevel 100, the gap would be 70 and step 101 would be found at 31.
  constexpr std::int32_t gap = TutorialStep::FirstLevel - TutorialEntity::NumberedSteps;
  const auto& steps = TutorialGeneralData->TutorialStepDataList;
  // A negative step becomes a huge position here, and so yields null like one past the end.
  const auto position = std::size_t(step < TutorialEntity::NumberedSteps ? step : step - gap);
  return position < steps.size() ? steps[position] : nullptr;
}

bool TutorialController::IsStepCompleted(std::int32_t step) { return TutorialRecord().IsTutorialStepCompleted(step); }

bool TutorialController::LevelAllowsStep(std::int32_t step, std::int32_t level) const {
  const auto data = GetStepData(step);
  // Group 0 fits any level; another one fits only the level of the same number, so 5 is refused at
  // level 6.
  return data && (data->GetLevelGroupAB() == 0 || data->GetLevelGroupAB() == level);
}

bool TutorialController::IsTutorialStepNext(std::int32_t step) const {
  const auto data = GetStepData(step);
  // A prerequisite of 0 or less means none, so step 0 can't be required this way.
  return data && (data->PreRequisiteIndex <= 0 || IsStepCompleted(data->PreRequisiteIndex)) && !IsStepCompleted(step);
}

void TutorialController::SetBlockForStep(std::int32_t step, bool block) {
  // Blocks don't add up: one call with false lifts the block, however often it was set.
  if (block) {
    blockedSteps_.insert(step);
  } else {
    blockedSteps_.erase(step);
  }
}

void TutorialController::OnEvent(CommonEvents::EntitiesLoaded) {
  for (const std::vector<std::int32_t>& chain : ConnectedSteps) {
    // A chain is done as a whole or not at all. With two of three steps completed, all three are
    // taken back and the first is kept to be redone. If several chains are broken, the last one's
    // first step is kept.
    if (std::ranges::none_of(chain, IsStepCompleted) || std::ranges::all_of(chain, IsStepCompleted)) continue;
    for (std::int32_t step : chain) TutorialRecord().RemoveCompletedTutorialStep(step);
    waitingChainRedoStep_ = chain.front();
  }
}

// Starting.

std::shared_ptr<TutorialStep> TutorialController::MakeStep(StepKind kind,
                                                           const std::shared_ptr<TutorialStepData>& data) {
  switch (kind) {
    case StepKind::Dialogue:
      return std::make_shared<TutorialStepWithDialogue>(*this, data);
    case StepKind::DialogueArrow:
      return std::make_shared<TutorialStepWithDialogueArrow>(*this, data);
    case StepKind::TextBoxHand:
      return std::make_shared<TutorialStepWithTextBoxHand>(*this, data);
    case StepKind::TextBoxArrow:
      return std::make_shared<TutorialStepWithTextBoxArrow>(*this, data);
    case StepKind::TextBox:
      return std::make_shared<TutorialStepWithTextBox>(*this, data);
    case StepKind::Tooltip:
      return std::make_shared<TutorialStepWithTooltip>(*this, data, tooltipDirection_, tooltipHandlerId_);
    case StepKind::Empty:
      break;
  }
  return std::make_shared<EmptyTutorialStep>(*this, data);
}

void TutorialController::StartStep(std::int32_t index) {
  const auto listed = StepKinds.find(index);
  const auto data = GetStepData(index);
  // Checked before input is blocked, so that a step that can't start leaves input alone.
  if (blockedSteps_.contains(index) || listed == StepKinds.end() || !data) return;
  const StepKind kind = listed->second;
  // A tooltip gives input back when it shows.
  if (kind == StepKind::Tooltip) BlockInput(InputBlock::Prioritized);
  // A step that isn't ready comes back as null, and then none is active.
  ActiveStep = MakeStep(kind, data)->InitializeTutorialStepIfReady();
  if (!ActiveStep) return;
  if (kind == StepKind::Tooltip) {
    AnnounceTooltip(ActiveStep);
  } else if (kind == StepKind::Dialogue) {
    StartWaitingStep();
  } else {
    // No handler is named here, so the event keeps its default id; receivers have to look at the
    // step's index as well.
    EventBus<CommonEvents::InitializeTutorial>::Raise({.StepData = data});
  }
}

Task<> TutorialController::AnnounceTooltip(std::shared_ptr<TutorialStep> step) {
  const bool isAtHome = MorvelBase::IsMeta();
  // At home the tooltip waits until the scene is pending. Leaving home ends the wait too, or it
  // would last until the player came back.
  if (isAtHome) {
    co_await Until([] {
      return *MetaScene::CurrentState == MetaState::Pending || !MorvelBase::IsMeta();
    }).Under(LifeToken());
  } else {
    co_await Seconds(0.3).Under(LifeToken());
  }
  // During the wait the step can have ended or been replaced. The parameter still holds the old
  // one, which shows the difference.
  if (step != ActiveStep) co_return;
  if (isAtHome && !MorvelBase::IsMeta()) co_return DropTooltip();
  Selection::Set(nullptr, SelectedBy::Pointer);  // a bubble that the player has opened makes way
  EventBus<CommonEvents::InitializeTutorial>::Raise({.StepData = step->sData, .HandlerId = tooltipHandlerId_});
}

void TutorialController::StartCharIntro(std::int32_t index, std::int32_t numberOfTextBlocks) {
  // Makes its dialogue without StartStep, so neither SetBlockForStep nor the list of step kinds
  // has a say in it.
  ActiveStep =
      std::make_shared<TutorialStepWithDialogue>(*this, index, numberOfTextBlocks)->InitializeTutorialStepIfReady();
  StartWaitingStep();
}

void TutorialController::StartWaitingStep() {
  // The copy keeps the step alive even if starting it leads to RemoveStep, which clears
  // ActiveStep.
  if (const std::shared_ptr<TutorialStep> step = ActiveStep) step->StartStep();
}

bool TutorialController::IsWaitingStepOpened() {
  // Cleared before the step starts, so that it is used only once. As 0 means that none waits, step
  // 0 can't be a waiting step.
  const std::int32_t step = std::exchange(waitingStep_, 0);
  if (step > 0) StartStep(step);
  return step > 0;
}

// The tooltips of features.

bool TutorialController::IsIndexTutorialTriggerAction(std::int32_t index) {
  return index == TutorialStep::FeatureSeen || index == TutorialStep::FeatureClicked;
}

bool TutorialController::IsFeatureTutorialSeen(std::int32_t handlerId, TutorialTriggerAction trigger) {
  // Each trigger is looked up under a step of its own, so a tooltip for being seen doesn't use up
  // the one for a tap.
  return TutorialRecord().IsFeatureTutorialSeen(handlerId, StepOfTrigger(trigger));
}

void TutorialController::StartFeatureTriggerStep(std::int32_t handlerId, TutorialTriggerAction trigger,
                                                 Direction direction) {
  if (ActiveStep || IsFeatureTutorialSeen(handlerId, trigger)) return;
  // The player was quicker. The button would be lifted over his popup; its tooltip comes another time.
  if (trigger == TutorialTriggerAction::Seen && PopupManager::IsAnyPopupActive()) return;
  // Both are set before StartStep, because MakeStep and AnnounceTooltip read them.
  tooltipDirection_ = direction;
  tooltipHandlerId_ = handlerId;
  StartStep(StepOfTrigger(trigger));
}

void TutorialController::EndFeatureTutorialIfActive(std::int32_t handlerId) {
  // The id is compared so that a tap on one feature doesn't complete the tooltip of another.
  if (ActiveStep && handlerId == tooltipHandlerId_) ActiveStep->CompleteStep(true, TutorialFinishTrigger::FEATURE_TAP);
}

// Ending.

bool TutorialController::ProcessBackgroundClick() {
  // Returns true only when the tap completes a step that had finished. A tap that ends a tooltip
  // or moves a dialogue on returns false.
  if (!ActiveStep) return false;
  if (ActiveStep->Finished) {
    ActiveStep->CompleteStep(false, TutorialFinishTrigger::BACKGROUND_TAP);
    return true;
  }
  // A feature's tooltip and the shop's step end with a single tap, finished or not. A dialogue
  // goes on with its text, and other unfinished steps ignore the tap.
  if (IsIndexTutorialTriggerAction(ActiveStep->Index) || IsRunning(TutorialStep::ShopInLevel)) {
    ActiveStep->CompleteStep(true, TutorialFinishTrigger::BACKGROUND_TAP);
  } else if (IsDialogueActive()) {
    ContinueDialogueText();
  }
  return false;
}

void TutorialController::RemoveStep() {
  ActiveStep = nullptr;
  // 0 is the id of a feature, so it couldn't mean that there is none.
  tooltipHandlerId_ = -1;
}

void TutorialController::DropTooltip() {
  if (ActiveStep) ActiveStep->Abandon();
  // Done even without an active step: the tooltip that would have given input back won't show any
  // more.
  GiveInputBack(InputBlock::Prioritized);
}

void TutorialController::MakeWayForPopup() {
  // Only a tooltip for being seen makes way. One for a tap belongs to the popup that the tap
  // opens.
  if (!IsRunning(TutorialStep::FeatureSeen) || *Game::GameStatus != Game::State::TUTORIAL) return;
  if (!TooltipParent->IsActive()) return DropTooltip();  // it has blocked input until it shows
  ProcessBackgroundClick();
}

/// A tooltip within a popup goes with it.
void TutorialController::OnEvent(CommonEvents::DismissBasePopup e) {
  const auto isOther = [&](const Ref<BasePopup>& popup) { return popup != e.Popup; };
  // The closing popup may still be among the active ones, so it is left out. While any other is
  // open, the tooltip stays.
  if (!IsRunning(TutorialStep::FeatureClicked) ||
      std::ranges::any_of(PopupManager::Instance()->ActivePopups(), isOther))
    return;
  DropTooltip();
  DisableBackground();
}

/// A tooltip of home that came while the player was leaving doesn't follow him.
void TutorialController::OnEvent(GameplayEvents::InitializeGameplay) {
  if (ActiveStep && IsIndexTutorialTriggerAction(ActiveStep->Index)) ActiveStep->Abandon();
}

/// The lessons of a level end with it.
void TutorialController::OnEvent(GameplayEvents::ResetGameplay) {
  if (IsRunning(TutorialStep::FirstLevel)) ActiveStep->Abandon();
  if (IsRunning(TutorialStep::ShopInLevel)) DropTooltip();
}

void TutorialController::OnEvent(CommonEvents::TutorialCompleted e) {
  if (!e.Finished) return;
  if (e.Index == TutorialStep::FirstLevel) return GameplayTutorialController::ResetHeldTileSorting();
  if (e.Index != 0) {
    const auto data = GetStepData(e.Index);
    // The next step is the one with the following number, and StartStep can still refuse it if it
    // is blocked or has no data.
    if (data && data->ContinueToNextStep) StartStep(e.Index + 1);
    return;
  }
  // The welcome is over: home comes in, and is explained.
  BlockInput(InputBlock::Prioritized);
  // Input comes back even if this controller is gone by then; only the step that follows needs it.
  const auto goOn = [self = Ref(this)] {
    GiveInputBack(InputBlock::Prioritized);
    if (self) self->StartStep(1);
  };
  EventBus<MetaEvents::SetUIElementTransition>::Raise({.Delay = 0.5f, .Callback = goOn});
}

// Tiles.

void TutorialController::OnEvent(GameplayEvents::TileCollected e) {
  if (!e.CheckTutorial) return;
  // Without an active step, a tile can make one due; otherwise it only moves the active step on.
  if (!ActiveStep) return StartStepAfterTiles(e.CollectCount);
  if (dynamic_cast<TutorialStepWithTextBoxHand*>(ActiveStep.get())) MoveHandOn(e.Key);
  if (IsRunning(TutorialStep::FirstLevel)) ActiveStep->CompleteStep(true, TutorialFinishTrigger::TILE_TAP);
}

/// For steps of a kind that sleeps.
void TutorialController::MoveHandOn(const std::string& collectedKey) {
  std::vector<Vec3>& targets = GetHandTargets();
  const auto index = std::size_t(GameplayTutorialController::GetHeldTileIndex(collectedKey, true));
  // A negative index has become a huge one by now, so it removes no target.
  if (index < targets.size()) targets.erase(targets.begin() + std::ptrdiff_t(index));
  // The cast holds because TileCollected comes here only after finding a step of this type.
  if (!targets.empty()) static_cast<TutorialStepWithTextBoxHand&>(*ActiveStep).RestartHandAnimationWithDelay();
  if (IsRunning(21)) ActiveStep->CompleteStep(true, TutorialFinishTrigger::TILE_TAP);
}

/// These steps sleep.
void TutorialController::StartStepAfterTiles(std::int32_t collectCount) {
  const std::int32_t level = PlayedGame().UserEntity->Level;
  const auto isDue = [&](std::int32_t step) { return !IsStepCompleted(step) && LevelAllowsStep(step, level); };
  if (collectCount == 1 && isDue(15)) StartStepAfterFlight(15);
  if (collectCount != 2) return;
  // Two tiles start one step at most: 21 needs 16 to be completed, and 16 is due only as long as
  // it isn't.
  if (IsStepCompleted(16) && isDue(21)) StartStep(21);
  if (isDue(16)) StartStepAfterFlight(16);
}

Task<> TutorialController::StartStepAfterFlight(std::int32_t index) {
  // Input stays blocked while the tile flies and until the step has started, so that no further
  // tile is tapped in between.
  InputBlock block(InputBlock::Tutorial);
  co_await Seconds(Animations().DefaultSpeed).Under(LifeToken());
  StartStep(index);
  block.Release();
}

}  // namespace quillon
