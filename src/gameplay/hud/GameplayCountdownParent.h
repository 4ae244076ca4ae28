#pragma once
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

class GameplayCountdownParent : public MorvelSubscriber {};

}  // namespace quillon
