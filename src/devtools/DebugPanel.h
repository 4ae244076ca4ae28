#pragma once
#include "engine/core/ClassState.h"
#include "engine/ui/Signal.h"

namespace quillon {

/// The panel with which testers change a running game. It doesn't open yet.
class DebugPanel {
 public:
  static bool IsRunning() { return false; }
  static void Start() {}
  static void EnableOpeningGesture() {}
  static void Open() {}

  /// Tells whether it came or went.
  static inline ClassState<Signal<bool>> VisibilityChanged;
};

}  // namespace quillon
