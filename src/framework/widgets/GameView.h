#pragma once
#include "engine/scene/Component.h"

namespace quillon {

/// How a scene uses the screen. It has no rules yet.
class GameView : public Component {};

}  // namespace quillon
