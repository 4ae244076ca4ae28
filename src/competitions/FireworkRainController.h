#pragma once

namespace quillon {

/// The competition for fireworks. It never starts yet.
class FireworkRainController {
 public:
  static bool IsStarted() { return false; }
};

}  // namespace quillon
