#pragma once
#include "engine/core/Math.h"
#include "engine/draw/DrawItem.h"

namespace quillon {

/// The player's look at the world: which part of it the screen shows, and how large. Cameras move it.
///
/// Screen points are pixels from the bottom left. Canvases count in units of their own: a screen shows at least
/// 1125 × 2000 of them, and more at the sides or at top and bottom if its shape is another.
class View {
 public:
  static constexpr Vec2 SmallestCanvas{1125, 2000};

  static Vec2 ScreenSize() { return state_.Screen; }
  /// The part of the screen that no notch or rounded corner covers.
  static Rect SafeArea() { return state_.SafeArea; }
  static void SetScreen(Vec2 size, Rect safeArea);
  static void SetScreen(Vec2 size) { SetScreen(size, {0, 0, size.x, size.y}); }

  /// The middle of what is seen, and half of its height, in world units.
  static Vec2 Center() { return state_.Center; }
  static float Size() { return state_.Size; }
  static void LookAt(Vec2 center, float size);
  /// The part of the world that is seen.
  static Rect Visible();

  static Vec2 ToWorld(Vec2 screenPoint);
  static Vec2 ToScreen(Vec2 worldPoint);
  /// From the world to the renderer's pixels, from the top left with y down.
  static Affine ToPixels();

  static Vec2 CanvasSize();
  /// World units to a unit of a canvas.
  static float CanvasScale() { return 2 * state_.Size / CanvasSize().y; }

  static void Reset() { state_ = {}; }

 private:
  struct State {
    Vec2 Screen{720, 1280};
    Rect SafeArea{0, 0, 720, 1280};
    Vec2 Center;
    float Size = 10;
  };
  static State state_;
};

}  // namespace quillon
