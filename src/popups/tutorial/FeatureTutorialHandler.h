#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "config/models/VeskTutorialConfig.h"
#include "engine/core/Task.h"
#include "events/CommonEvents.h"
#include "events/kinds/Direction.h"
#include "events/kinds/GameScreenType.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// A button of home that can explain its feature: an icon, that of the leaderboard, that of the tile sets.
class FeatureButton {
 public:
  /// From now on it tells `action` when its turn has come to be seen, and when it is tapped. It asks for that turn
  /// whenever it appears and the check says so.
  virtual void AddTutorialTriggerEvent(std::function<void(TutorialTriggerAction)> action,
                                       std::function<bool()> tooltipCheck) = 0;
  /// That of its automatic action.
  virtual std::string GetName() const = 0;
  /// The edge of the screen at which it stands.
  virtual Direction GetDirection() const = 0;

  virtual bool IsTooltipBlocked() const { return false; }
  /// An icon first shows what is new with it.
  virtual bool HasHadItsTurn() const { return true; }
  virtual bool IsDisabled() { return false; }

 protected:
  ~FeatureButton() = default;
};

/// Lets the `FeatureButton` on its object say once what it is: when the player first sees it, or first taps it, as the
/// remote configuration has it.
///
///     "FeatureTutorialHandler": { "HandlerId": "PiggyBank", "AllowedScreens": ["Main", "LevelWin"] }
class FeatureTutorialHandler : public MorvelSubscriber,
                               public IEventReceiver<CommonEvents::InitializeTutorial>,
                               public IEventReceiver<CommonEvents::TutorialCompleted> {
 public:
  FeatureID HandlerId = FeatureID::None;
  std::vector<GameScreenType> AllowedScreens;
  using Members = Fields<Field<&FeatureTutorialHandler::HandlerId>, Field<&FeatureTutorialHandler::AllowedScreens>>;

  /// The tap has started a step which the feature's popup is to show. The button clears this when it opens the popup.
  bool WaitingClickTutorial = false;

  /// In units of the world.
  void SetTooltipOffset(float x, float y) { offset_ = {x, y}; }
  bool CheckIfValidTooltip() const;
  void TriggerAction(TutorialTriggerAction trigger);
  void SetActionAsInvoked() const;

  void OnStarted() override { Connect(); }

 private:
  void OnEvent(CommonEvents::InitializeTutorial e) override;
  void OnEvent(CommonEvents::TutorialCompleted e) override;

  Task<> Connect();
  Task<> StartAfterItsTurn(TutorialTriggerAction trigger);
  bool IsScreenAllowed() const;
  bool IsScreenFree() const;

  Ref<FeatureButton> button_;
  std::optional<FeatureTutorialModel> tutorialConfig_;
  Direction direction_ = Direction::Left;
  Vec2 offset_;
};

}  // namespace quillon
