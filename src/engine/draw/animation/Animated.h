#pragma once

namespace quillon {

/// Components that move by themselves while they can be seen: skeletons, particles, flip-book pictures. They are moved
/// after all tweens, and read the clocks in `Time`.
class Animated {
 public:
  virtual void Animate() = 0;

 protected:
  ~Animated() = default;
};

}  // namespace quillon
