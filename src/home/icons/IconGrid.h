#pragma once

#include <vector>

#include "home/icons/BaseHomeIcon.h"

namespace quillon {

using HomeIcons = std::vector<Ref<BaseHomeIconOuter>>;

/// Gives the icons their turns, one after the other, whenever home has been shown. After the last one the player may
/// tap again, and the last popups and tooltips follow.
class HomeIconHandler : public MorvelSubscriber, public IEventReceiver<MetaEvents::ContinueHomeIconInitSequence> {
 public:
  /// A walk that has begun goes on with the icons that it began with.
  void UpdateIconList(HomeIcons icons) { iconList_ = std::move(icons); }
  /// One has its turn, or has paused the others.
  bool AreTurnsLeft() const { return turnsBegun_ > 0 || isPaused_; }

 private:
  void OnEvent(MetaEvents::ContinueHomeIconInitSequence e) override;

  Task<> InitIcons(HomeIcons icons);
  Task<IconInitResponse> GiveTurn(Ref<BaseHomeIconOuter> icon);

  HomeIcons iconList_;
  IconTurn turn_;
  int turnsBegun_ = 0;  ///< and not ended
  bool isPaused_ = false;
};

/// The two columns of icons along the sides of the main page. Icons that are shown close up from the top.
class Page3IconGridManager : public MorvelSubscriber,
                             public IEventReceiver<MetaEvents::RegisterHomeIcon>,
                             public IEventReceiver<MetaEvents::InstantiateHomeIcon>,
                             public IEventReceiver<MetaEvents::ReorderBaseIcons> {
 public:
  std::vector<Ref<Object>> GridsLeft;
  std::vector<Ref<Object>> GridsRight;
  Ref<Object> GridParentLeft;
  Ref<Object> GridParentRight;
  Ref<Object> CornerLeft;  ///< what stands below each column
  Ref<Object> CornerRight;

  using Members = Fields<Field<&Page3IconGridManager::GridsLeft>, Field<&Page3IconGridManager::GridsRight>,
                         Field<&Page3IconGridManager::GridParentLeft>, Field<&Page3IconGridManager::GridParentRight>,
                         Field<&Page3IconGridManager::CornerLeft>, Field<&Page3IconGridManager::CornerRight>>;

  void SetGrids();
  /// What they show, or open, belongs to home.
  bool AreTurnsLeft() const { return homeIconHandler_->AreTurnsLeft(); }
  /// Gives the icons another round, in which they hear of the loss.
  static void CheckLevelLose();

  void OnCreated() override;
  void OnStep() override { FitToScreen(); }

 private:
  void OnEvent(MetaEvents::RegisterHomeIcon e) override;
  void OnEvent(MetaEvents::InstantiateHomeIcon e) override;
  void OnEvent(MetaEvents::ReorderBaseIcons) override { SetGrids(); }

  void Insert(Ref<BaseHomeIconOuter> icon);
  void FitToScreen();

  Ref<HomeIconHandler> homeIconHandler_;
  HomeIcons iconList_;
  float spread_ = 0;  ///< how far each column stands from its place in the layout
};

}  // namespace quillon
