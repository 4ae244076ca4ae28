#pragma once
#include "engine/core/Task.h"
#include "events/CoreEvents.h"

namespace quillon {

/// Keeps the player's input blocked while something runs. Whoever takes it gives it back; if that is forgotten, because
/// a task was stopped or a handler failed, the next frame does.
///
///     InputBlock block(InputBlock::Prioritized);
///     co_await Seconds(0.5f);
///     block.Release();
class InputBlock {
 public:
  enum Strength : std::uint8_t { Plain, Prioritized, Tutorial };

  explicit InputBlock(Strength strength = Plain);

  void Release();
  /// Leaves the release to somebody else.
  void HandOver() { forgotten_.Disarm(); }

 private:
  CoreEvents::InputStateChange release_;
  Guard forgotten_;
};

}  // namespace quillon
