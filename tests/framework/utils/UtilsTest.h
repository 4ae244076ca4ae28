#pragma once
#include "engine/core/Log.h"
#include "support/GameTest.h"

namespace quillon {

/// A run of the game in the editor, where developers read every line of the log.
class UtilsTest : public GameTest {
 protected:
  UtilsTest() { Game.Platform().Platform = Platform::Editor; }
};

}  // namespace quillon
