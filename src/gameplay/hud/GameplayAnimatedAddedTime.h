#pragma once
#include <cstdint>
#include <functional>

#include "engine/draw/animation/ParticleSystem.h"
#include "engine/scene/References.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Text.h"

namespace quillon {

/// "+15s": time that is added to a level's clock, and flies to it. No level has a clock today.
class GameplayAnimatedAddedTime : public Component {
 public:
  Ref<Text> AddedTimeText;
  Ref<ParticleSystem> CollideParticle;  ///< a template
  using Members =
      Fields<Field<&GameplayAnimatedAddedTime::AddedTimeText>, Field<&GameplayAnimatedAddedTime::CollideParticle>>;

  /// It destroys itself when it has arrived.
  void Initialize(std::int32_t addedSeconds, Vec3 target, std::function<void()> callback);

  void OnDestroyed() override { timeTween_.Kill(); }

 private:
  Tween timeTween_;
};

}  // namespace quillon
