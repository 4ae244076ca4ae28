#pragma once
#include "framework/tweens/TweenAnimation.h"

namespace quillon {

/// The settings of a `TweenAnimation`, as designers write them down once for all who move alike. Nothing in this game
/// has any.
///
///     { "AnimationType": "Scale", "Duration": 0.2, "Ease": "OutBack", "EndValue": [1.2, 1.2, 1] }
struct TweenAnimator {
  std::string Id;
  TweenAnimationType AnimationType = TweenAnimationType::Move;
  float Duration = 1;
  float Delay = 0;
  quillon::Ease Ease = quillon::Ease::OutQuad;
  bool SpeedBased = false;
  std::int32_t Loops = 1;
  Ref<Object> Target;
  Vec3 EndValue;
  using Self = TweenAnimator;
  using Members = Fields<Field<&Self::Id>, Field<&Self::AnimationType>, Field<&Self::Duration>, Field<&Self::Delay>,
                         Field<&Self::Ease>, Field<&Self::SpeedBased>, Field<&Self::Loops>, Field<&Self::Target>,
                         Field<&Self::EndValue>>;

  /// Hands all of them to an animation, which plays at once.
  Tween Play(TweenAnimation& animation) const;
};

}  // namespace quillon
