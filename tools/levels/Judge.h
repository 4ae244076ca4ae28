#pragma once
#include <span>
#include <string>

#include "Design.h"

namespace quillon {

/// A table of how the levels of both roads are to play, one line a stretch.
std::string JudgeRoads(std::span<const Design> journey, std::span<const Design> days, int deals, const Shapes& shapes);
/// The same figures, one line a level.
std::string JudgeLevels(std::span<const Design> levels, int deals, const Shapes& shapes);

}  // namespace quillon
