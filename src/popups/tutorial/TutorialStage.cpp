/*
 * Shows and hides the dim, dialogue, box of text, tooltip, arrow and hand for the step in
 * `ActiveStep`. Most ways of showing something do nothing without a step, while hiding works at
 * any time. Dialogue runs as coroutines that check after each wait whether they are still wanted,
 * and taps drive it on through `ContinueDialogueText` until the step completes. A tooltip needs
 * `SetTooltipText` first and `SetTooltipActive` second; from then on `OnStep` keeps it, and a hand
 * that follows an object, in place.
 */
#include "popups/tutorial/TutorialStage.h"

#include "app/Localizer.h"
#include "data/assets/Motions.h"
#include "engine/Run.h"
#include "engine/draw/View.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/FirstSight.h"
#include "engine/ui/arranging/LayoutPass.h"
#include "framework/popups/PopupManager.h"
#include "framework/widgets/MorvelButton.h"
#include "popups/tutorial/TooltipPlace.h"
#include "popups/tutorial/TutorialHelper.h"

namespace quillon {

namespace {

// Two opposite corners in the world become a rectangle in the local units of `place`.
Rect InUnitsOf(const Transform& place, Vec2 low, Vec2 high) {
  const Affine toOwn = place.World().Inverse();
  return Rect::FromCorners(toOwn * low, toOwn * high);
}

}  // namespace

// Remembers the places from the layout, since showing a dialogue or a text box moves their
// parents. They are local, and are turned into world positions at each use, so they hold wherever
// the stage has gone.
void TutorialStage::OnStarted() {
  defaultDialoguePosition_ = DialogueTextParent->Place().LocalPosition();
  defaultTextBoxPosition_ = TextBoxParent->Place().LocalPosition();
}

void TutorialStage::OnStep() {
  if (TooltipParent->IsActive()) ArrangeTooltip();
  if (!tappedObject_) return;
  TutorialHand->Place().SetPosition(tappedObject_->Place().Position());
  // The hand hides while a popup is open and comes back by itself, because the object is still
  // remembered.
  TutorialHand->Owner().SetActive(!PopupManager::IsAnyPopupActive());
}

void TutorialStage::ClearStage() {
  StopHandTapAnimation();
  SetTextBoxText(false, 0);
  SetArrowAnimation(false);
  HideDialogue();
  SetTooltipActive(false);
  SetExtraBackground(false);
}

// The dim.

void TutorialStage::SetBackground(Background background) {
  constexpr std::int32_t forward = 9;
  Run::Current().SoftenCut();
  FirstSight::BeginAnew();
  PopupBg->Owner().SetActive(true);
  PopupBg->SetColor(PopupBg->GetColor().WithAlpha(background.Alpha));
  PopupBg->Owner().Get<MorvelButton>()->SetClickableStatus(!background.DisableBackground);
  // Swallowing taps outweighs `Forward`. With neither set, the dim keeps the order it has.
  if (background.DisableBackground) {
    PopupManager::SetOrderOfDim(*PopupBg, PopupManager::OrdinaryDimOrder);
  } else if (background.Forward) {
    PopupManager::SetOrderOfDim(*PopupBg, forward);
    // The canvas goes to 10, just above the dim at 9. It must have been lifted before this call,
    // or there is nothing to raise here.
    if (Canvas* explained = TutorialHelper::LiftedCanvas()) explained->Order = forward + 1;
  }
}

void TutorialStage::DisableBackground() {
  Run::Current().SoftenCut();
  FirstSight::BeginAnew();
  PopupBg->SetColor(PopupBg->GetColor().WithAlpha(0));
  // Takes back a forward order as well, so that the dim doesn't keep it for its next use.
  PopupManager::SetOrderOfDim(*PopupBg, PopupManager::OrdinaryDimOrder);
  PopupBg->Owner().SetActive(false);
}

// The dialogue.

void TutorialStage::DialogueData::Initialize(const TutorialStep& step) {
  *this = {.Active = true};
  // Blocks count from 0, so a step with two of them gets labels for 0 and 1. The reset above has
  // also put `TextStep` back to the first.
  for (std::int32_t block = 0; block < step.NumberOfTextBlocks(); ++block) {
    LocalizationLabels.push_back(step.CharIntro ? JoinText("Char", step.Index, "Intro", block)
                                                : JoinText("Tutorial", step.Index, "Text", block));
  }
}

void TutorialStage::SetDialogueText() { ShowDialogue(Place().World() * defaultDialoguePosition_.Flat()); }

void TutorialStage::SetDialogueText(Vec2 offset, Direction direction) {
  const auto corners = TutorialArrow->Place().WorldCorners();
  // With an arrow side of 1.5 the distance is 2: the dialogue stands 2 above the target if the
  // arrow points down, else 2 below, plus the offset.
  const float distance = (corners[1] - corners[0]).Length() + 0.5f;
  ShowDialogue(arrowTarget_ + Vec3(offset.x, offset.y + (direction == Direction::Down ? distance : -distance)));
}

Task<> TutorialStage::ShowDialogue(Vec3 position) {
  const std::shared_ptr<TutorialStep> step = ActiveStep;
  if (!step) co_return;
  Tweens::Kill(DialogueTextParent);
  DialogueText->SetContent("");
  DialogueTextParent->Place().SetPosition(position);
  DialogueTextParent->Place().SetLocalScale(0);
  DialogueTextParent->SetActive(true);
  TutorialDialogueCharacter->Loop("ANIMATION");
  if (!step->CharIntro) co_await Seconds(1).Under(LifeToken());
  // Another step may have begun during the wait, or this one may be gone; its dialogue must not
  // open then.
  if (step != ActiveStep) co_return;
  const auto reveal = [this, step] {
    dialogueData_.Initialize(*step);
    RevealDialogueText();
  };
  MotionOf(AnimationItemLabel::TextBoxScaleUp).StartSingle(DialogueTextParent).OnCompleted(reveal, this);
}

void TutorialStage::HideDialogue() {
  // Comes before the early return, so that a reveal still under way finds `TextStep` at 0 and
  // gives up.
  dialogueData_ = {};
  if (!DialogueTextParent->IsSwitchedOn()) return;
  Tweens::Kill(DialogueTextParent);
  MotionOf(AnimationItemLabel::TextBoxScaleDown)
      .StartSingle(DialogueTextParent)
      .OnEnded([this] { DialogueTextParent->SetActive(false); }, DialogueTextParent);
}

// Shows one block, a letter more every 0.013 seconds. `TextStep` moves on at the start, so while
// block 0 is being revealed it is already 1. Clearing `IsRevealingText` from outside ends the loop
// early, and the whole text is shown.
Task<> TutorialStage::RevealDialogueText() {
  DialogueData& dialogue = dialogueData_;
  if (dialogue.TextStep >= dialogue.LocalizationLabels.size()) co_return;
  const std::size_t block = dialogue.TextStep++;
  dialogue.IsRevealingText = true;
  DialogueText->SetContent(Localizer::GetLocalizedString(dialogue.LocalizationLabels[block]));
  const int count = DialogueText->Letters().Count();
  for (int shown = 1; shown < count && dialogue.IsRevealingText; ++shown) {
    DialogueText->Letters().ShowFirst(shown);
    co_await Seconds(0.013).Under(LifeToken());
    if (dialogue.TextStep != block + 1) co_return;  // hidden, or at its next block already
  }
  DialogueText->Letters().ShowFirst(count);
  dialogue.IsRevealingText = false;
  if (dialogue.TextStep == dialogue.LocalizationLabels.size()) TutorialDialogueCharacter->FadeOut(0.4f);
}

// A tap first completes the letters of the current block, the next one begins the following block,
// and after the last block it completes the step. Two blocks thus take up to four taps.
void TutorialStage::ContinueDialogueText() {
  if (dialogueData_.IsRevealingText) {
    DialogueText->Letters().ShowFirst(DialogueText->Letters().Count());
    dialogueData_.IsRevealingText = false;
  } else if (dialogueData_.TextStep < dialogueData_.LocalizationLabels.size()) {
    RevealDialogueText();
  } else {
    dialogueData_.Active = false;
    if (ActiveStep) ActiveStep->CompleteStep(true, TutorialFinishTrigger::NONE);
  }
}

// The box of text and the tooltip.

void TutorialStage::SetTextBoxText(bool active, float yOffset) {
  // Without a text nothing changes, not even a box already on show. Hiding passes this check, as
  // it needs no step.
  if (active && !HasText()) return;
  if (active) TextBoxText->SetContent(Localizer::GetLocalizedString(JoinText("Tutorial", ActiveStep->Index, "Text0")));
  SetTextBoxPosition(Place().World() * defaultTextBoxPosition_.Flat() + Vec2{0, yOffset});
  TextBoxParent->SetActive(active);
}

void TutorialStage::SetTooltipText(bool active, Direction direction, float x, float y) {
  if (active && !HasText()) return;
  if (active) {
    const std::int32_t index = ActiveStep->Index;
    const bool isOfFeature = index == TutorialStep::FeatureSeen || index == TutorialStep::FeatureClicked;
    // Features share the same step numbers, so the feature's id goes in front to tell their texts
    // apart.
    const std::string feature = isOfFeature ? std::to_string(tooltipHandlerId_) : "";
    TooltipText->SetContent(Localizer::GetLocalizedString(JoinText(feature, "Tutorial", index, "Text0")));
  }
  tooltipSide_ = direction;
  // Kept in the stage's own units, so that the point moves along with the stage.
  tooltipPoint_ = Place().World().Inverse() * Vec2{x, y};
  TooltipParent->Place().SetPosition({x, y});
  TooltipParent->Place().SetLocalScale(0);
  TooltipParent->SetActive(active);
}

void TutorialStage::SetTooltipActive(bool active) {
  Tweens::Kill(TooltipParent);
  TooltipParent->SetActive(active);
  if (!active) return;
  // The bubble has to take the size of its new text now, because `ArrangeTooltip` reads that size
  // on the next line.
  LayoutPass::RebuildNow(*TooltipBubble);
  ArrangeTooltip();
  MotionOf(AnimationLoopLabel::TutorialToolTipAppearLoop).StartAnim(TooltipParent);
}

/// The parent stands where the tail leaves the bubble, so that the tooltip grows out of what it speaks of.
void TutorialStage::ArrangeTooltip() {
  Rect target{tooltipPoint_.x, tooltipPoint_.y, 0, 0};
  // A lifted canvas replaces the point, and is read afresh each time, so the tooltip follows it.
  if (const Canvas* explained = TutorialHelper::LiftedCanvas()) {
    const auto corners = explained->Place().WorldCorners();
    target = InUnitsOf(Place(), corners[0].Flat(), corners[2].Flat());
  }
  const TooltipPlace place = PlaceTooltip(target, tooltipSide_, TooltipBubble->Place().Size(), Place().LocalRect());
  TooltipParent->Place().SetLocalPosition(place.Tail);
  // Relative to the parent, which stands at the tail: with the tail at (2, 1) and the bubble's
  // centre at (5, 1), the bubble goes to (3, 0).
  TooltipBubble->Place().SetLocalPosition(place.Bubble.Center() - place.Tail);
  // Turns by the side that was really chosen, which may differ from the one asked for.
  const float turn = place.Side == Direction::Left    ? 90
                     : place.Side == Direction::Right ? -90
                     : place.Side == Direction::Down  ? 180
                                                      : 0;
  TooltipTail->Place().SetLocalRotation({0, 0, turn});
}

// The arrow.

void TutorialStage::SetArrowAnimation(bool active) {
  if (active && !ActiveStep) return;
  Object& arrow = TutorialArrow->Owner();
  activeArrowSequence_.Kill();
  Tweens::Kill(arrow);
  arrow.SetActive(active);
  if (!active) return;

  const Direction direction = ActiveStep->sData->ArrowPointDirection;
  AnimationLoopLabel loop = AnimationLoopLabel::TutorialArrowLoopLeft;
  // `Right` shares the loop of `Left` and differs only in its turn.
  float turn = direction == Direction::Left ? 90 : -90;
  if (direction == Direction::Up) loop = AnimationLoopLabel::TutorialArrowLoopUp, turn = 0;
  if (direction == Direction::Down) loop = AnimationLoopLabel::TutorialArrowLoopDown, turn = 180;
  arrow.Place().SetPosition(arrowTarget_);
  arrow.Place().SetLocalRotation({0, 0, turn});
  activeArrowSequence_ = MotionOf(loop).StartAnim(arrow);
}

void TutorialStage::SetArrowTarget(Vec3 position) {
  if (!ActiveStep) return;
  // Stored before the step starts, since the arrow and the dialogue beside it are placed by it.
  arrowTarget_ = position;
  ActiveStep->StartStep();
}

// The hand.

void TutorialStage::StartHandTapAnimation(Vec3 position, std::function<void()> callback) {
  if (!ActiveStep) return;
  TutorialHand->Place().SetPosition(position);
  // With a callback the tap plays once, so that it can complete; a loop serves the case without
  // one.
  callback ? TutorialHand->Play("TAP") : TutorialHand->Loop("TAP");
  TutorialHand->Owner().SetActive(true);
  handAnimationCallback_ = std::move(callback);
}

void TutorialStage::KeepTapping(Object& target) {
  if (!ActiveStep) return;
  StartHandTapAnimation(target.Place().Position());
  tappedObject_ = target;
}

void TutorialStage::OnEvent(CommonEvents::UpdateTickSecond) {
  // The callback is taken out before it runs, so it may start another tap with a callback of its
  // own. It comes with the first tick after the animation completes, not at that very moment.
  if (handAnimationCallback_ && TutorialHand->Track().IsComplete()) std::exchange(handAnimationCallback_, nullptr)();
}

void TutorialStage::StopHandTapAnimation() {
  handAnimationCallback_ = nullptr;
  // Otherwise `OnStep` would switch the hand on again. The callback above is dropped without being
  // called.
  tappedObject_ = nullptr;
  Tweens::Kill(TutorialHand->Owner());
  TutorialHand->Owner().SetActive(false);
}

void TutorialStage::MoveHandToTarget(Vec3 position, std::function<void()> callback) {
  // Checked at each update of the movement, so the hand doesn't travel on for a step that is
  // finished or gone.
  const auto stopWithStep = [this](float) {
    if (!ActiveStep || ActiveStep->Finished) Tweens::Kill(TutorialHand->Owner());
  };
  MotionOf(AnimationItemLabel::TutorialHandMove)
      .StartSingle(TutorialHand->Owner(), position)
      .OnUpdate(stopWithStep, this)
      .OnCompleted(std::move(callback), this);
}

void TutorialStage::SetHandTargets(std::vector<Vec3> targets) {
  if (!ActiveStep) return;
  handTargets_ = std::move(targets);
  ActiveStep->StartStep();
}

}  // namespace quillon
