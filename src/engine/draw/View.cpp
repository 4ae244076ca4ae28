/*
 * Keeps one view for the whole program, set by SetScreen and LookAt, from which the other methods
 * convert between world, screen and canvas.
 */
#include "engine/draw/View.h"

namespace quillon {

View::State View::state_;

void View::SetScreen(Vec2 size, Rect safeArea) {
  state_.Screen = {std::max(1.f, size.x), std::max(1.f, size.y)};
  state_.SafeArea = safeArea;
}

void View::LookAt(Vec2 center, float size) {
  state_.Center = center;
  state_.Size = std::max(size, 1e-3f);
}

Rect View::Visible() {
  // Size is half the visible height: 5 on 1920 by 1080 shows 10 units, at 108 pixels each.
  Vec2 half{state_.Size * state_.Screen.x / state_.Screen.y, state_.Size};
  return Rect::FromCorners(state_.Center - half, state_.Center + half);
}

Vec2 View::ToWorld(Vec2 screenPoint) {
  return state_.Center + (screenPoint - state_.Screen / 2) * (2 * state_.Size / state_.Screen.y);
}

Vec2 View::ToScreen(Vec2 worldPoint) {
  return state_.Screen / 2 + (worldPoint - state_.Center) * (state_.Screen.y / (2 * state_.Size));
}

// Here y counts down from the top, while in ToScreen it counts up from the bottom.
Affine View::ToPixels() {
  float scale = state_.Screen.y / (2 * state_.Size);
  return {scale,
          0,
          0,
          -scale,
          state_.Screen.x / 2 - state_.Center.x * scale,
          state_.Screen.y / 2 + state_.Center.y * scale};
}

Vec2 View::CanvasSize() {
  // The smaller ratio, so that neither side falls below SmallestCanvas.
  float pixels = std::min(state_.Screen.x / SmallestCanvas.x, state_.Screen.y / SmallestCanvas.y);
  return state_.Screen / pixels;
}

}  // namespace quillon
