#pragma once
#include "engine/core/ClassState.h"

namespace quillon {

/// Asks the player to fetch a newer version of the game. It doesn't open yet.
class UpdateRequiredPopup {
 public:
  static inline ClassState<bool> IsUpdatePopActive;
};

}  // namespace quillon
