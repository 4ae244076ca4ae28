#pragma once
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// Brings taps to the board. It brings none yet.
class MorvelClickableManager : public MorvelSubscriber {};

}  // namespace quillon
