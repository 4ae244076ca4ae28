#pragma once
#include <functional>
#include <vector>

#include "engine/scene/References.h"
#include "engine/tween/Sequence.h"

namespace quillon {

/// The way of something that flies across a popup.
struct UIPath {
  std::vector<Vec2> WayPoints;  ///< on the way, seen from where it lands
  float Duration = 1;           ///< a speed, in units of the world a second
  float Delay = 0;
  quillon::Ease Ease = quillon::Ease::Linear;
  using Members =
      Fields<Field<&UIPath::WayPoints>, Field<&UIPath::Duration>, Field<&UIPath::Delay>, Field<&UIPath::Ease>>;
};

/// One star of a task's price, on its way from the counter to the task's button. It is only seen to be spent.
class AnimatedTaskStar : public Component {
 public:
  quillon::UIPath UIPath;
  Ref<Object> Particle;  ///< an effect where it lands
  using Members = Fields<Field<&AnimatedTaskStar::UIPath>, Field<&AnimatedTaskStar::Particle>>;

  struct Flight {
    Ref<Object> Counter;
    Ref<Object> Button;
    std::function<void()> Landed;
  };
  void Initialize(const Flight& flight);

 private:
  void TakeOff(Ref<Object> counter);
  void Land(const std::function<void()>& landed);

  Sequence sequence_;
};

}  // namespace quillon
