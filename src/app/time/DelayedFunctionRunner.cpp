/*
 * Turns waiting into coroutines, so that callers needn't keep a timer. Plain functions need no
 * runner, while routines start only if one exists and end with its life.
 */
#include "app/time/DelayedFunctionRunner.h"

#include "engine/scene/Object.h"
#include "framework/core/MorvelBase.h"

namespace quillon {

void DelayedFunctionRunner::OnCreated() {
  if (*instance_) return Owner().Destroy();
  *instance_ = this;
}

static Task<> RunAfter(float delay, std::function<void()> action) {
  // A negative delay counts as none.
  if (delay > 0) co_await Seconds(delay).Under(MorvelBase::CancellationToken());
  action();
}
void DelayedFunctionRunner::RunFunctionWithDelay(float delay, std::function<void()> action) {
  RunAfter(delay, std::move(action));
}

static Task<> RunInNextFrame(std::function<void()> action) {
  co_await NextFrame();
  action();
}
void DelayedFunctionRunner::RunFunctionAfterFrame(std::function<void()> action) { RunInNextFrame(std::move(action)); }

Task<> DelayedFunctionRunner::RunRoutineWithDelay(float delay, Routine routine) {
  if (delay > 0) co_await Seconds(delay);
  // The runner is looked up after the wait, so one created meanwhile will do.
  StaticStartRoutine(routine);
}

void DelayedFunctionRunner::StaticStartRoutine(const Routine& routine) {
  if (*instance_) routine().Under((*instance_)->LifeToken());
}

}  // namespace quillon
