#pragma once
#include <functional>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"
#include "engine/draw/HasColor.h"
#include "engine/tween/HasValue.h"
#include "engine/tween/Tween.h"

namespace quillon {

class Object;

/// How something shakes.
struct Shaking {
  int Vibrations = 10;    ///< a second
  float Randomness = 90;  ///< 0 swings evenly; 180 makes some swings next to nothing
  bool IsCalming = true;  ///< weaker and weaker
};

/// Makes tweens and moves them.
///
///     Tweens::Move(coin, counter.Position(), 0.4f).Ease(Ease::InBack).OnCompleted([coin] { coin->Destroy(); });
///
/// They move once a frame in the order in which they were made; of two on one value the later wins. Scaled time counts
/// unless a tween asks for real time. Whatever a callback throws is logged, and the next tween goes on.
class Tweens {
 public:
  // Places, in the world.
  static Tween Move(Ref<Object> object, Vec3 to, float duration);
  static Tween MoveX(Ref<Object> object, float to, float duration);
  static Tween MoveY(Ref<Object> object, float to, float duration);
  /// In arcs as high as `power`; a negative one hangs below.
  static Tween Jump(Ref<Object> object, Vec3 to, float power, int count, float duration);
  /// From where it is, straight from point to point, at an even speed.
  static Tween Path(Ref<Object> object, std::vector<Vec3> points, float duration);

  // Places beside the parent.
  static Tween LocalMove(Ref<Object> object, Vec3 to, float duration);
  static Tween LocalMoveX(Ref<Object> object, float to, float duration);
  static Tween LocalMoveY(Ref<Object> object, float to, float duration);
  /// Several of these, and other tweens, add up instead of overruling each other.
  static Tween BlendLocalMove(Ref<Object> object, Vec3 by, float duration);
  static Tween ShakePosition(Ref<Object> object, Vec3 strength, float duration, Shaking shaking = {});

  // Rectangles.
  static Tween AnchoredMove(Ref<Object> object, Vec2 to, float duration);
  static Tween AnchoredMoveX(Ref<Object> object, float to, float duration);
  static Tween AnchoredMoveY(Ref<Object> object, float to, float duration);

  // Scale.
  static Tween Scale(Ref<Object> object, Vec3 to, float duration);
  static Tween Scale(Ref<Object> object, float to, float duration);
  static Tween ScaleX(Ref<Object> object, float to, float duration);
  static Tween ScaleY(Ref<Object> object, float to, float duration);
  static Tween BlendScale(Ref<Object> object, Vec3 by, float duration);
  /// Swings out by `by` and back, like on a spring, `vibrations` times a second but at least once. Elasticity says how
  /// far it swings beyond the start, from 0 to 1.
  static Tween PunchScale(Ref<Object> object, Vec3 by, float duration, int vibrations = 10, float elasticity = 1);
  static Tween ShakeScale(Ref<Object> object, Vec3 strength, float duration, Shaking shaking = {});

  // The turn beside the parent, in degrees.
  /// The shortest way round; a relative one goes all the way.
  static Tween Rotate(Ref<Object> object, Vec3 to, float duration);
  /// All the way, several turns too.
  static Tween Spin(Ref<Object> object, Vec3 to, float duration);
  static Tween PunchRotation(Ref<Object> object, Vec3 by, float duration, int vibrations = 10, float elasticity = 1);

  // Looks and values.
  static Tween Tint(Ref<HasColor> thing, Color to, float duration);
  static Tween Fade(Ref<HasColor> thing, float alpha, float duration);
  static Tween Value(Ref<HasValue> thing, float to, float duration);
  /// Any number: `show` is told each new one, for as long as the owner lives.
  static Tween Number(Ref<Mortal> owner, float from, float to, float duration, std::function<void(float)> show);

  // All tweens on an object, those on its components included, or on one component alone.
  static void Kill(Ref<Mortal> target);
  /// Calls nothing: for objects that go back to a pool.
  static void KillSilently(Ref<Mortal> target);
  static void Pause(Ref<Mortal> target);
  static void Resume(Ref<Mortal> target);
  /// Does any of them play?
  static bool IsTweening(Ref<Mortal> target);

  static void PauseAll();
  static void RestartAll();

  // For the frame loop.
  static void Update();
  /// Kills the tweens of all that died in this frame.
  static void EndFrame();
  /// Forgets all tweens, at the end of a run.
  static void Clear();
};

}  // namespace quillon
