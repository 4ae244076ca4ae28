#pragma once
#include <cstdint>
#include <functional>

#include "engine/core/Ref.h"
#include "engine/core/Task.h"
#include "engine/tween/Ease.h"

namespace quillon {

struct TweenState;

/// How a tween goes on after each round.
enum class Loop {
  Restart,       ///< from the start again
  BackAndForth,  ///< every second round backwards
  Incremental,   ///< from where the last one ended
};

/// A handle to a movement made by `Tweens` or `Sequence`. It may be copied and kept for as long as one likes; once the
/// tween has ended, it answers "no longer active", and asking anything of it does nothing.
///
///     fade_ = Tweens::Fade(image, 0, 0.3f).Delay(0.1f).OnCompleted([this] { Hide(); }, this);
///
/// A tween never does anything inside the call that makes it, so it can be described afterwards. Its start value is
/// read when it begins, behind its delay, and kept for all its rounds and restarts. It goes on while its object is
/// inactive, and is killed at the end of the frame in which its object dies.
class Tween {
 public:
  Tween() = default;

  // How it goes.
  Tween Ease(quillon::Ease ease) const;
  Tween Ease(Curve curve) const;
  /// Seconds before it begins; may be changed later too.
  Tween Delay(float seconds) const;
  /// −1 goes on for ever. A sequence always starts again.
  Tween Loops(int count, Loop kind = Loop::Restart) const;
  /// The value it was given is meant from where it starts.
  Tween Relative() const;
  /// The duration it was given is a speed, in units a second.
  Tween SpeedBased() const;
  /// Goes on whatever the time scale is.
  Tween RealTime() const;
  /// It stays after its end, so that it can be restarted, until it is killed.
  Tween Kept() const;

  // What it calls. One event may have several actions; they run in order. Those whose owner is dead are dropped.
  /// When it begins, behind its delay, and again after each restart.
  Tween OnStarted(std::function<void()> action, Ref<Mortal> owner = {}) const;
  /// At every update, with the seconds since it began, all rounds together.
  Tween OnUpdate(std::function<void(float elapsed)> action, Ref<Mortal> owner = {}) const;
  /// When it has gone all its way, never when it is killed.
  Tween OnCompleted(std::function<void()> action, Ref<Mortal> owner = {}) const;
  /// The same, in place of all such actions before.
  Tween OnlyOnCompleted(std::function<void()> action, Ref<Mortal> owner = {}) const;
  /// Exactly once, when it has gone all its way or inside the call that kills it; again only after a restart.
  Tween OnEnded(std::function<void()> action, Ref<Mortal> owner = {}) const;

  // Pausing and restarting a step of a sequence means the whole sequence.
  Tween Pause() const;
  Tween Resume() const;
  /// Puts the start value back and begins anew, delay included.
  Tween Restart() const;
  /// Ends it where it is.
  void Kill() const;

  /// It has not ended yet, or it is kept.
  bool IsActive() const { return Get() != nullptr; }
  /// On its way or within its delay: neither paused nor at its end.
  bool IsPlaying() const;
  /// It has gone all its way or was killed.
  bool HasEnded() const;
  /// Seconds since it began, all rounds together, and their share of the whole; 0 of something endless.
  float Elapsed() const;
  float ElapsedShare() const;

  /// `co_await tween` goes on when it has ended, killed or not.
  auto operator co_await() const {
    return Until([tween = *this] { return tween.HasEnded(); });
  }

  // For the engine.
  explicit Tween(TweenState& state);
  TweenState* Get() const;

 private:
  TweenState* state_ = nullptr;
  std::uint64_t id_ = 0;
};

}  // namespace quillon
