#include "engine/core/Task.h"

#include "engine/core/Boundary.h"
#include "engine/core/Time.h"

namespace quillon {
namespace task {
namespace {

struct Waiting {
  Handle<State> Task;
  Wait* On;  ///< none: the task is to be cancelled
  std::uint64_t Since;
};

std::vector<Waiting> waits;
std::vector<Handle<State>> underTokens;
std::vector<std::function<void()>> actions;

bool IsOver(Wait& wait) {
  try {
    return wait.IsOver();
  } catch (...) {
    wait.Failure = std::current_exception();
    return true;
  }
}

}  // namespace

void State::DropHandle() {
  if (--handles_ > 0) return;
  if (Failure && !IsWatched) ReportFailure(Where.empty() ? "a task" : "a task of " + Where, Failure);
  delete this;
}

void State::End(std::coroutine_handle<> frame) {
  Now = Failure ? Phase::Failed : Phase::Done;
  Frame = nullptr;
  frame.destroy();
  for (const Handle<State>& waiting : std::exchange(Awaiting, {})) {
    if (waiting->Now != Phase::Running) continue;  // its own token has ended it
    IsWatched = true;
    waiting->GoOn();
  }
}

void State::Cancel() {
  if (Now != Phase::Running) return;
  Handle<State> keep(this);
  Now = Phase::Cancelled;
  std::vector<Handle<State>> awaiting = std::exchange(Awaiting, {});
  std::exchange(Frame, nullptr).destroy();
  for (const Handle<State>& waiting : awaiting) waiting->Cancel();
}

void State::GoOn() {
  AwaitsTask = false;
  if (Stop.IsCancelled()) {
    Cancel();
  } else {
    Frame.resume();
  }
}

void Begin(State& state, Wait& wait) { waits.push_back({Handle<State>(&state), &wait, Time::Frame()}); }

void CancelSoon(State& state) { waits.push_back({Handle<State>(&state), nullptr, Time::Frame()}); }

void EndWith(State& state, Token token) {
  state.Stop = std::move(token);
  if (state.Now == State::Phase::Running) underTokens.emplace_back(&state);
}

/// The scheduler's own waits ask for the token themselves.
static void EndThoseThatAwaitTasks() {
  std::erase_if(underTokens, [](const Handle<State>& one) { return one->Now != State::Phase::Running; });
  // What one of them held may start others as it goes.
  for (std::size_t i = 0; i < underTokens.size(); ++i) {
    const Handle<State> one = underTokens[i];
    if (one->AwaitsTask && one->Stop.IsCancelled()) one->Cancel();
  }
}

}  // namespace task

task::TimeWait Seconds(double seconds) { return {Time::Now() + seconds, Time::Now}; }

task::TimeWait RealSeconds(double seconds) { return {Time::RealNow() + seconds, Time::RealNow}; }

Task<> All(std::vector<Task<>> tasks) {
  for (const Task<>& task : tasks) co_await task;
}

void Tasks::Later(std::function<void()> action) { task::actions.push_back(std::move(action)); }

void Tasks::RunPhase() {
  for (auto& action : std::exchange(task::actions, {})) {
    Boundary([] { return std::string("a queued action"); }, action);
  }

  task::EndThoseThatAwaitTasks();

  // Waits that begin meanwhile join the end of the list and are looked at from the next frame on.
  std::vector<task::Waiting>& waits = task::waits;
  std::size_t kept = 0, count = waits.size();
  for (std::size_t i = 0; i < count; ++i) {
    task::Wait* wait = waits[i].On;
    const bool isNew = wait && waits[i].Since == Time::Frame();
    const bool stops = !wait || wait->Stop.IsCancelled() || waits[i].Task->Stop.IsCancelled();
    if (isNew || (!stops && !task::IsOver(*wait))) {
      if (kept != i) waits[kept] = std::move(waits[i]);
      ++kept;
      continue;
    }
    task::Handle<task::State> state = std::move(waits[i].Task);
    stops ? state->Cancel() : state->Frame.resume();
  }
  waits.erase(waits.begin() + std::ptrdiff_t(kept), waits.begin() + std::ptrdiff_t(count));
}

void Tasks::UnwindAll() {
  // A destructor may start a task of its own; those end too.
  while (!task::waits.empty()) {
    task::Handle<task::State> state = std::move(task::waits.back().Task);
    task::waits.pop_back();
    state->Cancel();
  }
  task::underTokens.clear();
  // What the actions hold may ask for others while it is freed.
  while (!task::actions.empty()) std::exchange(task::actions, {});
}

std::size_t Tasks::Waiting() { return task::waits.size(); }

}  // namespace quillon
