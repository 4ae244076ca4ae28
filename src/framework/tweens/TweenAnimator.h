#pragma once
#include "engine/core/Fields.h"
#include "engine/scene/Component.h"
#include "engine/tween/Tweens.h"

namespace quillon {

/// Moves its object as it is told, again and again. Each way is a new tween.
class TweenAnimator : public Component {
 public:
  float Delay = 0;
  float Duration = 1;
  Vec3 EndValue;              ///< a place in the world
  bool IsSpeedBased = false;  ///< the duration is a speed
  quillon::Ease Ease = quillon::Ease::OutQuad;
  using Members = Fields<Field<&TweenAnimator::Delay>, Field<&TweenAnimator::Duration>, Field<&TweenAnimator::EndValue>,
                         Field<&TweenAnimator::IsSpeedBased>, Field<&TweenAnimator::Ease>>;

  /// As long as one is on its way, it goes on, unless another is to take its place.
  Tween CreateTween(bool regenerateIfExists, bool andPlay);

 private:
  Tween tween_;
};

}  // namespace quillon
