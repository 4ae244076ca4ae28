#pragma once
#include <functional>

#include "engine/core/ClassState.h"
#include "engine/ui/Image.h"
#include "framework/tweens/AnimationLoop.h"

namespace quillon {

/// The line with a lock across the track, where the player stands. When phases are completed it leaves its row, and
/// comes in on another.
class SeasonPassPhaseDividerController : public Component {
 public:
  static constexpr float VERTICAL_LINE_DURATION = 0.5f;
  /// The line is on its way, so rows don't show their own.
  static inline ClassState<bool> LockObjectBlockForAnimation;

  Ref<Image> PhaseDividerLeft, PhaseDividerRight;
  Ref<Object> PhaseDividerLockIconParent, LockParticle;
  Asset<AnimationLoop> LockParentDisappearLoop, LockParentAppearLoop;
  using Self = SeasonPassPhaseDividerController;
  using Members =
      Fields<Field<&Self::PhaseDividerLeft>, Field<&Self::PhaseDividerRight>, Field<&Self::PhaseDividerLockIconParent>,
             Field<&Self::LockParticle>, Field<&Self::LockParentDisappearLoop>, Field<&Self::LockParentAppearLoop>>;

  void Arrange(bool isCurrentPhase, SpriteRef sprite);
  // Both end with the lock's motion.
  Tween Disappear();
  Tween Appear();
  /// For a row that has left the view.
  void Reset();

 private:
  void SetFill(float fill) { PhaseDividerLeft->FillAmount = PhaseDividerRight->FillAmount = fill; }

  Sequence line_, lock_;
  bool isAnimating_ = false;
  bool lockAnimDisappeared_ = false;
};

}  // namespace quillon
