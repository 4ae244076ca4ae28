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
  Strength strength_;
  Guard forgotten_;
};

// One flow often blocks input and another gives it back: the way into a level and its first tiles, a page that comes
// in, rewards that fly home. They say so with these two, of which the last to speak counts, unless it is weaker.
// Whoever gives it back himself takes an `InputBlock`.
void BlockInput(InputBlock::Strength strength = InputBlock::Plain);
void GiveInputBack(InputBlock::Strength strength = InputBlock::Plain);

}  // namespace quillon
