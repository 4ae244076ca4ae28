#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "data/assets/TutorialData.h"
#include "engine/core/Ref.h"
#include "engine/core/Task.h"
#include "events/kinds/TutorialFinishTrigger.h"

namespace quillon {

class TutorialController;

/// One step of the tutorial while it runs. Its class says how it shows itself.
class TutorialStep : public std::enable_shared_from_this<TutorialStep> {
 public:
  // The steps that the game really takes.
  static constexpr std::int32_t FirstLevel = 100, FeatureSeen = 101, FeatureClicked = 102, ShopInLevel = 103;

  bool Finished = false;
  bool CharIntro = false;  ///< a character introduces herself; `Index` is hers then, and there is no data
  std::int32_t Index = 0;
  std::shared_ptr<TutorialStepData> sData;

  TutorialStep(TutorialController& controller, std::shared_ptr<TutorialStepData> stepData);
  TutorialStep(TutorialController& controller, std::int32_t characterIndex, std::int32_t numberOfTextBlocks);
  virtual ~TutorialStep() = default;

  std::int32_t NumberOfTextBlocks() const { return sData ? sData->NumberOfTextBlocks : numberOfTextBlocks_; }

  /// Answers itself, with the game now in its tutorial state; or none, if it is done or not yet due.
  std::shared_ptr<TutorialStep> InitializeTutorialStepIfReady();
  virtual void StartStep() = 0;
  /// Takes it off the screen. A finished one is recorded and over; any other goes on unseen.
  void CompleteStep(bool setFinished, TutorialFinishTrigger finishTrigger);
  /// It is over without having been seen to its end, and may come again.
  void Abandon();

 protected:
  /// Gives input back, and shows the dim as the step's data wants it.
  void OpenStage(bool forward = false) const;
  virtual std::int32_t HandlerIdOr(std::int32_t otherwise) const { return otherwise; }
  virtual bool IsShown() const { return true; }

  Ref<TutorialController> tController;

 private:
  bool IsReady() const;
  void CompleteCharStep();
  void SetBackgroundAfterwards() const;

  std::int32_t numberOfTextBlocks_ = 0;
};

/// Shows nothing itself; whoever hears of it does.
class EmptyTutorialStep final : public TutorialStep {
 public:
  using TutorialStep::TutorialStep;
  void StartStep() override {}

 private:
  bool IsShown() const override { return false; }
};

// Nobody takes a step of the next five kinds today.

/// The guide says something.
class TutorialStepWithDialogue final : public TutorialStep {
 public:
  using TutorialStep::TutorialStep;
  void StartStep() override;
};

/// The guide says something, and an arrow points at it.
class TutorialStepWithDialogueArrow final : public TutorialStep {
 public:
  using TutorialStep::TutorialStep;
  void StartStep() override;
};

/// A box with a text.
class TutorialStepWithTextBox final : public TutorialStep {
 public:
  using TutorialStep::TutorialStep;
  void StartStep() override;
};

/// A box with a text, and an arrow that points at what it speaks of.
class TutorialStepWithTextBoxArrow final : public TutorialStep {
 public:
  using TutorialStep::TutorialStep;
  void StartStep() override;
};

/// A hand taps on the controller's targets: on the first again and again, or on one after the other.
class TutorialStepWithTextBoxHand final : public TutorialStep {
 public:
  using TutorialStep::TutorialStep;
  void StartStep() override;

  void MovingTap();
  void LoopingTap();
  void RestartHandAnimationWithDelay();

 private:
  std::weak_ptr<TutorialStepWithTextBoxHand> Weak();
  void TapAndMoveOn(std::size_t target);
  static Task<> TapSoon(std::weak_ptr<TutorialStepWithTextBoxHand> step);

  std::vector<Vec3> handTargets_;
  bool movingTap_ = false;
};

/// A bubble beside a feature's button.
class TutorialStepWithTooltip final : public TutorialStep {
 public:
  TutorialStepWithTooltip(TutorialController& controller, std::shared_ptr<TutorialStepData> stepData,
                          Direction direction, std::int32_t handlerId)
      : TutorialStep(controller, std::move(stepData)), Side(direction), HandlerId(handlerId) {}
  void StartStep() override;

  Direction Side;  ///< nobody reads it
  std::int32_t HandlerId;

 private:
  std::int32_t HandlerIdOr(std::int32_t) const override { return HandlerId; }
};

}  // namespace quillon
