#pragma once
#include <optional>

#include "engine/tween/HasValue.h"
#include "engine/ui/PointerEvent.h"
#include "engine/ui/controls/Slider.h"

namespace quillon {

/// Lets the player move a content that is larger than the rectangle it is seen through, which is its parent's. It goes
/// on for a while when it is let go, and gives way a little at its ends. A drag that goes across it is for the view
/// around it.
///
///     { "name": "Terms", "ScrollView": { "Content": "Lines" }, "children": [
///       { "name": "Window", "rect": { "anchor": "stretch" }, "Mask": {}, "Image": { "Tint": "#00000000" }, "children":
///       [
///         { "name": "Lines", "rect": { "anchor": "stretchTop", "pivot": [0.5, 1] }, "VerticalGroup": {},
///           "ContentSizeFitter": { "FitsHeight": true } } ] } ] }
///
/// The clear picture lets a finger take hold between the rows. While the component is switched off, or locked, fingers
/// don't move it.
class ScrollView : public Component, public HasValue, public TakesDrag, public TakesWheel {
 public:
  Ref<Object> Content;
  bool IsHorizontal = false;
  bool IsVertical = true;
  bool HasInertia = true;
  bool IsElastic = true;
  Ref<Slider> Bar;  ///< shows the place, and moves it
  using Members = Fields<Field<&ScrollView::Content>, Field<&ScrollView::IsHorizontal>, Field<&ScrollView::IsVertical>,
                         Field<&ScrollView::HasInertia>, Field<&ScrollView::IsElastic>, Field<&ScrollView::Bar>>;

  float WheelStep = 120;  ///< how far a step of the mouse wheel goes; 0 leaves the wheel to the view around this one
  bool IsLocked = false;
  Vec2 Velocity;  ///< of the content, in units a second

  /// From 0 at the left and at the bottom to 1 at the right and at the top. What fits into the view stands at its left
  /// and at its top, whatever is asked for.
  virtual Vec2 NormalizedPosition() const;
  virtual void SetNormalizedPosition(Vec2 position);
  /// The same along the direction in which it scrolls, for tweens and bars.
  float GetValue() const override;
  void SetValue(float value) override;

  // Other code may pass drags on. A drag or an end without a beginning that was accepted does nothing.
  void OnDragPossible(const PointerEvent& event) override;
  void OnDragBegan(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnDragEnded(const PointerEvent& event) override;
  bool IsDragged() const { return finger_.has_value(); }
  void OnWheel(const PointerEvent& event) override;

  void OnCreated() override;
  void OnStep() override;
  void OnDisabled() override;

 protected:
  /// What the content is seen through: its parent. None without a content.
  Object* Window() const { return Content ? Content->Parent() : nullptr; }
  /// Its rectangle and the content's, in its units.
  Rect ViewRect() const;
  Rect ContentRect() const;
  void Move(Vec2 by);
  /// Says that the content now counts from another place, though nothing has moved for the eye.
  void Recount(Vec2 by);
  /// The content was moved: the chance to make more of it.
  virtual void OnMoved() {}
  /// How far it stands beyond a place where it could rest.
  Vec2 Overshoot() const;

 private:
  void Glide(float seconds);
  void MeasureVelocity(float seconds);
  Vec2 PointOf(const PointerEvent& event) const;

  std::optional<int> finger_;
  Ref<Object> outer_;  ///< gets the present drag
  Vec2 fingerStart_, contentStart_, last_;
};

}  // namespace quillon
