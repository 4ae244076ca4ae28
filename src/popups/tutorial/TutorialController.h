#pragma once
#include <map>
#include <set>

#include "engine/scene/Assets.h"
#include "events/GameplayEvents.h"
#include "events/MetaEvents.h"
#include "events/kinds/TutorialTriggerAction.h"
#include "popups/tutorial/TutorialStage.h"

namespace quillon {

/// Leads the player through what is new, one step at a time. It decides whether a step may start, and announces it, so
/// that the part of the screen which it is about can get ready and call `StartWaitingStep`. A step that the player has
/// finished is recorded, and never comes again.
///
///     TutorialController::Instance()->StartStep(TutorialStep::ShopInLevel);
class TutorialController : public TutorialStage,
                           public IEventReceiver<CommonEvents::EntitiesLoaded>,
                           public IEventReceiver<CommonEvents::TutorialCompleted>,
                           public IEventReceiver<CommonEvents::DismissBasePopup>,
                           public IEventReceiver<GameplayEvents::TileCollected>,
                           public IEventReceiver<GameplayEvents::InitializeGameplay>,
                           public IEventReceiver<GameplayEvents::ResetGameplay> {
 public:
  enum class StepKind : std::uint8_t { Dialogue, DialogueArrow, TextBoxHand, TextBoxArrow, TextBox, Tooltip, Empty };

  Asset<quillon::TutorialGeneralData> TutorialGeneralData;
  using Members = Fields<TutorialStage::Members, Field<&TutorialController::TutorialGeneralData>>;

  /// How each step shows itself. One that isn't listed can't start.
  std::map<std::int32_t, StepKind> StepKinds{{0, StepKind::Dialogue},
                                             {TutorialStep::FirstLevel, StepKind::Empty},
                                             {TutorialStep::FeatureSeen, StepKind::Tooltip},
                                             {TutorialStep::FeatureClicked, StepKind::Tooltip},
                                             {TutorialStep::ShopInLevel, StepKind::Tooltip}};
  /// Steps that only make sense together: whoever has left in their middle does them all again. There are none
  /// in this game.
  std::vector<std::vector<std::int32_t>> ConnectedSteps;

  /// That of the scene's popup manager; none if it has none.
  static TutorialController* Instance();

  // What is due.
  std::shared_ptr<TutorialStepData> GetStepData(std::int32_t step) const;
  static bool IsStepCompleted(std::int32_t step);
  bool LevelAllowsStep(std::int32_t step, std::int32_t level) const;
  bool IsRunning(std::int32_t step) const { return ActiveStep && ActiveStep->Index == step; }
  std::int32_t GetWaitingChainRedoStep() const { return waitingChainRedoStep_; }

  // Starting. A step that runs is replaced.
  void StartStep(std::int32_t index);
  /// For whoever presents the step that was announced, once he is ready.
  void StartWaitingStep();

  // Nothing in this game calls these.
  bool IsTutorialStepNext(std::int32_t step) const;
  void SetBlockForStep(std::int32_t step, bool block);
  void StartCharIntro(std::int32_t index, std::int32_t numberOfTextBlocks);
  /// One step can be put off.
  void SetWaitingStep(std::int32_t step) { waitingStep_ = step; }
  bool IsWaitingStepOpened();

  // The tooltips of features. A handler's id is the `FeatureID`.
  static bool IsIndexTutorialTriggerAction(std::int32_t index);
  static bool IsFeatureTutorialSeen(std::int32_t handlerId, TutorialTriggerAction trigger);
  /// Unless another step runs, or the player has seen this one.
  void StartFeatureTriggerStep(std::int32_t handlerId, TutorialTriggerAction trigger, Direction direction);
  void EndFeatureTutorialIfActive(std::int32_t handlerId);

  // Ending.
  /// Whether a tap on the dim is the step's business, and not that of a popup.
  bool TakesBackgroundClicks() const { return ActiveStep && !IsRunning(TutorialStep::FirstLevel); }
  /// Tells whether it has ended a step that was finished already.
  bool ProcessBackgroundClick();
  /// Forgets the step, and nothing else.
  void RemoveStep();
  /// For a tooltip that can't be shown after all: the player gets his input back, and may see it another time.
  void DropTooltip();
  /// A tooltip of home ends here, or its button would stay lifted over the popup.
  void MakeWayForPopup();

  void OnCreated() override;

 private:
  void OnEvent(CommonEvents::EntitiesLoaded) override;
  void OnEvent(CommonEvents::TutorialCompleted e) override;
  void OnEvent(CommonEvents::DismissBasePopup e) override;
  void OnEvent(GameplayEvents::TileCollected e) override;
  void OnEvent(GameplayEvents::InitializeGameplay) override;
  void OnEvent(GameplayEvents::ResetGameplay) override;

  std::shared_ptr<TutorialStep> MakeStep(StepKind kind, const std::shared_ptr<TutorialStepData>& data);
  Task<> AnnounceTooltip(std::shared_ptr<TutorialStep> step);
  void MoveHandOn(const std::string& collectedKey);
  void StartStepAfterTiles(std::int32_t collectCount);
  Task<> StartStepAfterFlight(std::int32_t index);

  std::set<std::int32_t> blockedSteps_;
  std::int32_t waitingStep_ = 0;
  std::int32_t waitingChainRedoStep_ = -1;
  Direction tooltipDirection_ = Direction::Left;
};

}  // namespace quillon
