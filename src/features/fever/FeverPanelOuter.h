#pragma once
#include "engine/core/Task.h"
#include "events/MetaEvents.h"
#include "events/kinds/FeverType.h"
#include "features/checkpoints/EventIcons.h"
#include "features/fever/FeverClimb.h"
#include "framework/core/EventBus.h"

namespace quillon {

class FeverPanelInner;

/// Decides whether home shows a fever, and begins a new climb with each window. It sleeps until it is fed, which
/// nothing in the game does:
///
///     panel.Feed(FeverClimb::Now(panel.FeverType));
///     panel.Climb().Collect(score), panel.ShowWin();   // after a level
class FeverPanelOuter : public ClimbIconOuter,
                        public IEventReceiver<MetaEvents::SetUIElementTransition>,
                        public IEventReceiver<MetaEvents::ContinueHomeIconInitSequence> {
 public:
  quillon::FeverType FeverType{};
  using Members = Fields<BaseHomeIconOuter::Members, Field<&FeverPanelOuter::FeverType>>;

  void Feed(FeverClimb climb) { climb_ = std::move(climb); }
  const FeverClimb& Climb() const { return climb_; }
  /// The points of the level that was just won fly in and fill the bar.
  Task<> ShowWin();

  void Enable() override;
  /// One that has come to its end stays, and says so.
  void Disable() override;

  void OnCreated() override;
  void OnStep() override;

 private:
  void OnEvent(MetaEvents::SetUIElementTransition e) override;
  void OnEvent(MetaEvents::ContinueHomeIconInitSequence e) override;

  FeverPanelInner& Inner() const;
  bool IsFed() const { return climb_.Config && climb_.Entity; }
  bool StartClimbIfNew() override;
  void CheckClaims() override;

  FeverClimb climb_;
  bool hidden_ = false;  ///< slid out with the rest of home
  float defaultY_ = 0;
};

}  // namespace quillon
