#pragma once

namespace quillon {

/// The panel with which testers change a running game. It doesn't open yet.
class DebugPanel {
 public:
  static bool IsRunning() { return false; }
  static void Start() {}
  static void EnableOpeningGesture() {}
  static void Open() {}
};

}  // namespace quillon
