#pragma once
#include "engine/core/Math.h"
#include "engine/core/Ref.h"

namespace quillon {

class Object;

/// Many people click a button twice. By the second click it has opened a popup or closed one, and what now lies under
/// the mouse was never meant: the dim that closes the popup again, a price, a tile. This keeps such a click out. Two
/// quick clicks on one button, or on a pile of tiles, both count.
class DoubleClickGuard {
 public:
  enum class Click { First, Repeated };

  /// Whether a press of the mouse is to reach the game.
  bool Admits(Vec2 screenPoint, Click click);

 private:
  Ref<Object> last_;
  bool wasOnButton_ = false;  ///< which may be gone by now
};

}  // namespace quillon
