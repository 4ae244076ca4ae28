#pragma once
#include <cstdint>

#include "events/CoreEvents.h"

namespace quillon {

enum class InputState : std::int32_t { Blocked, Active };

/// Whether the player may touch anything, and who may change that. A block can take a lock with it, which holds until a
/// change of at least its own kind comes along.
class InputLock {
 public:
  InputState State = InputState::Blocked;
  /// Everything stays as it is, whoever asks.
  bool PreventsChanges = false;

  /// False, and nothing has changed, if a lock holds against it.
  bool Change(const CoreEvents::InputStateChange& change);

 private:
  bool isPrioritized_ = false;
  bool isTutorial_ = false;
};

}  // namespace quillon
