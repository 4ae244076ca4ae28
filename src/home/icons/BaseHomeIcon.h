#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/Task.h"
#include "engine/scene/References.h"
#include "engine/ui/Text.h"
#include "events/MetaEvents.h"
#include "events/kinds/Direction.h"
#include "framework/core/MorvelSubscriber.h"
#include "home/icons/TutorialTrigger.h"
#include "popups/tutorial/FeatureTutorialHandler.h"

namespace quillon {

class BaseHomeIconOuter;

/// How an icon's turn has ended. After a pause the icon, or what it has opened, raises
/// `MetaEvents::ContinueHomeIconInitSequence`. No icon of this game pauses.
enum class IconInitResponse : std::int32_t { Continue, ContinueTokenAnimated, Pause, PauseTokenAnimated };

/// What an icon is told when its turn comes.
struct IconTurn {
  bool InitialLoad = false;          ///< home is shown for the first time
  bool OtherTokensAnimated = false;  ///< something flew into an icon before this one
  bool LevelLose = false;
};

/// The part of a home icon that the player sees and taps.
class BaseHomeIconInner : public MorvelSubscriber {
 public:
  Ref<BaseHomeIconOuter> OuterParent;
  std::string IconName;  ///< for analytics and the queue of tooltips

  void Initialize(BaseHomeIconOuter& outer);
  /// Fills in `IconName`.
  virtual void SetName() = 0;

  void EnableIcon();
  void DisableIcon();

  /// The tap. An override does this first, then opens its popup.
  virtual void ClickActionIcon();
  using Actions = Methods<Method<&BaseHomeIconInner::ClickActionIcon>>;

  /// For the feature's tutorial: `action` hears of taps, and of the icon's turn in the queue of tooltips, which it
  /// joins whenever it is shown and `tooltipCheck` agrees.
  virtual void AddOnEnableEvent(std::function<void(TutorialTriggerAction)> action, std::function<bool()> tooltipCheck);

  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  void InsetTooltipToQueue();

  TutorialTrigger tutorial_;
};

/// The part of a home icon that is always there. It takes a place in a column at the side while the icon is shown, and
/// gets one turn each time the player comes home: to show what was earned, or to open a popup.
///
///     { "name": "GiftIcon", "layout": "HomeIcon", "GiftIconOuter": { "InnerParent": "Inner", "InitOrder": 10 },
///       "children": [ { "name": "Inner", "GiftIconInner": {},
///                       "MorvelButton": { "ClickAction": "GiftIconInner.ClickActionIcon" } } ] }
class BaseHomeIconOuter : public MorvelSubscriber,
                          public FeatureButton,
                          public IEventReceiver<MetaEvents::MetaPageEnabled> {
 public:
  std::int32_t InitOrder = 0;  ///< the lower comes first, in its column and in the turns
  std::int32_t Order = 0;      ///< among equals, the higher; but of tooltips the lower comes first
  bool BlockTooltip = false;
  Ref<BaseHomeIconInner> InnerParent;
  quillon::Direction Direction = quillon::Direction::Left;  ///< any but `Left` and `Right` stays where it was put
  /// No icon has one.
  Ref<Text> DummyText;

  using Members = Fields<Field<&BaseHomeIconOuter::InitOrder>, Field<&BaseHomeIconOuter::Order>,
                         Field<&BaseHomeIconOuter::BlockTooltip>, Field<&BaseHomeIconOuter::InnerParent>,
                         Field<&BaseHomeIconOuter::Direction>, Field<&BaseHomeIconOuter::DummyText>>;

  /// It has had its turn. A turn that does something sets this before its first wait.
  bool InitActionInvoked = false;
  virtual Task<IconInitResponse> InitAction(IconTurn turn) = 0;
  /// As when the player comes home.
  void ExpectTurn() { InitActionInvoked = isReported_ = false; }

  bool IsDisabled() override { return disabled_; }
  virtual void Disable();
  virtual void Enable();
  /// An icon for which its column has no place isn't seen, and gets no turn, until another one goes.
  void SetWaiting(bool isWaiting);
  bool IsWaiting() const { return isWaiting_; }

  std::string GetName() const override { return InnerParent ? InnerParent->IconName : ""; }
  void AttachToGrid(Object& grid);
  void AddTutorialTriggerEvent(std::function<void(TutorialTriggerAction)> action,
                               std::function<bool()> tooltipCheck) override;
  quillon::Direction GetDirection() const override { return Direction; }
  bool IsTooltipBlocked() const override { return BlockTooltip; }
  bool HasHadItsTurn() const override { return InitActionInvoked; }
  /// Once until the next turn is expected. After a loss the turns go round twice.
  void SendShownEvent();

  void OnCreated() override;
  void OnEnabled() override;
  void OnStarted() override;

 protected:
  /// The player has come home from a level.
  void OnEvent(MetaEvents::MetaPageEnabled) override {}

 private:
  Task<> InitializeAsync();

  bool disabled_ = false;
  bool isWaiting_ = false;
  bool isReported_ = false;
};

/// Tells analytics that the player sees an icon at home.
void ReportIconShown(const std::string& name);

}  // namespace quillon
