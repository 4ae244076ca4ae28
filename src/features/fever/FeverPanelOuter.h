#pragma once
#include "engine/core/Task.h"
#include "events/MetaEvents.h"
#include "events/kinds/FeverType.h"
#include "features/fever/FeverClimb.h"
#include "framework/core/EventBus.h"
#include "home/icons/BaseHomeIcon.h"

namespace quillon {

class FeverPanelInner;

/// Decides whether home shows a fever, and begins a new climb with each window. It sleeps until it is fed, which
/// nothing in the game does:
///
///     panel.Feed(FeverClimb::Now(panel.FeverType));
///     panel.Climb().Collect(score), panel.ShowWin();   // after a level
class FeverPanelOuter : public BaseHomeIconOuter,
                        public IEventReceiver<MetaEvents::CheckLadderNotification>,
                        public IEventReceiver<MetaEvents::LadderOfFameChestScreenDismissed>,
                        public IEventReceiver<MetaEvents::LadderOfFameRewardScreenDismissed>,
                        public IEventReceiver<MetaEvents::SetUIElementTransition>,
                        public IEventReceiver<MetaEvents::ContinueHomeIconInitSequence> {
 public:
  quillon::FeverType FeverType{};
  using Members = Fields<BaseHomeIconOuter::Members, Field<&FeverPanelOuter::FeverType>>;

  void Feed(FeverClimb climb) { climb_ = std::move(climb); }
  const FeverClimb& Climb() const { return climb_; }
  /// The points of the level that was just won fly in and fill the bar.
  Task<> ShowWin();

  Task<IconInitResponse> InitAction(IconTurn) override { co_return IconInitResponse::Continue; }
  void Enable() override;
  /// One that has come to its end stays, and says so.
  void Disable() override;

  void OnCreated() override;
  void OnStep() override;

 private:
  void OnEvent(MetaEvents::MetaPageEnabled) override {}
  void OnEvent(MetaEvents::CheckLadderNotification) override { CheckClaims(); }
  void OnEvent(MetaEvents::LadderOfFameChestScreenDismissed) override { CheckClaims(); }
  void OnEvent(MetaEvents::LadderOfFameRewardScreenDismissed) override { CheckClaims(); }
  void OnEvent(MetaEvents::SetUIElementTransition e) override;
  void OnEvent(MetaEvents::ContinueHomeIconInitSequence e) override;

  FeverPanelInner& Inner() const;
  bool IsFed() const { return climb_.Config && climb_.Entity; }
  bool IsNewWindow() const { return climb_.StartMs > climb_.Entity->CurrentStartDateMs; }
  void MoveOnToNextWindow();
  void CheckClaims();

  FeverClimb climb_;
  bool claimedAll_ = false;
  bool timeOut_ = false;  ///< a window has ended before the player's eyes
  bool hidden_ = false;   ///< slid out with the rest of home
  float defaultY_ = 0;
};

}  // namespace quillon
