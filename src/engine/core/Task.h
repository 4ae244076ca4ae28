#pragma once
#include <concepts>
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/core/Token.h"

/// Tasks are coroutines on the frame loop, always on the main thread.
///
///     Task<> Popup::CloseSoon() {
///       co_await Seconds(0.5f);
///       if (IsObjectDestroyed()) co_return;
///       Close();
///     }
///
/// A task runs at once, on its caller's stack, up to its first real wait. Whoever awaits a task goes on right behind
/// its end; every other wait ends in the task phase of a later frame, in the order in which the waits began. Nobody has
/// to await a task: it goes on without its handle, its caller, and the object it belongs to, and a failure that nobody
/// awaits is logged.
namespace quillon {

template <class T = void>
class Task;

/// A class that is no component but outlives the tasks it starts (a service that lives as long as the run, say) says so
/// with this base; tasks may be its member functions then.
struct OutlivesItsTasks {};

namespace task {

/// One wait of one task. It lives in the waiting coroutine's frame.
class Wait {
 public:
  /// Asked once a frame.
  virtual bool IsOver() = 0;

  Token Stop;                  ///< ends the task instead of this wait
  std::exception_ptr Failure;  ///< what `IsOver` threw

 protected:
  ~Wait() = default;
};

template <class S>
class Handle {
 public:
  Handle() = default;
  explicit Handle(S* state) : state_(state) {
    if (state_) state_->AddHandle();
  }
  Handle(const Handle& other) : Handle(other.state_) {}
  Handle(Handle&& other) noexcept : state_(std::exchange(other.state_, nullptr)) {}
  Handle& operator=(Handle other) noexcept {
    std::swap(state_, other.state_);
    return *this;
  }
  ~Handle() {
    if (state_) state_->DropHandle();
  }
  S* operator->() const { return state_; }
  S* Get() const { return state_; }

 private:
  S* state_ = nullptr;
};

/// What is known of a task for as long as it runs or somebody has a handle to it.
class State {
 public:
  enum class Phase : std::uint8_t { Running, Done, Failed, Cancelled };

  State() = default;
  State(const State&) = delete;
  virtual ~State() = default;

  void AddHandle() { ++handles_; }
  void DropHandle();

  /// The task has ended by itself: frees its frame, then whoever awaits it goes on.
  void End(std::coroutine_handle<> frame);
  /// Frees the frame, locals and all, and those of the tasks that await it. None of their code runs but destructors.
  void Cancel();
  void GoOn();

  std::coroutine_handle<> Frame;  ///< none once the task has ended
  Phase Now = Phase::Running;
  bool IsWatched = false;  ///< somebody awaited it and so knows of its failure
  std::exception_ptr Failure;
  std::string Where;  ///< whose task it was, if it failed
  Token Stop;
  bool AwaitsTask = false;  ///< and no wait that the scheduler looks after
  std::vector<Handle<State>> Awaiting;

 private:
  int handles_ = 0;
};

template <class T>
struct ResultState final : State {
  std::optional<T> Result;
};
template <>
struct ResultState<void> final : State {};

template <class T>
struct PromiseBase {
  PromiseBase() : Ended(new ResultState<T>) {}
  /// A task that is a component's member function keeps the component's memory, so that it can ask
  /// `IsObjectDestroyed()` after a wait.
  template <class Self, class... Parameters>
    requires std::is_convertible_v<std::remove_reference_t<Self>*, const Mortal*>
  explicit PromiseBase(Self& self, Parameters&&...) : PromiseBase() {
    Owner = Keeper<Mortal>(const_cast<Mortal*>(static_cast<const Mortal*>(&self)));
  }

  Task<T> get_return_object();
  std::suspend_never initial_suspend() noexcept { return {}; }
  auto final_suspend() noexcept {
    struct Last {
      Handle<ResultState<T>> State;
      bool await_ready() noexcept { return false; }
      void await_suspend(std::coroutine_handle<> frame) noexcept {
        // The coroutine's frame, and this with it, ends inside the call.
        Handle<ResultState<T>> state = State;
        state->End(frame);
      }
      void await_resume() noexcept {}
    };
    return Last{Ended};
  }
  void unhandled_exception() {
    Ended->Failure = std::current_exception();
    if (Owner.Get()) Ended->Where = Owner.Get()->Describe();
  }

  Handle<ResultState<T>> Ended;
  Keeper<Mortal> Owner;
};

template <class T>
struct Promise : PromiseBase<T> {
  using PromiseBase<T>::PromiseBase;
  template <class U = T>
    requires std::constructible_from<T, U&&>
  void return_value(U&& value) {
    this->Ended->Result.emplace(std::forward<U>(value));
  }
};
template <>
struct Promise<void> : PromiseBase<void> {
  using PromiseBase<void>::PromiseBase;
  void return_void() {}
};

/// Has the scheduler look after a wait from the next frame on.
void Begin(State& state, Wait& wait);
/// Frees a task's frame in the next task phase.
void CancelSoon(State& state);
/// Has the scheduler end the task once the token is cancelled, whatever it waits for.
void EndWith(State& state, Token token);

template <class Promise>
State& StateOf(std::coroutine_handle<Promise> frame) {
  State& state = *frame.promise().Ended.Get();
  state.Frame = frame;
  return state;
}

/// What `co_await` does with a task; `Take` moves the result out, since the awaited handle ends with the expression.
template <class T, bool Take>
struct TaskWait {
  Handle<ResultState<T>> Awaited;

  bool await_ready() const {
    return !Awaited.Get() || Awaited->Now == State::Phase::Done || Awaited->Now == State::Phase::Failed;
  }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> frame) {
    State& waiting = StateOf(frame);
    if (Awaited->Now == State::Phase::Cancelled) {
      CancelSoon(waiting);
    } else {
      waiting.AwaitsTask = true;
      Awaited->Awaiting.emplace_back(&waiting);
    }
  }
  T await_resume() {
    if (!Awaited.Get()) {
      if constexpr (std::is_void_v<T>) return;
      throw std::logic_error("awaited the result of no task");
    }
    Awaited->IsWatched = true;
    if (Awaited->Failure) std::rethrow_exception(Awaited->Failure);
    if constexpr (!std::is_void_v<T>) {
      if constexpr (Take) {
        return std::move(*Awaited->Result);
      } else {
        return *Awaited->Result;
      }
    }
  }
};

/// The common part of all waits that the scheduler looks after.
template <class Derived>
struct SchedulerWait : Wait {
  /// Stops the task here when the token is cancelled: the code behind this wait does not run.
  Derived Under(Token token) && {
    Stop = std::move(token);
    return std::move(static_cast<Derived&>(*this));
  }
  bool await_ready() const { return false; }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> frame) {
    Begin(StateOf(frame), *this);
  }
  void await_resume() {
    if (Failure) std::rethrow_exception(Failure);
  }
};

struct FrameWait final : SchedulerWait<FrameWait> {
  explicit FrameWait(int frames) : Left(frames) {}
  bool IsOver() override { return --Left <= 0; }
  int Left;
};

struct TimeWait final : SchedulerWait<TimeWait> {
  TimeWait(double due, double (*clock)()) : Due(due), Clock(clock) {}
  // A wait of three frames' length ends in the third, whatever the rounding.
  bool IsOver() override { return Clock() >= Due - 1e-6; }
  double Due;
  double (*Clock)();
};

template <class Condition>
struct UntilWait final : SchedulerWait<UntilWait<Condition>> {
  explicit UntilWait(Condition condition) : Holds(std::move(condition)) {}
  bool await_ready() { return Holds(); }
  bool IsOver() override { return Holds(); }
  Condition Holds;
};

template <class T>
concept SafeParameter = !std::is_reference_v<T> && !std::is_same_v<std::remove_cv_t<T>, std::string_view> &&
                        !std::is_convertible_v<T, const Mortal*>;
template <class T>
concept SafeSelf = SafeParameter<T> || (std::is_lvalue_reference_v<T> &&
                                        (std::is_convertible_v<std::remove_reference_t<T>*, const Mortal*> ||
                                         std::is_convertible_v<std::remove_reference_t<T>*, const OutlivesItsTasks*>));

template <class... Parameters>
struct AreSafe : std::true_type {};
template <class First, class... Rest>
struct AreSafe<First, Rest...> : std::bool_constant<SafeSelf<First> && (SafeParameter<Rest> && ...)> {};

}  // namespace task

/// A handle to a running or ended task. Letting it go stops nothing.
template <class T>
class Task {
 public:
  /// A task that has long ended without a result, for callers that must have one.
  Task() = default;

  bool IsRunning() const { return state_.Get() && state_->Now == task::State::Phase::Running; }
  bool IsDone() const { return state_.Get() && state_->Now == task::State::Phase::Done; }
  bool HasFailed() const { return state_.Get() && state_->Now == task::State::Phase::Failed; }
  bool IsCancelled() const { return state_.Get() && state_->Now == task::State::Phase::Cancelled; }

  /// The result of a task that is done.
  const auto& Result() const { return state_->Result.value(); }

  /// Gives the task a token: once it is cancelled, the task ends where it waits. What it awaits goes on.
  Task& Under(Token token) {
    task::EndWith(*state_.Get(), std::move(token));
    return *this;
  }

  auto operator co_await() const& { return task::TaskWait<T, false>{state_}; }
  auto operator co_await() && { return task::TaskWait<T, true>{std::move(state_)}; }

 private:
  friend struct task::PromiseBase<T>;
  explicit Task(task::Handle<task::ResultState<T>> state) : state_(std::move(state)) {}
  task::Handle<task::ResultState<T>> state_;
};

template <class T>
Task<T> task::PromiseBase<T>::get_return_object() {
  return Task<T>(Ended);
}

/// The next frame, or the one after n frames.
inline task::FrameWait NextFrame() { return task::FrameWait(1); }
inline task::FrameWait Frames(int count) { return task::FrameWait(count); }
/// Seconds of game time: they pass with the time scale, and stand still with it.
task::TimeWait Seconds(double seconds);
/// Seconds that pass while frames run, whatever the time scale.
task::TimeWait RealSeconds(double seconds);
/// Tested at once, then once a frame; costs no frame when the condition holds.
template <std::predicate Condition>
task::UntilWait<Condition> Until(Condition condition) {
  return task::UntilWait<Condition>(std::move(condition));
}

/// Ends with the last of them; fails with the first in the list that failed.
Task<> All(std::vector<Task<>> tasks);

/// A promise to be kept by hand: some call sets it, and whoever awaits it goes on in the next task phase. Copies share
/// the same promise, which may be awaited any number of times.
template <class T>
class Completion {
 public:
  bool IsSet() const { return shared_->Value || shared_->Failure; }
  /// The first answer counts; false for all others.
  bool Set(T value) const {
    if (IsSet()) return false;
    shared_->Value.emplace(std::move(value));
    return true;
  }
  bool Fail(std::exception_ptr failure) const {
    if (IsSet()) return false;
    shared_->Failure = std::move(failure);
    return true;
  }

  auto operator co_await() const { return Answer(*this); }
  /// The same as a task, to be awaited beside others.
  Task<T> Wait() const { return Await(*this); }

 private:
  struct Shared {
    std::optional<T> Value;
    std::exception_ptr Failure;
  };
  struct Answer final : task::SchedulerWait<Answer> {
    explicit Answer(Completion promise) : Promise(std::move(promise)) {}
    bool await_ready() const { return Promise.IsSet(); }
    bool IsOver() override { return Promise.IsSet(); }
    T await_resume() const {
      if (Promise.shared_->Failure) std::rethrow_exception(Promise.shared_->Failure);
      return *Promise.shared_->Value;
    }
    Completion Promise;
  };
  static Task<T> Await(Completion self) { co_return co_await self; }
  std::shared_ptr<Shared> shared_ = std::make_shared<Shared>();
};

/// The scheduler behind all tasks of the run.
class Tasks {
 public:
  /// Runs a function in the next task phase.
  static void Later(std::function<void()> action);

  // For the frame loop.
  static void RunPhase();
  /// Ends all that still waits, at the end of a run, while its objects still live.
  static void UnwindAll();
  static std::size_t Waiting();
};

/// Gives back on every way out what a flow has taken, unless the flow does it itself and disarms the guard. The release
/// runs in the next task phase, never inside a destructor.
class Guard {
 public:
  explicit Guard(std::function<void()> release) : release_(std::move(release)) {}
  Guard(Guard&& other) noexcept : release_(std::exchange(other.release_, nullptr)) {}
  Guard& operator=(Guard other) noexcept {
    std::swap(release_, other.release_);
    return *this;
  }
  ~Guard() {
    if (release_) Tasks::Later(std::move(release_));
  }
  void Disarm() { release_ = nullptr; }

 private:
  std::function<void()> release_;
};

}  // namespace quillon

/// Parameters of a task must outlive the call that starts it: values, no references, no views, no pointers to objects
/// (hand over a `Ref`). A lambda is no task, since what it captured would be gone after the first wait.
template <class T, class... Parameters>
struct std::coroutine_traits<quillon::Task<T>, Parameters...> {
  static_assert(quillon::task::AreSafe<Parameters...>::value,
                "tasks are functions, not lambdas, and take values and Refs");
  using promise_type = quillon::task::Promise<T>;
};
