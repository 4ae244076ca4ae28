/*
 * Turns calls on a small copied handle into changes of the pooled state behind it. Each call first
 * asks `Get` whether the state still belongs to this handle and otherwise leaves everything as it
 * is, so chains need no checks. Settings and callbacks go to the tween itself, while pausing and
 * restarting go to the outermost sequence.
 */
#include "engine/tween/Tween.h"

#include "engine/tween/TweenState.h"

namespace quillon {

Tween::Tween(TweenState& state) : state_(&state), id_(state.Id) {}

// States are used again for other tweens. The id tells them apart: it becomes 0 at the end and is
// new at the next use, so an old handle never reaches a stranger.
TweenState* Tween::Get() const { return state_ && state_->Id == id_ ? state_ : nullptr; }

// How it goes.

Tween Tween::Ease(quillon::Ease ease) const {
  // The drawn curve goes before a named ease, so it has to be emptied for the new one to count.
  if (TweenState* tween = Get()) tween->Moves.Ease = ease, tween->Moves.Drawn = {};
  return *this;
}

Tween Tween::Ease(Curve curve) const {
  if (TweenState* tween = Get()) tween->Moves.Drawn = std::move(curve);
  return *this;
}

Tween Tween::Delay(float seconds) const {
  if (TweenState* tween = Get()) {
    // One that has begun goes on where it is; its next restart waits the new time.
    if (tween->Now >= TweenState::Phase::Moving) tween->Time += double(seconds) - tween->Delay;
    // Set only after the shift above, which needs the old delay: time 1.5 behind a delay of 1
    // becomes 2.5 behind a delay of 2, half a second along in both cases.
    tween->Delay = seconds;
  }
  return *this;
}

Tween Tween::Loops(int count, Loop kind) const {
  if (TweenState* tween = Get()) tween->Loops = count == 0 ? 1 : count, tween->LoopKind = kind;
  return *this;
}

Tween Tween::Relative() const {
  if (TweenState* tween = Get()) {
    tween->Moves.IsRelative = true;
    // Reaches the steps of inner sequences as well, but not steps that are added afterwards.
    for (const TweenState::Step& step : tween->Steps) step.What.Relative();
  }
  return *this;
}

Tween Tween::SpeedBased() const {
  TweenState* tween = Get();
  // A pause or a sequence has no distance to divide by a speed, so its duration stays in seconds.
  if (tween && tween->Moves.Moved != Motion::Value::None) tween->IsSpeedBased = true;
  return *this;
}

Tween Tween::RealTime() const {
  if (TweenState* tween = Get()) tween->IsRealTime = true;
  return *this;
}

Tween Tween::Kept() const {
  if (TweenState* tween = Get()) tween->IsKept = true;
  return *this;
}

// What it calls.

using Event = TweenState::Event;

static void Add(TweenState* tween, Event event, std::function<void(float)> action, Ref<Mortal> owner) {
  if (tween) tween->Callbacks.push_back({event, owner, std::move(action)});
}

static void Add(TweenState* tween, Event event, std::function<void()> action, Ref<Mortal> owner) {
  // Tested before it is wrapped, because the wrapper is never empty, even around an empty action.
  if (action) Add(tween, event, [action = std::move(action)](float) { action(); }, owner);
}

Tween Tween::OnStarted(std::function<void()> action, Ref<Mortal> owner) const {
  Add(Get(), Event::Started, std::move(action), owner);
  return *this;
}

Tween Tween::OnUpdate(std::function<void(float)> action, Ref<Mortal> owner) const {
  if (action) Add(Get(), Event::Updated, std::move(action), owner);
  return *this;
}

Tween Tween::OnCompleted(std::function<void()> action, Ref<Mortal> owner) const {
  Add(Get(), Event::Completed, std::move(action), owner);
  return *this;
}

Tween Tween::OnlyOnCompleted(std::function<void()> action, Ref<Mortal> owner) const {
  if (TweenState* tween = Get()) {
    for (TweenState::Callback& callback : tween->Callbacks) {
      // Only marked, not erased, since this may be called from one of these very actions while
      // `Run` walks the list. `Play` removes the marked ones when the tween next begins.
      if (callback.At == Event::Completed) callback.At = Event::Never;
    }
  }
  return OnCompleted(std::move(action), owner);
}

Tween Tween::OnEnded(std::function<void()> action, Ref<Mortal> owner) const {
  Add(Get(), Event::Ended, std::move(action), owner);
  return *this;
}

// Control.

Tween Tween::Pause() const {
  if (TweenState* tween = Get()) tween->Whole().IsPaused = true;
  return *this;
}

Tween Tween::Resume() const {
  if (TweenState* tween = Get()) tween->Whole().IsPaused = false;
  return *this;
}

Tween Tween::Restart() const {
  if (TweenState* tween = Get()) tween->Whole().Restart();
  return *this;
}

void Tween::Kill() const {
  if (TweenState* tween = Get()) tween->Kill();
}

// Questions.

bool Tween::IsPlaying() const {
  TweenState* tween = Get();
  return tween && tween->Now < TweenState::Phase::Completed && tween->Whole().IsPlaying();
}

bool Tween::HasEnded() const {
  TweenState* tween = Get();
  // A kept tween, or a step, can be at its end and still have its id, so the phase is asked too.
  return !tween || tween->Now == TweenState::Phase::Ended;
}

float Tween::Elapsed() const {
  TweenState* tween = Get();
  return tween ? float(tween->Elapsed()) : 0;
}

float Tween::ElapsedShare() const {
  TweenState* tween = Get();
  if (!tween) return 0;
  double length = tween->Length();
  // Without length there is nothing to divide by, so the share jumps from 0 to 1 on completion. An
  // endless length is infinite and gives 0.
  return length > 0 ? float(tween->Elapsed() / length) : float(tween->Now >= TweenState::Phase::Completed);
}

}  // namespace quillon
