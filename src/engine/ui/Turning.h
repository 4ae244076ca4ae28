#pragma once
#include "engine/core/Fields.h"
#include "engine/draw/animation/Animated.h"
#include "engine/scene/Component.h"

namespace quillon {

/// Turns its object without end, whatever the time scale: the ring that is seen while something loads, the rays behind
/// a reward.
class Turning : public Component, public Animated {
 public:
  float DegreesPerSecond = -300;  ///< clockwise below 0
  using Members = Fields<Field<&Turning::DegreesPerSecond>>;

  void Animate() override;
};

}  // namespace quillon
