/*
 * Turns the pointer's place into a share of the track and shows that share as a fill amount and as
 * knob anchors. Press and drag go through ValueAt to SetValue, which raises Changed if the stored
 * value differs. OnPress has to come first, as it sets the hold_ that OnDrag adds.
 */
#include "engine/ui/controls/Slider.h"

#include "engine/scene/Object.h"

namespace quillon {

// Relies on Right and Left standing before Top in the enum.
static Axis AxisOf(SlideTo direction) { return direction < SlideTo::Top ? Axis::Across : Axis::Down; }
static bool IsReversed(SlideTo direction) { return direction == SlideTo::Left || direction == SlideTo::Bottom; }

void Slider::SetValue(float value) {
  float old = value_;
  SetWithoutNotice(value);
  if (value_ != old) Changed(value_);
}

void Slider::SetWithoutNotice(float value) {
  value_ = AsShare(value);
  if (Fill) Fill->FillAmount = value_;
  if (!Knob) return;
  Transform& knob = Knob->Place();
  Vec2 min = knob.AnchorMin(), max = knob.AnchorMax();
  Axis axis = AxisOf(Direction);
  Along(axis, min) = Along(axis, max) = IsReversed(Direction) ? 1 - value_ : value_;
  knob.SetAnchors(min, max);
}

float Slider::ValueAt(Vec2 worldPoint) const {
  const Transform& track = Knob && Knob->Parent() ? Knob->Parent()->Place() : Place();
  Rect rect = track.LocalRect();
  Axis axis = AxisOf(Direction);
  float share =
      Along(axis, track.World().Inverse() * worldPoint - rect.Low()) / std::max(1.f, Along(axis, rect.Size()));
  return IsReversed(Direction) ? 1 - share : share;
}

void Slider::OnPress(const PointerEvent& event) {
  Vec2 point = event.WorldPosition();
  bool isOnKnob = Knob && Knob->Place().LocalRect().Contains(Knob->Place().World().Inverse() * point);
  // With the value at 0.5 and the knob pressed at 0.47, the hold is 0.03, so the knob doesn't
  // jump.
  hold_ = isOnKnob ? value_ - ValueAt(point) : 0;
  SetValue(ValueAt(point) + hold_);
}

void Slider::OnDrag(const PointerEvent& event) { SetValue(ValueAt(event.WorldPosition()) + hold_); }

}  // namespace quillon
