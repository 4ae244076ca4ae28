/*
 * Works out where a tooltip's bubble and tail stand around a target. PlaceTooltip tries up to four
 * sides in turn and takes the first whose bubble lies on the screen; PlaceOnSide does the sums for
 * one of them.
 */
#include "popups/tutorial/TooltipPlace.h"

#include <algorithm>

namespace quillon {

namespace {

constexpr float tailLength = 44, screenMargin = 24, cornerRadius = 70;

Direction OppositeOf(Direction side) {
  if (side == Direction::Left) return Direction::Right;
  if (side == Direction::Right) return Direction::Left;
  return side == Direction::Up ? Direction::Down : Direction::Up;
}

float Between(float value, float low, float high) {
  // A bubble larger than its room gives a low above the high, which std::clamp doesn't allow. The
  // middle is taken then: 20 and 10 give 15.
  return low > high ? (low + high) / 2 : std::clamp(value, low, high);
}

TooltipPlace PlaceOnSide(Rect target, Direction side, Vec2 size, Rect room) {
  // Both axes are first centred on the target and kept within bounds; the branches below then
  // replace only the axis that leads away from it.
  const Vec2 middle = target.Center();
  Rect bubble{Between(middle.x - size.x / 2, room.x, room.High().x - size.x),
              Between(middle.y - size.y / 2, room.y, room.High().y - size.y), size.x, size.y};
  Vec2 tail{Between(middle.x, bubble.x + cornerRadius, bubble.High().x - cornerRadius),
            Between(middle.y, bubble.y + cornerRadius, bubble.High().y - cornerRadius)};
  if (side == Direction::Left) {
    // For a target at x 500 and a bubble 300 wide, the tail is at 456 and the bubble starts at
    // 156.
    tail.x = target.x - tailLength;
    bubble.x = tail.x - size.x;
  } else if (side == Direction::Right) {
    bubble.x = tail.x = target.High().x + tailLength;
  } else if (side == Direction::Down) {
    tail.y = target.y - tailLength;
    bubble.y = tail.y - size.y;
  } else {
    bubble.y = tail.y = target.High().y + tailLength;
  }
  return {side, bubble, tail};
}

}  // namespace

TooltipPlace PlaceTooltip(Rect target, Direction side, Vec2 bubbleSize, Rect screen) {
  const Vec2 margin{screenMargin, screenMargin};
  const Rect room = Rect::FromCorners(screen.Low() + margin, screen.High() - margin);
  for (Direction tried : {side, OppositeOf(side), Direction::Down, Direction::Up}) {
    const TooltipPlace place = PlaceOnSide(target, tried, bubbleSize, room);
    // Measured against the whole screen and not the room, so on the side's own axis a bubble may
    // stand within the margin.
    if (screen.Contains(place.Bubble.Low()) && screen.Contains(place.Bubble.High())) return place;
  }
  return PlaceOnSide(target, side, bubbleSize, room);
}

}  // namespace quillon
