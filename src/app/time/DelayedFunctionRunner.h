#pragma once
#include <functional>

#include "engine/core/ClassState.h"
#include "engine/core/Task.h"
#include "engine/scene/Component.h"

namespace quillon {

/// Does things later. Functions wait as long as the application lives, routines as long as the runner does. There is
/// one runner; a second one destroys itself. Nothing in this game asks it: whoever waits is a `Task`.
class DelayedFunctionRunner : public Component {
 public:
  /// A delay in seconds of game time. Without one, the action runs inside this call.
  static void RunFunctionWithDelay(float delay, std::function<void()> action);
  static void RunFunctionAfterFrame(std::function<void()> action);

  using Routine = std::function<Task<>()>;
  static Task<> RunRoutineWithDelay(float delay, Routine routine);
  static void StaticStartRoutine(const Routine& routine);

  void OnCreated() override;

 private:
  static inline ClassState<Ref<DelayedFunctionRunner>> instance_;
};

}  // namespace quillon
