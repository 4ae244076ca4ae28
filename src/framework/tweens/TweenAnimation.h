#pragma once
#include <string>

#include "engine/core/Fields.h"
#include "engine/scene/Component.h"
#include "engine/scene/References.h"
#include "engine/tween/Tweens.h"

namespace quillon {

/// What a `TweenAnimation` changes. A move goes to a place in the world, and a punch swings out by the end value.
enum class TweenAnimationType : std::int32_t { Move, LocalMove, Rotate, Scale, PunchScale };

/// Animates an object as it is told, again and again. Each time is a new tween. Nothing in this game moves so, but by
/// `MotionOf` and `Tweens`.
class TweenAnimation : public Component {
 public:
  std::string Id;  ///< tells it from others on the same object
  TweenAnimationType AnimationType = TweenAnimationType::Move;
  Ref<Object> Target;  ///< without one, its own object
  float Delay = 0;
  float Duration = 1;
  Vec3 EndValue;
  bool IsSpeedBased = false;  ///< the duration is a speed
  quillon::Ease Ease = quillon::Ease::OutQuad;
  std::int32_t Loops = 1;  ///< −1 goes on for ever
  using Self = TweenAnimation;
  using Members = Fields<Field<&Self::Id>, Field<&Self::AnimationType>, Field<&Self::Target>, Field<&Self::Delay>,
                         Field<&Self::Duration>, Field<&Self::EndValue>, Field<&Self::IsSpeedBased>, Field<&Self::Ease>,
                         Field<&Self::Loops>>;

  /// As long as one is on its way, it goes on, unless another is to take its place.
  Tween CreateTween(bool regenerateIfExists, bool andPlay);
  /// From where the target is now, in place of what played before.
  Tween Play() { return CreateTween(/*regenerateIfExists=*/true, /*andPlay=*/true); }

 private:
  Tween Build() const;

  Tween tween_;
};

}  // namespace quillon
