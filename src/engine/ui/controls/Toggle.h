#pragma once
#include "engine/scene/References.h"
#include "engine/ui/PointerEvent.h"
#include "engine/ui/controls/Signal.h"

namespace quillon {

/// A switch. It reports each change, also those made by code, at once and once.
///
///     { "name": "Sound", "Toggle": { "IsOn": true, "OnLook": "On", "OffLook": "Off", "Changed": "Settings.SetSound" },
///       "children": [ { "name": "On", "Image": { "Sprite": "control/toggle-on" } },
///                     { "name": "Off", "Image": { "Sprite": "control/toggle-off" } } ] }
class Toggle : public Component, public TakesClick, public TakesSelection {
  bool isOn_ = false;

 public:
  Ref<Object> OnLook, OffLook;  ///< of which one is shown
  Signal<bool> Changed;
  using Members =
      Fields<Field<&Toggle::isOn_, "IsOn">, Field<&Toggle::OnLook>, Field<&Toggle::OffLook>, Field<&Toggle::Changed>>;

  bool IsOn() const { return isOn_; }
  void SetOn(bool on);
  void SetWithoutNotice(bool on);

  void OnCreated() override { SetWithoutNotice(isOn_); }
  void OnClick(const PointerEvent&) override { SetOn(!isOn_); }
};

}  // namespace quillon
