/*
 * Strings tweens into one timeline by placing them as steps on a shared state, whose running
 * length and last start give the next place. A step is measured once, when it is added, so a delay
 * or rounds set on it later do not shift what follows. Through a handle whose sequence has ended,
 * nothing is placed.
 */
#include "engine/tween/Sequence.h"

#include <algorithm>

#include "engine/tween/TweenPool.h"

namespace quillon {

Sequence Sequence::Make() { return Sequence(TweenPool::New()); }

Sequence Sequence::Append(Tween step) const {
  if (TweenState* sequence = Get()) sequence->Add(sequence->Duration, step);
  return *this;
}

Sequence Sequence::AppendPause(float seconds) const {
  TweenState& pause = TweenPool::New();
  pause.Duration = std::max(0.f, seconds);
  return Append(Tween(pause));
}

Sequence Sequence::AppendAction(std::function<void()> action, Ref<Mortal> owner) const {
  return Append(Tween(TweenPool::New()).OnCompleted(std::move(action), owner));
}

Sequence Sequence::Join(Tween step) const {
  if (TweenState* sequence = Get()) sequence->Add(sequence->LastStep, step);
  return *this;
}

Sequence Sequence::Insert(float seconds, Tween step) const {
  if (TweenState* sequence = Get()) sequence->Add(seconds, step);
  return *this;
}

Sequence Sequence::LeadingPause(float seconds) const {
  if (TweenState* sequence = Get()) {
    for (TweenState::Step& step : sequence->Steps) step.At += seconds;
    // Moved along too, so that a later `Join` still begins beside the same step.
    sequence->LastStep += seconds;
    sequence->Duration += seconds;
  }
  return *this;
}

}  // namespace quillon
