#pragma once
#include "engine/draw/View.h"

namespace quillon {

/// One step of what a finger does to the interface. The mouse is finger 0.
struct PointerEvent {
  int Finger = 0;
  Vec2 Start;     ///< where it went down; all in pixels from the bottom left
  Vec2 Position;  ///< where it is
  Vec2 Delta;     ///< how far it went in this step; of the mouse wheel, its steps

  Vec2 WorldPosition() const { return View::ToWorld(Position); }
};

// What components can take. An event goes to the nearest object, from the one under the finger upwards, that has an
// active component which takes it, and there to all of them in their order.

/// A component that wants to know when a finger comes down on it.
class TakesPress {
 public:
  virtual void OnPress(const PointerEvent& event) = 0;
  /// When the finger is lifted, wherever that is, or when its drag is taken by another object.
  virtual void OnRelease(const PointerEvent&) {}

 protected:
  ~TakesPress() = default;
};

/// A press and a release over the same object, and no drag of another in between.
class TakesClick {
 public:
  virtual void OnClick(const PointerEvent& event) = 0;

 protected:
  ~TakesClick() = default;
};

/// A component that a finger can drag.
class TakesDrag {
 public:
  /// A finger went down that may come to drag it.
  virtual void OnDragPossible(const PointerEvent&) {}
  /// The finger has moved further than a hand trembles. The first step follows at once.
  virtual void OnDragBegan(const PointerEvent& event) = 0;
  virtual void OnDrag(const PointerEvent& event) = 0;
  virtual void OnDragEnded(const PointerEvent& event) = 0;

 protected:
  ~TakesDrag() = default;
};

/// A component that the mouse's wheel turns.
class TakesWheel {
 public:
  virtual void OnWheel(const PointerEvent& event) = 0;

 protected:
  ~TakesWheel() = default;
};

enum class SelectedBy { Pointer, Code };

/// Can be the one selected thing. A press selects the nearest of these, or nothing.
class TakesSelection {
 public:
  virtual void OnSelected() {}
  /// `by` tells who selected something else.
  virtual void OnDeselected(SelectedBy) {}

 protected:
  ~TakesSelection() = default;
};

}  // namespace quillon
