#pragma once
#include "engine/core/Task.h"
#include "events/MetaEvents.h"
#include "events/kinds/FeverType.h"
#include "features/checkpoints/EventIcons.h"
#include "features/fever/FeverClimb.h"
#include "framework/core/EventBus.h"

namespace quillon {

class FeverPanelInner;

/// Decides whether home shows a fever. It sleeps until it is fed, which nothing in the game does:
///
///     panel.Feed(FeverClimb::Now(panel.FeverType));
///     panel.Climb().Collect(score), panel.ShowWin();   // after a level
class FeverPanelOuter : public ClimbIconOuter, public IEventReceiver<MetaEvents::ContinueHomeIconInitSequence> {
 public:
  quillon::FeverType FeverType{};
  using Members = Fields<BaseHomeIconOuter::Members, Field<&FeverPanelOuter::FeverType>>;

  void Feed(FeverClimb climb);
  const FeverClimb& Climb() const { return climb_; }
  /// The points of the level that was just won fly in and fill the bar.
  Task<> ShowWin();

  void OnStep() override;

 private:
  void OnEvent(MetaEvents::ContinueHomeIconInitSequence e) override;

  FeverPanelInner& Inner() const;
  bool IsFed() const { return climb_.Config && climb_.Entity; }
  bool IsAllowed() const;
  void ShowClimb() override;
  void CheckClaims() override;

  FeverClimb climb_;
};

}  // namespace quillon
