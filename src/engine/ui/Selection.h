#pragma once
#include "engine/scene/Object.h"
#include "engine/ui/PointerEvent.h"

namespace quillon {

/// The one object that the player deals with: the field that is typed in, a bubble that closes when something else is
/// touched. Any object can be selected by code.
class Selection {
 public:
  /// None when it is gone or hidden.
  static Object* Current();
  /// Selects another object, or none. The old one is told first, when the new one is current already.
  static void Set(Object* object, SelectedBy by = SelectedBy::Code);
};

}  // namespace quillon
