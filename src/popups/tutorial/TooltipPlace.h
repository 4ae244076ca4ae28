#pragma once
#include "engine/core/Math.h"
#include "events/kinds/Direction.h"

namespace quillon {

/// Where a bubble stands that speaks of something.
struct TooltipPlace {
  Direction Side = Direction::Left;  ///< of the thing
  Rect Bubble;
  Vec2 Tail;  ///< on the bubble's edge, facing the thing
};

/// Beside the target, a tail's length away and within the screen: on the side that is asked for if there is room, else
/// on the opposite one, else below or above. All in units of the canvas.
TooltipPlace PlaceTooltip(Rect target, Direction side, Vec2 bubbleSize, Rect screen);

}  // namespace quillon
