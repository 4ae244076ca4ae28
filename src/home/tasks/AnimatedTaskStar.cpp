/*
 * Flies one star from the counter over the path's points to the button. Taking off lowers the
 * counter and starts the star's own loop; landing tells the caller, leaves the effect and destroys
 * the star.
 */
#include "home/tasks/AnimatedTaskStar.h"

#include "data/Game.h"
#include "data/assets/Motions.h"
#include "engine/scene/Instantiate.h"
#include "engine/tween/Tweens.h"
#include "events/CommonEvents.h"
#include "home/episodes/EpisodeRules.h"
#include "rewards/AnimationHelper.h"
#include "rewards/flights/Landing.h"

namespace quillon {

void AnimatedTaskStar::Initialize(const Flight& flight) {
  Place().SetPosition(flight.Counter->Place().Position());
  std::vector<Vec3> way;
  for (Vec2 point : UIPath.WayPoints) {
    // Points are offsets from the button in its parent's space: a button at (100, 50) and a point
    // (-20, 30) give (80, 80), which is then turned into world coordinates.
    const Vec2 inWorld =
        flight.Button->Parent()->Place().World() * (flight.Button->Place().LocalPosition().Flat() + point);
    way.push_back({inWorld.x, inWorld.y, 0});
  }
  way.push_back(flight.Button->Place().Position());
  Tweens::Path(&Owner(), way, UIPath.Duration)
      .SpeedBased()
      .Delay(UIPath.Delay)
      .Ease(UIPath.Ease)
      .OnStarted([this, counter = flight.Counter] { TakeOff(counter); }, this)
      .OnCompleted([this, landed = flight.Landed] { Land(landed); }, this);
}

void AnimatedTaskStar::TakeOff(Ref<Object> counter) {
  PlaySound(Sounds::TaskStarAppear);
  // Sent when the flight starts, after the delay, so the counter drops as its star leaves.
  EventBus<CommonEvents::StarUpdated>::Raise({.Stars = -1, .Increment = true});
  AnimationHelper::AnimateTarget(counter);
  sequence_ = MotionOf(AnimationLoopLabel::MetaTaskStarLoop).StartAnim(Owner());
}

void AnimatedTaskStar::Land(const std::function<void()>& landed) {
  landed();
  if (Particle) Instantiate(*Particle, Owner().Parent(), Place().Position() + Vec3{0.1f, 0, 0});
  PlaySound(Sounds::TaskCollide);
  PlayHaptic(Haptic::StarCollide);
  sequence_.Kill();
  Owner().Destroy();
}

}  // namespace quillon
