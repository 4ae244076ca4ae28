/*
 * Carries a tween to a given moment and runs its callbacks on the way. `Play` begins it behind its
 * delay, shows the value or plays the steps at their own times, tells of the update and, at the
 * end, completes it. Callbacks may pause, restart or kill the tween, so its phase is looked at
 * again after each call that may run them. Ending clears only the id and the phase; the memory
 * stays as it is for callers further up.
 */
#include "engine/tween/TweenState.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Boundary.h"

namespace quillon {

// Three updates of a tenth of a second are three tenths, whatever the rounding.
static constexpr double mercy = 1e-6;

double TweenState::Elapsed() const { return std::clamp(Time - Delay, 0.0, Length()); }

// With a delay of 0.5, rounds of 1 and time 2.9, the next rest is at 3.5; back and forth, where
// only every second end is the start again, it is at 4.5. The small allowance makes a tween that
// stands at a rest get that same moment back.
double TweenState::NextRest() const {
  const double round = LoopKind == Loop::BackAndForth ? 2 * Duration : Duration;
  return round > mercy ? Delay + std::ceil((Time - Delay - mercy) / round) * round : Time;
}

void TweenState::Play(double time, bool isLastRound) {
  // `Moves` holds bare pointers to the target, which must not be followed once it is dead.
  // `Tweens::EndFrame` kills such a tween.
  if (IsOrphan()) return;
  Time = time;
  if (Time < Delay - mercy) return;
  if (Now < Phase::Moving) {
    Now = Phase::Moving;
    Callbacks.remove_if([](const Callback& callback) { return callback.At == Event::Never; });
    Run(Event::Started);
    if (!IsOnItsWay()) return;
  }
  // Waits for the beginning, because the distance is measured from the value as it is then.
  FixDuration();
  bool isComplete = Time - Delay >= Length() - mercy;
  // At completion exactly the whole length is shown, so a late update does not overshoot the end.
  Show(isComplete ? Length() : Time - Delay, isLastRound);
  if (!IsOnItsWay()) return;
  Run(Event::Updated, float(Elapsed()));
  if (isComplete && IsOnItsWay()) Complete(isLastRound);
}

void TweenState::FixDuration() {
  if (!std::exchange(IsSpeedBased, false) || IsOrphan()) return;
  // The field changes its meaning here, once: a speed of 3 over a distance of 6 becomes 2 seconds.
  // A speed of 0 or less leaves 0 seconds, and the tween ends as soon as it begins.
  double speed = std::exchange(Duration, 0);
  if (speed > 0) Boundary([this] { return Describe(); }, [&] { Duration = Moves.Distance() / speed; });
}

void TweenState::Show(double at, bool isLastRound) {
  if (!Steps.empty()) return ShowSteps(at, isLastRound);
  // Without a duration all rounds count as gone, which shows the end of the last one and avoids
  // dividing by zero.
  double rounds = Duration > mercy ? at / Duration : std::max(Loops, 1);
  // The moment between two rounds belongs to the first.
  int before = std::max(0, int(std::ceil(rounds - mercy)) - 1);
  // With rounds of 2 seconds, second 4 is share 1 of the second round, not 0 of a third; second 5
  // is share 0.5 of the third.
  float share = float(rounds - before);
  if (LoopKind == Loop::BackAndForth && before % 2) share = 1 - share;
  Boundary([this] { return Describe(); }, [&] { Moves.Show(share, LoopKind == Loop::Incremental ? before : 0); });
}

void TweenState::ShowSteps(double at, bool isLastRound) {
  // An endless sequence without any length plays one round an update.
  int last = Loops < 0 ? std::numeric_limits<int>::max() : Loops - 1;
  // One long update may cross several rounds: with three rounds of 1 second, moment 2.5 plays two
  // to their ends, rewinds after each, and goes half a second into the third. A moment exactly at
  // a round's end stays in that round, so its final values are seen before the rewind.
  while (Round < last && (at - RoundBegan > Duration + mercy || Duration <= mercy)) {
    PlaySteps(Duration, false);
    if (!IsOnItsWay()) return;
    RewindSteps();
    ++Round;
    RoundBegan += Duration;
    if (Duration <= mercy && Loops < 0) return;
  }
  PlaySteps(at - RoundBegan, isLastRound && Round == last);
}

void TweenState::PlaySteps(double at, bool isLastRound) {
  // Steps are sorted by time, so the first one still to come ends the walk. The index and size are
  // read anew because a callback may add steps.
  for (std::size_t i = 0; i < Steps.size() && Steps[i].At <= at + mercy; ++i) {
    TweenState* step = Steps[i].What.Get();
    if (step && step->Now < Phase::Completed) step->Play(at - Steps[i].At, isLastRound);
    if (!IsOnItsWay()) return;
  }
}

void TweenState::Complete(bool isLastRound) {
  Now = Phase::Completed;
  Run(Event::Completed);
  // A callback may have killed it or started it anew.
  if (Now != Phase::Completed) return;
  if (!Parent && !IsKept) return End(Ending::Told);
  // In earlier rounds a step stays merely completed, so that its `Ended` actions run once, in the
  // last round.
  if (!isLastRound) return;
  Now = Phase::Ended;
  Run(Event::Ended);
}

void TweenState::Restart() {
  Rewind();
  IsPaused = false;
  // Set after `Rewind`, which leaves `Waiting`; `Tweens::Update` passes over a tween marked like
  // this until its next run.
  Now = Phase::Restarted;
}

void TweenState::RewindSteps() {
  // Backwards, so that of two steps on one value the earlier puts its start back last: after 1 to
  // 1.2 to 0.5, the undoing gives 1.2 and then 1.
  for (auto step = Steps.rbegin(); step != Steps.rend(); ++step) {
    if (TweenState* what = step->What.Get()) what->Rewind();
  }
}

void TweenState::Rewind() {
  RewindSteps();
  if (Now >= Phase::Moving && !IsOrphan()) {
    Boundary([this] { return Describe(); }, [this] { Moves.Undo(); });
  }
  Time = RoundBegan = 0;
  Round = 0;
  Now = Phase::Waiting;
}

void TweenState::Kill(Ending ending) {
  TweenState* sequence = Parent;
  End(ending);
  // Goes on upwards: a sequence left with nothing but pauses and actions is killed, and then
  // perhaps the one around it.
  if (sequence && !sequence->IsOver() && !sequence->MovesSomething()) sequence->Kill(ending);
}

void TweenState::End(Ending ending) {
  if (IsOver()) return;
  // Cleared before any callback runs, so that a kill from inside one finds the tween over and
  // returns at once.
  Id = 0;
  for (const Step& step : Steps) {
    if (TweenState* what = step.What.Get()) what->End(ending);
  }
  // A kept tween that had already reached its end has told so before and is not announced twice.
  const bool isNews = std::exchange(Now, Phase::Ended) != Phase::Ended;
  if (isNews && ending == Ending::Told) Run(Event::Ended);
}

bool TweenState::MovesSomething() const {
  if (Moves.Moved != Motion::Value::None) return true;
  return std::any_of(Steps.begin(), Steps.end(), [](const Step& step) {
    TweenState* what = step.What.Get();
    return what && what->MovesSomething();
  });
}

void TweenState::Add(double at, Tween step) {
  TweenState* what = step.Get();
  // A step can have only one parent, and a sequence put inside itself would never stop calling
  // itself.
  if (!what || what->Parent || what == &Whole()) return;
  what->Parent = this;
  what->IsPaused = false;
  what->FixDuration();
  // Goes behind steps of the same time, so these play in the order in which they were added.
  auto later = std::upper_bound(Steps.begin(), Steps.end(), at, [](double a, const Step& b) { return a < b.At; });
  Steps.insert(later, {at, step});
  LastStep = at;
  // A step at 1 with a delay of 0.5 and two rounds of 0.3 stretches the sequence to 2.1. An
  // endless step makes it infinite.
  Duration = std::max(Duration, at + what->Delay + what->Length());
}

void TweenState::Run(Event event, float elapsed) {
  if (Callbacks.empty()) return;
  const Callback* last = &Callbacks.back();
  bool isPastLast = false;
  for (Callback& callback : Callbacks) {
    bool hasOwner = callback.Owner != Ref<Mortal>();
    if (callback.At == event && (!hasOwner || callback.Owner)) {
      Boundary([this] { return Describe(); }, [&] { callback.Do(elapsed); });
      // Once killed, the tween tells no more of the present event. `Ended` is excepted, since it
      // is told when the id is already gone.
      if (IsOver() && event != Event::Ended) return;
    }
    // What is added meanwhile waits for the next time; but a completion has none, unless it was started anew.
    isPastLast |= &callback == last;
    if (isPastLast && (event != Event::Completed || Now != Phase::Completed)) return;
  }
}

std::string TweenState::Describe() const { return Target ? "a tween on " + Target->Describe() : "a tween"; }

}  // namespace quillon
