#pragma once
#include <string>

#include "engine/core/Task.h"

namespace quillon {

/// Hands an address to the desktop's browser or mail program; no shell sees it. Where there is none, the player is
/// shown the address, and can copy it.
Task<> OpenOutside(std::string url);

}  // namespace quillon
