#pragma once
#include <vector>

#include "Design.h"

namespace quillon {

/// What is looked for: the player's way from level 1 on, or single levels for each day.
enum class Road { Journey, Days };

/// Finds designs for all levels up to `count` that have none yet, so that the road rises and rests as it should. None
/// looks like one of the `others`. This takes a few minutes, so it is done by hand and the result kept.
std::vector<Design> CompleteRoad(std::vector<Design> known, const std::vector<Design>& others, int count, Road road,
                                 const Shapes& shapes);

}  // namespace quillon
