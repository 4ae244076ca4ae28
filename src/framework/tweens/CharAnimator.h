#pragma once
#include <vector>

#include "engine/draw/animation/Animated.h"
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"

namespace quillon {

/// Moves single letters of the text on the same object. What it is told of a letter holds for whatever the text says
/// there later.
class CharAnimator : public Component, public Animated {
 public:
  /// How a letter differs from how the text would show it.
  struct Look {
    Vec2 Scale{1, 1};
    Vec2 Offset;
    float Turn = 0;  ///< degrees, counter-clockwise
    float Alpha = 1;
  };

  /// To be read or changed. Letters are counted as they are read, spaces included.
  Look& At(int index);
  Tween Scale(int index, Vec2 to, float duration);
  Tween ScaleX(int index, float to, float duration) { return ScaleSide(index, &Vec2::x, to, duration); }
  Tween ScaleY(int index, float to, float duration) { return ScaleSide(index, &Vec2::y, to, duration); }

  void Animate() override;

 private:
  Tween ScaleSide(int index, float Vec2::* side, float to, float duration);

  std::vector<Look> looks_;
};

}  // namespace quillon
