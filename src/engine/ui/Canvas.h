#pragma once
#include "engine/draw/Camera.h"
#include "engine/draw/Drawable.h"
#include "engine/scene/References.h"

namespace quillon {

/// The sheet that widgets lie on; they are drawn in the order in which they stand in the tree.
///
/// A canvas of its own fills the view: it stands in the world, right before a camera, and its units are those of
/// `View::CanvasSize`. One within another canvas is an ordinary rectangle, and can lift all that lies on it in front of
/// others, or behind them, for as long as `OverridesSorting` is on.
///
///     { "name": "Home", "Canvas": { "Layer": "Canvas", "Camera": "HomeCamera" }, "TapReceiver": {}, "children": […] }
class Canvas : public DrawFrame {
 public:
  SortingLayer Layer = SortingLayer::Canvas;
  std::int32_t Order = 0;
  bool OverridesSorting = false;
  /// Whose view it fills; none for the one that the screen shows.
  Ref<quillon::Camera> Camera;
  /// Off for a canvas that lies in the world as it was put there: a sign above a tile.
  bool FillsView = true;
  using Members = Fields<Field<&Canvas::Layer>, Field<&Canvas::Order>, Field<&Canvas::OverridesSorting>,
                         Field<&Canvas::Camera>, Field<&Canvas::FillsView>>;

  /// Whether it lies within another canvas.
  bool IsNested() const;
  /// Takes place and size from the view. It does so by itself when it is created, and before each drawing; who needs
  /// its size even earlier can ask for it.
  void Fit();
  static void FitAll();

  void Apply(DrawScope& scope) const override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  /// What it was fitted to, so that a view at rest costs nothing.
  struct Fitting {
    Vec2 Size, Center;
    float Scale = 0;
    Affine Parent;
    bool operator==(const Fitting&) const = default;
  };

  std::uint32_t serial_ = NextSortingSerial();
  Fitting fitting_;
};

/// Lets fingers reach what lies on the canvas of the same object. A canvas without one is only there to be seen.
class TapReceiver : public Component {};

}  // namespace quillon
