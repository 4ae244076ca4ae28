#pragma once
#include "engine/tween/HasValue.h"
#include "engine/ui/Image.h"
#include "engine/ui/PointerEvent.h"
#include "engine/ui/controls/Signal.h"

namespace quillon {

/// Where the higher values of a slider are.
enum class SlideTo : std::uint8_t { Right, Left, Top, Bottom };

/// A value from 0 to 1 with a knob that can be moved, a picture that fills up, or both. A progress bar is one whose
/// pictures take no taps.
///
///     { "name": "Volume", "Image": { "Sprite": "control/slider" }, "Slider": { "Fill": "Fill", "Knob": "Knob" },
///       "children": [ { "name": "Fill", "rect": { "anchor": "stretch" },
///                       "Image": { "Sprite": "control/slider-fill", "Fill": "Left" } },
///                     { "name": "Knob", "Image": { "Sprite": "control/slider-knob" } } ] }
class Slider : public Component, public HasValue, public TakesPress, public TakesDrag, public TakesSelection {
  float value_ = 0;

 public:
  SlideTo Direction = SlideTo::Right;
  Ref<Image> Fill;
  Ref<Object> Knob;  ///< moves from one edge of its parent to the other
  Signal<float> Changed;
  using Members = Fields<Field<&Slider::value_, "Value">, Field<&Slider::Direction>, Field<&Slider::Fill>,
                         Field<&Slider::Knob>, Field<&Slider::Changed>>;

  float GetValue() const override { return value_; }
  void SetValue(float value) override;
  void SetWithoutNotice(float value);

  void OnCreated() override { SetWithoutNotice(value_); }
  void OnPress(const PointerEvent& event) override;
  void OnDragBegan(const PointerEvent&) override {}
  void OnDrag(const PointerEvent& event) override;
  void OnDragEnded(const PointerEvent&) override {}

 private:
  float ValueAt(Vec2 worldPoint) const;

  float hold_ = 0;  ///< how far beside the finger the knob was taken
};

}  // namespace quillon
