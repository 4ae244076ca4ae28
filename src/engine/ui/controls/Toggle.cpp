#include "engine/ui/controls/Toggle.h"

namespace quillon {

void Toggle::SetOn(bool on) {
  if (on == isOn_) return;
  SetWithoutNotice(on);
  if (ToggleGroup* group = on ? Owner().GetInParents<ToggleGroup>() : nullptr) group->SwitchOffOthers(*this);
  Changed(on);
}

void Toggle::SetWithoutNotice(bool on) {
  isOn_ = on;
  if (OnLook) OnLook->SetActive(on);
  if (OffLook) OffLook->SetActive(!on);
}

void Toggle::OnClick(const PointerEvent&) {
  if (!isOn_ || !Owner().GetInParents<ToggleGroup>()) SetOn(!isOn_);
}

void ToggleGroup::SwitchOffOthers(const Toggle& toggle) const {
  std::vector<Toggle*> all;
  Owner().GetAllInChildren(all);
  for (Toggle* other : all) {
    if (other != &toggle) other->SetOn(false);
  }
}

}  // namespace quillon
