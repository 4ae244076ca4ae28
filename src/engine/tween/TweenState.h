#pragma once
#include <cstdint>
#include <functional>
#include <limits>
#include <list>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/tween/Motion.h"
#include "engine/tween/Tween.h"

namespace quillon {

/// A tween as `Tweens` keeps it: its course in time, whom it tells, and, of a sequence, its steps.
///
/// Any callback may end it, restart it, or make others. So its memory stays until the end of the update, and whoever
/// called something looks again whether it is still on its way.
struct TweenState {
  enum class Event : std::uint8_t { Started, Updated, Completed, Ended, Never };
  enum class Ending { Told, Silent };

  /// Its life. `Restarted` is `Waiting`, except for what is left of the present update.
  enum class Phase : std::uint8_t {
    Restarted,
    Waiting,  ///< for its turn, or behind its delay
    Moving,
    Completed,  ///< at its end; a further round of its sequence may bring it back
    Ended,      ///< and has told so; only a restart can bring it back
  };

  struct Callback {
    Event At;
    Ref<Mortal> Owner;
    std::function<void(float)> Do;
  };
  struct Step {
    double At;
    Tween What;
  };

  bool IsOver() const { return Id == 0; }
  bool IsPlaying() const { return !IsPaused && Now < Phase::Completed; }
  bool IsOnItsWay() const { return !IsPaused && Now == Phase::Moving; }
  bool IsOrphan() const { return HasTarget && !Target; }
  /// All rounds together, without the delay.
  double Length() const { return Loops < 0 ? std::numeric_limits<double>::infinity() : Duration * Loops; }
  double Elapsed() const;
  /// When everything is next as it was in the beginning: now, or between two rounds.
  double NextRest() const;
  TweenState& Whole() { return Parent ? Parent->Whole() : *this; }

  /// Goes on to a moment, counted from the beginning of its delay. In the last round of a sequence its steps end for
  /// good.
  void Play(double time, bool isLastRound = true);
  void Restart();
  void Kill(Ending ending = Ending::Told);
  void Add(double at, Tween step);
  /// Turns a speed into a duration.
  void FixDuration();

  std::uint64_t Id = 0;  ///< which tween this is; 0 once it has ended
  Motion Moves;

  double Time = 0;  ///< since its delay began
  double Delay = 0;
  double Duration = 0;  ///< of one round
  int Loops = 1;        ///< −1: endless
  Loop LoopKind = Loop::Restart;

  bool IsSpeedBased = false;  ///< until it begins, `Duration` is a speed
  bool IsRealTime = false;
  bool IsKept = false;
  bool IsPaused = false;
  Phase Now = Phase::Waiting;

  std::list<Callback> Callbacks;

  // Of a sequence, and of its steps.
  std::vector<Step> Steps;  ///< by time
  double LastStep = 0;      ///< where the step added last begins
  int Round = 0;
  double RoundBegan = 0;
  TweenState* Parent = nullptr;

  // Whose life it depends on.
  bool HasTarget = false;
  Ref<Mortal> Target;
  Ref<Mortal> Object;  ///< the target, or the object that it is a component of
  TweenState *BeforeOfObject = nullptr, *NextOfObject = nullptr;  ///< see `TweenPool`

 private:
  void Show(double at, bool isLastRound);
  void ShowSteps(double at, bool isLastRound);
  void PlaySteps(double at, bool isLastRound);
  void Complete(bool isLastRound);
  void Rewind();
  void RewindSteps();
  void End(Ending ending);
  bool MovesSomething() const;
  void Run(Event event, float elapsed = 0);
  std::string Describe() const;
};

}  // namespace quillon
