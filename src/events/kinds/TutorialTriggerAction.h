#pragma once

#include <cstdint>

namespace quillon {

/// What makes a feature explain itself.
enum class TutorialTriggerAction : std::int32_t { Seen, Clicked };

}  // namespace quillon
