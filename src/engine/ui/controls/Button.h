#pragma once
#include "engine/ui/PointerEvent.h"
#include "engine/ui/controls/FaceChange.h"
#include "engine/ui/controls/Signal.h"

namespace quillon {

/// Something to tap. Under the finger its face sinks, and all that stands on it, if there is a picture for that
/// ("button/large-green-pressed" for "button/large-green"); else it gets darker. One that can't be clicked is grey, but
/// still keeps taps from what lies behind it.
///
///     { "name": "Play", "Image": { "Sprite": "button/large-green" }, "Button": { "Clicked": "HomePage.Play" },
///       "children": [ { "name": "Label", "Text": { "Key": "key_play", "Style": "button" } } ] }
class Button : public DrawFrame, public TakesPress, public TakesClick, public TakesSelection {
 public:
  Signal<> Clicked;
  bool IsClickable = true;
  bool ShowsState = true;  ///< off for those that others give a look, and for those without any
  using Members = Fields<Field<&Button::Clicked>, Field<&Button::IsClickable>, Field<&Button::ShowsState>>;

  void OnPress(const PointerEvent& event) override;
  void OnRelease(const PointerEvent& event) override;
  void OnClick(const PointerEvent& event) override;

  void Apply(DrawScope& scope) const override;
  void OnDisabled() override;

 private:
  struct Sunken {
    Ref<Object> What;
    Vec2 Place;
  };

  void Rise();

  bool isPressed_ = false;
  bool isSunken_ = false;
  FaceChange face_;
  std::vector<Sunken> sunken_;  ///< what stands on it
};

}  // namespace quillon
