#pragma once
#include "engine/core/ClassState.h"
#include "engine/core/Time.h"

namespace quillon {

/// Whether somebody is there to look. A minute after the last touch, key or move of the mouse, whatever moves
/// without end and only for show comes to rest where its next round would begin: people stop breathing, presents stop
/// hopping, nothing sparkles. The first sign of the player wakes it all. A device that sleeps is alone too, and that it
/// wakes up is no sign: some do at night.
class Presence {
 public:
  static bool IsAlone() { return Time::Device().UptimeSeconds() - *lastSign_ > Patience; }
  static void Notice() { *lastSign_ = Time::Device().UptimeSeconds(); }

 private:
  static constexpr double Patience = 60;  // seconds of the device's uptime
  static inline ClassState<double> lastSign_;
};

}  // namespace quillon
