/*
 * Turns an animation step into a running tween. Both ways in, alone or within a sequence, go
 * through Start, which remembers the target for Pause and Kill and leaves the actual movement to
 * the Build of the derived class.
 */
#include "framework/tweens/AnimationItem.h"

#include <cmath>

#include "engine/draw/View.h"
#include "engine/tween/Tweens.h"

namespace quillon {

/// The way to a point, measured by the point's height above the lower edge of the screen.
static float DistanceRatio(const AnimationTargets& targets) {
  if (!targets.Moved || !targets.Distance) return 1;
  Vec3 from = targets.Moved->Place().Position(), to = *targets.Distance;
  float height = std::abs(to.y - View::Visible().y);
  return height > 0 ? std::hypot(from.x - to.x, from.y - to.y) / height : 1;
}

Tween AnimationItem::Start(const AnimationTargets& targets) {
  Ref<Mortal> target = TargetOf(targets);
  if (!target) return {};
  target_ = target;
  // With a height of 4 and a way of 6 the ratio is 1.5: a duration of 0.4 becomes 0.6, and a delay
  // of 0.2 becomes 0.3.
  float ratio = IsDurationDynamic ? DistanceRatio(targets) : 1;
  Tween tween = Build(targets, Duration * ratio).Ease(Ease);
  return IgnoreDelay ? tween : tween.Delay(Delay * ratio);
}

Tween AnimationItem::StartSingle(Ref<Object> transform, std::optional<Vec3> target) {
  return Start({.Moved = transform, .Point = target.value_or(Vec3()), .Distance = target});
}

void AnimationItem::StartAnim(const AnimationTargets& targets, const Sequence& sequence) {
  Tween step = Start(targets);
  // Start returns an empty tween when the target is missing.
  if (step.IsActive()) Join ? sequence.Join(step) : sequence.Append(step);
}

void AnimationItem::Pause() const { Tweens::Pause(target_); }
void AnimationItem::Kill() const { Tweens::Kill(target_); }

}  // namespace quillon
