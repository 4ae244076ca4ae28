#pragma once

namespace quillon {

/// Components that want to know when the game is paused, because its window was hidden or is about to close, and when
/// it goes on. Between the two no frame runs.
class HearsPause {
 public:
  virtual void OnPause(bool isPaused) = 0;
  /// A pause has begun, and everybody knows: for whoever sends away what the others had to say.
  virtual void OnPaused() {}

 protected:
  ~HearsPause() = default;
};

}  // namespace quillon
