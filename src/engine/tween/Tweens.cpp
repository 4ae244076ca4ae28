/*
 * Makes tweens for objects, colours and numbers, and drives them all. The makers only fill in a
 * pooled state and return a handle, so that delays, eases and callbacks can still be set before
 * `Update` first plays it. `Update` adds the time of one frame to each outermost tween, and
 * sequences pass it on to their steps. `EndFrame` kills what has lost its target. All loops that
 * may run callbacks leave the list's members in place, and ended states are cleared only
 * afterwards.
 */
#include "engine/tween/Tweens.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Presence.h"
#include "engine/core/Time.h"
#include "engine/scene/Object.h"
#include "engine/tween/TweenPool.h"

namespace quillon {
namespace {

using Value = Motion::Value;
using Way = Motion::Way;

// The bits follow the order of `Pack`, which puts a colour's alpha fourth.
enum Axes : std::uint8_t { X = 0b0001, Y = 0b0010, Alpha = 0b1000, All = 0b1111 };

// Binds the tween even to an empty target. It then counts as an orphan: `Play` does nothing with
// it, and `EndFrame` kills it, so callers need not check their objects. A negative duration
// becomes 0.
TweenState& Make(Ref<Mortal> target, Value value, Four to, float duration, Axes axes = All) {
  TweenState& tween = TweenPool::New();
  TweenPool::Bind(tween, target);
  tween.Duration = std::max(0.f, duration);
  tween.Moves.Moved = value;
  tween.Moves.End = to;
  tween.Moves.Axes = axes;
  return tween;
}

TweenState& OfPlace(Ref<Object> object, Value value, Four to, float duration, Axes axes = All) {
  TweenState& tween = Make(object, value, to, duration, axes);
  if (object) tween.Moves.Place = &object->Place();
  return tween;
}

TweenState& OfColor(Ref<HasColor> thing, Four to, float duration, Axes axes = All) {
  // The life to follow is that of the `Mortal` behind the colour, while the colour itself is what
  // gets written. A thing that is no `Mortal` gives null here and so an orphan that never plays.
  TweenState& tween = Make(dynamic_cast<Mortal*>(thing.Get()), Value::Color, to, duration, axes);
  tween.Moves.Colored = thing.Get();
  return tween;
}

Tween Blended(TweenState& tween) {
  tween.Moves.Kind = Way::Blended;
  return Tween(tween);
}

Tween Punched(TweenState& tween, int vibrations, float elasticity) {
  tween.Moves.Kind = Way::Punch;
  tween.Moves.Ease = Ease::Linear;
  // Vibrations are meant per second: 10 over 0.25 seconds are 2.5, rounded to 3 swings. However
  // short it is, at least one remains. The duration must already be set.
  tween.Moves.Count = std::max(1, int(std::lround(vibrations * tween.Duration)));
  tween.Moves.Strength = elasticity;
  return Tween(tween);
}

Tween Shaken(TweenState& tween, Shaking shaking) {
  tween.Moves.Kind = Way::Shake;
  tween.Moves.Ease = Ease::Linear;
  // At least two swings, so 10 a second over 0.1 seconds give 2 and not 1.
  tween.Moves.Count = std::max(2, int(std::lround(shaking.Vibrations * tween.Duration)));
  tween.Moves.Strength = shaking.Randomness;
  tween.Moves.IsCalming = shaking.IsCalming;
  return Tween(tween);
}

}  // namespace

// Places, in the world.

Tween Tweens::Move(Ref<Object> object, Vec3 to, float duration) {
  return Tween(OfPlace(object, Value::Position, Pack(to), duration));
}

Tween Tweens::MoveX(Ref<Object> object, float to, float duration) {
  // `Pack` puts the number into all four places, but only x is written, so other tweens may move y
  // and z meanwhile.
  return Tween(OfPlace(object, Value::Position, Pack(to), duration, X));
}

Tween Tweens::MoveY(Ref<Object> object, float to, float duration) {
  return Tween(OfPlace(object, Value::Position, Pack(to), duration, Y));
}

Tween Tweens::Jump(Ref<Object> object, Vec3 to, float power, int count, float duration) {
  TweenState& tween = OfPlace(object, Value::Position, Pack(to), duration);
  tween.Moves.Kind = Way::Jump;
  tween.Moves.Ease = Ease::Linear;
  tween.Moves.Strength = power;
  tween.Moves.Count = std::max(1, count);
  return Tween(tween);
}

Tween Tweens::Path(Ref<Object> object, std::vector<Vec3> points, float duration) {
  // The points alone describe the way, so no end is given.
  TweenState& tween = OfPlace(object, Value::Position, Four{}, duration);
  tween.Moves.Kind = Way::Path;
  tween.Moves.Ease = Ease::Linear;
  for (Vec3 point : points) tween.Moves.Points.push_back(Pack(point));
  return Tween(tween);
}

// Places beside the parent.

Tween Tweens::LocalMove(Ref<Object> object, Vec3 to, float duration) {
  return Tween(OfPlace(object, Value::LocalPosition, Pack(to), duration));
}

Tween Tweens::LocalMoveX(Ref<Object> object, float to, float duration) {
  return Tween(OfPlace(object, Value::LocalPosition, Pack(to), duration, X));
}

Tween Tweens::LocalMoveY(Ref<Object> object, float to, float duration) {
  return Tween(OfPlace(object, Value::LocalPosition, Pack(to), duration, Y));
}

Tween Tweens::BlendLocalMove(Ref<Object> object, Vec3 by, float duration) {
  return Blended(OfPlace(object, Value::LocalPosition, Pack(by), duration));
}

Tween Tweens::ShakePosition(Ref<Object> object, Vec3 strength, float duration, Shaking shaking) {
  // The strength travels in the field for the end, where a shake keeps how far it swings.
  return Shaken(OfPlace(object, Value::LocalPosition, Pack(strength), duration), shaking);
}

// Rectangles.

Tween Tweens::AnchoredMove(Ref<Object> object, Vec2 to, float duration) {
  return Tween(OfPlace(object, Value::AnchoredPosition, Pack(to), duration));
}

Tween Tweens::AnchoredMoveX(Ref<Object> object, float to, float duration) {
  return Tween(OfPlace(object, Value::AnchoredPosition, Pack(to), duration, X));
}

Tween Tweens::AnchoredMoveY(Ref<Object> object, float to, float duration) {
  return Tween(OfPlace(object, Value::AnchoredPosition, Pack(to), duration, Y));
}

// Scale.

Tween Tweens::Scale(Ref<Object> object, Vec3 to, float duration) {
  return Tween(OfPlace(object, Value::Scale, Pack(to), duration));
}

Tween Tweens::Scale(Ref<Object> object, float to, float duration) { return Scale(object, {to, to, to}, duration); }

Tween Tweens::ScaleX(Ref<Object> object, float to, float duration) {
  return Tween(OfPlace(object, Value::Scale, Pack(to), duration, X));
}

Tween Tweens::ScaleY(Ref<Object> object, float to, float duration) {
  return Tween(OfPlace(object, Value::Scale, Pack(to), duration, Y));
}

Tween Tweens::BlendScale(Ref<Object> object, Vec3 by, float duration) {
  return Blended(OfPlace(object, Value::Scale, Pack(by), duration));
}

Tween Tweens::PunchScale(Ref<Object> object, Vec3 by, float duration, int vibrations, float elasticity) {
  return Punched(OfPlace(object, Value::Scale, Pack(by), duration), vibrations, elasticity);
}

Tween Tweens::ShakeScale(Ref<Object> object, Vec3 strength, float duration, Shaking shaking) {
  return Shaken(OfPlace(object, Value::Scale, Pack(strength), duration), shaking);
}

// The turn.

Tween Tweens::Rotate(Ref<Object> object, Vec3 to, float duration) {
  TweenState& tween = OfPlace(object, Value::Rotation, Pack(to), duration);
  tween.Moves.TakesShortestTurn = true;
  return Tween(tween);
}

Tween Tweens::Spin(Ref<Object> object, Vec3 to, float duration) {
  // Unlike `Rotate`, this leaves `TakesShortestTurn` off.
  return Tween(OfPlace(object, Value::Rotation, Pack(to), duration));
}

Tween Tweens::PunchRotation(Ref<Object> object, Vec3 by, float duration, int vibrations, float elasticity) {
  return Punched(OfPlace(object, Value::Rotation, Pack(by), duration), vibrations, elasticity);
}

// Looks and values.

Tween Tweens::Tint(Ref<HasColor> thing, Color to, float duration) { return Tween(OfColor(thing, Pack(to), duration)); }

Tween Tweens::Fade(Ref<HasColor> thing, float alpha, float duration) {
  // Only alpha is written, so a `Tint` may run beside it on the same thing.
  return Tween(OfColor(thing, Pack(alpha), duration, Alpha));
}

Tween Tweens::Value(Ref<HasValue> thing, float to, float duration) {
  TweenState& tween = Make(dynamic_cast<Mortal*>(thing.Get()), Value::Number, Pack(to), duration);
  tween.Moves.Valued = thing.Get();
  return Tween(tween);
}

Tween Tweens::Number(Ref<Mortal> owner, float from, float to, float duration, std::function<void(float)> show) {
  TweenState& tween = Make(owner, Value::Told, Pack(to), duration);
  // A function can be told a number but not asked for one, so the start has to be given here.
  tween.Moves.Start = Pack(from);
  tween.Moves.Tell = std::move(show);
  return Tween(tween);
}

// All tweens on an object.

void Tweens::Kill(Ref<Mortal> target) {
  // Killing leaves the chain of the object's tweens linked until `ClearEnded`, so it can be walked
  // meanwhile. Tweens that the callbacks make on the same object survive.
  TweenPool::ForEachOn(target, [](TweenState& tween) { tween.Kill(); });
}

void Tweens::KillSilently(Ref<Mortal> target) {
  // Its `Ended` actions do not run, nor do those of its steps or of a sequence that falls with it.
  TweenPool::ForEachOn(target, [](TweenState& tween) { tween.Kill(TweenState::Ending::Silent); });
}

void Tweens::Pause(Ref<Mortal> target) {
  // One step on the target stops its whole sequence, with the steps that move other objects.
  TweenPool::ForEachOn(target, [](TweenState& tween) { tween.Whole().IsPaused = true; });
}

void Tweens::Resume(Ref<Mortal> target) {
  TweenPool::ForEachOn(target, [](TweenState& tween) { tween.Whole().IsPaused = false; });
}

bool Tweens::IsTweening(Ref<Mortal> target) {
  bool isTweening = false;
  // Asks the whole sequence, so a step that is done or still to come counts as long as the
  // sequence plays.
  TweenPool::ForEachOn(target, [&](TweenState& tween) { isTweening |= tween.Whole().IsPlaying(); });
  return isTweening;
}

void Tweens::PauseAll() {
  for (TweenState* tween : TweenPool::All()) tween->Whole().IsPaused = true;
}

void Tweens::RestartAll() {
  for (std::size_t i = 0, count = TweenPool::All().size(); i < count; ++i) {
    TweenState& tween = *TweenPool::All()[i];
    // Steps are rewound by their sequence. Paused tweens and kept ones at their end start again
    // too.
    if (!tween.IsOver() && !tween.Parent) tween.Restart();
  }
}

// The frame loop. Callbacks may make tweens, which join the end of the list.

void Tweens::Update() {
  const std::vector<TweenState*>& all = TweenPool::All();
  for (TweenState* tween : all) {
    // Those restarted since the last update may play in this one; a mark found in the loop below
    // was therefore set during it.
    if (tween->Now == TweenState::Phase::Restarted) tween->Now = TweenState::Phase::Waiting;
  }
  // The count is taken beforehand, so tweens made by callbacks wait for the next update. Access by
  // index still holds when the growing list moves in memory.
  for (std::size_t i = 0, count = all.size(); i < count; ++i) {
    TweenState& tween = *all[i];
    // Steps get their time from their sequence; played here as well, they would run twice.
    if (tween.IsOver() || tween.Parent || !tween.IsPlaying()) continue;
    if (tween.Now == TweenState::Phase::Restarted) continue;  // amid this update
    double time = tween.Time + double(tween.IsRealTime ? Time::RealDelta() : Time::Delta());
    if (tween.Loops < 0 && Presence::IsAlone()) {
      // While alone, an endless tween goes no further than its next rest. With rounds of 2
      // seconds, at 1.9 and a frame of 0.3, it stops at 2 instead of 2.2; from then on it is
      // skipped, its update actions included, until it is no longer alone.
      time = std::min(time, tween.NextRest());
      if (time <= tween.Time) continue;
    }
    tween.Play(time);
  }
  // Only behind the loop, which still refers to the states and counts on their places.
  TweenPool::ClearEnded();
}

void Tweens::EndFrame() {
  const std::vector<TweenState*>& all = TweenPool::All();
  for (std::size_t i = 0, count = all.size(); i < count; ++i) {
    // Steps are looked at singly, so a sequence goes on with its other objects until no step is
    // left that moves something. `Ended` actions still run, except those whose owner is dead.
    if (!all[i]->IsOver() && all[i]->IsOrphan()) all[i]->Kill();
  }
  TweenPool::ClearEnded();
}

void Tweens::Clear() {
  // Silent kills run no callbacks, so the list cannot grow during this plain loop.
  for (TweenState* tween : TweenPool::All()) tween->Kill(TweenState::Ending::Silent);
  TweenPool::ClearEnded();
}

}  // namespace quillon
