#pragma once
#include <cstdint>

namespace quillon {

/// The competition for fireworks. It never starts yet.
class FireworkRainController {
 public:
  static bool IsStarted() { return false; }
  /// What a level has earned.
  static void AddPoints(std::int32_t /*points*/) {}
};

}  // namespace quillon
