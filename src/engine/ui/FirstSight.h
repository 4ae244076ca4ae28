#pragma once
#include "engine/scene/Object.h"

namespace quillon {

/// A finger that is on its way can't be stopped. Where something new has come under it meanwhile, like a price over the
/// tile that was meant, the player would decide what he never saw. So whatever is new takes no press at first.
///
/// Only time that he could see it counts: from the frame after its first picture on, and up to the frame before the
/// one that hears of the press, however long they take.
class FirstSight {
 public:
  /// Shorter than it takes to see something, to aim at it and to touch it.
  static constexpr double Seconds = 0.3;

  /// Whether the player may have meant an object: it has been active for so long, and so has the screen around it.
  static bool IsOver(const Object& object);
  /// A popup, a window or a dim has come, gone or changed its meaning. What stood behind it is as new as it was.
  static void BeginAnew();
  /// Whether nothing of that kind has happened lately: the back key asks this.
  static bool IsOver();

  /// For the frame loop.
  static void NextFrame();
};

}  // namespace quillon
