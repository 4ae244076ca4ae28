/*
 * Keeps the state and shows one of two looks, both updated before Changed is raised.
 */
#include "engine/ui/controls/Toggle.h"

namespace quillon {

void Toggle::SetOn(bool on) {
  if (on == isOn_) return;
  SetWithoutNotice(on);
  Changed(on);
}

void Toggle::SetWithoutNotice(bool on) {
  isOn_ = on;
  if (OnLook) OnLook->SetActive(on);
  if (OffLook) OffLook->SetActive(!on);
}

}  // namespace quillon
