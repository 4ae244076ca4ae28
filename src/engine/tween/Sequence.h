#pragma once
#include "engine/tween/Tween.h"

namespace quillon {

/// Several tweens that play as one, behind and beside each other.
///
///     Sequence::Make()
///         .Append(Tweens::Scale(star, 1.2f, 0.2f))
///         .Join(Tweens::Fade(glow, 1, 0.2f))
///         .AppendPause(0.5f)
///         .Append(Tweens::Scale(star, 1, 0.1f))
///         .OnCompleted(done);
///
/// Sequences may be steps of others. Steps keep their own eases, delays, rounds and callbacks, but pause, restart and
/// follow a clock only as a whole. They can be killed singly, as they are when their objects die; when none is left
/// that moves something, the sequence is killed too. A step's speed becomes a duration when it is added.
class Sequence : public Tween {
 public:
  /// Stands for no sequence.
  Sequence() = default;
  static Sequence Make();

  /// Begins when all that was added before has ended.
  Sequence Append(Tween step) const;
  Sequence AppendPause(float seconds) const;
  Sequence AppendAction(std::function<void()> action, Ref<Mortal> owner = {}) const;
  /// Begins together with the step added last.
  Sequence Join(Tween step) const;
  /// Begins so many seconds after the sequence.
  Sequence Insert(float seconds, Tween step) const;
  /// A pause before all steps; every round repeats it.
  Sequence LeadingPause(float seconds) const;

 private:
  using Tween::Tween;
};

}  // namespace quillon
