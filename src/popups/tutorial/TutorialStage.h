#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/draw/animation/SkeletonView.h"
#include "engine/tween/Sequence.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "events/CommonEvents.h"
#include "framework/core/MorvelSubscriber.h"
#include "popups/tutorial/TutorialStep.h"

namespace quillon {

/// What the steps of the tutorial show themselves with: the dim of the popups, a dialogue with a character beside it, a
/// box of text, a tooltip, an arrow and a hand. Places are in the world.
class TutorialStage : public MorvelSubscriber, public IEventReceiver<CommonEvents::UpdateTickSecond> {
 public:
  Ref<Image> PopupBg;
  Ref<Object> ExtraBg;
  Ref<Image> TutorialArrow;
  Ref<SkeletonView> TutorialHand;
  Ref<SkeletonView> TutorialDialogueCharacter;
  Ref<Object> DialogueTextParent, TextBoxParent, TooltipParent;
  Ref<Text> DialogueText, TextBoxText, TooltipText;
  Ref<Object> TooltipBubble, TooltipTail;
  using Members =
      Fields<Field<&TutorialStage::PopupBg>, Field<&TutorialStage::ExtraBg>, Field<&TutorialStage::TutorialArrow>,
             Field<&TutorialStage::TutorialHand>, Field<&TutorialStage::TutorialDialogueCharacter>,
             Field<&TutorialStage::DialogueTextParent>, Field<&TutorialStage::TextBoxParent>,
             Field<&TutorialStage::TooltipParent>, Field<&TutorialStage::DialogueText>,
             Field<&TutorialStage::TextBoxText>, Field<&TutorialStage::TooltipText>,
             Field<&TutorialStage::TooltipBubble>, Field<&TutorialStage::TooltipTail>>;

  /// The step now running; none when there is none.
  std::shared_ptr<TutorialStep> ActiveStep;

  // The dim.
  struct Background {
    float Alpha = 0;
    bool DisableBackground = false;  ///< it swallows taps
    bool Forward = false;            ///< in front of the popups
  };
  void SetBackground(Background background);
  void DisableBackground();
  void SetExtraBackground(bool active) { ExtraBg->SetActive(active); }

  // The dialogue. Its texts come letter by letter, a block for each tap. No step today has a dialogue, the box of
  // text or the arrow.
  void SetDialogueText();
  /// Beside the arrow.
  void SetDialogueText(Vec2 offset, Direction direction);
  void HideDialogue();
  void ContinueDialogueText();

  // The box of text.
  void SetTextBoxText(bool active, float yOffset);
  void SetTextBoxPosition(Vec3 position) { TextBoxParent->Place().SetPosition(position); }

  // The tooltip. It stands on that side of the point, or of the canvas that `TutorialHelper` has lifted, which it then
  // follows; on another side where the screen is too small.
  void SetTooltipText(bool active, Direction direction, float x, float y);
  void SetTooltipActive(bool active);

  // The arrow.
  void SetArrowAnimation(bool active);
  /// Starts the step that waited for it. Nothing in this game calls it.
  void SetArrowTarget(Vec3 position);

  // The hand. Without a callback it taps for ever.
  void StartHandTapAnimation(Vec3 position, std::function<void()> callback = nullptr);
  /// For ever, wherever the target goes.
  void KeepTapping(Object& target);
  void StopHandTapAnimation();
  void MoveHandToTarget(Vec3 position, std::function<void()> callback);
  /// Starts the step that waited for them. Nothing in this game calls it.
  void SetHandTargets(std::vector<Vec3> targets);
  std::vector<Vec3>& GetHandTargets() { return handTargets_; }

  /// Hides all but the dim.
  void ClearStage();

  void OnStarted() override;
  void OnStep() override;

 protected:
  bool IsDialogueActive() const { return dialogueData_.Active; }

  std::int32_t tooltipHandlerId_ = -1;  ///< the feature whose tooltip it is

 private:
  struct DialogueData {
    std::vector<std::string> LocalizationLabels;  ///< one for each block
    std::size_t TextStep = 0;
    bool IsRevealingText = false;
    bool Active = false;
    void Initialize(const TutorialStep& step);
  };

  void OnEvent(CommonEvents::UpdateTickSecond) override;
  bool HasText() const { return ActiveStep && ActiveStep->NumberOfTextBlocks() > 0; }
  Task<> ShowDialogue(Vec3 position);
  Task<> RevealDialogueText();
  void ArrangeTooltip();

  DialogueData dialogueData_;
  Vec3 defaultDialoguePosition_, defaultTextBoxPosition_;  ///< on the stage, which goes with the camera
  Direction tooltipSide_ = Direction::Left;
  Vec2 tooltipPoint_;
  Vec3 arrowTarget_;
  Sequence activeArrowSequence_;
  std::vector<Vec3> handTargets_;
  Ref<Object> tappedObject_;
  std::function<void()> handAnimationCallback_;  ///< while a single tap plays
};

}  // namespace quillon
