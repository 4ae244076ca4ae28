/*
 * Looks up the entry for a moment of the game and plays it on the shell's haptic, with its own
 * level or one of three default strengths. A moment without an entry is not felt.
 */
#include "app/HapticSettings.h"

#include "framework/core/MorvelBase.h"
#include "framework/device/MorvelHaptic.h"

namespace quillon {

void HapticSettings::Play(HapticUseFor use) const {
  // If a moment is listed twice, the first entry counts.
  auto item = std::ranges::find(HapticSettingsList, use, &HapticSettingsItem::HapticUseForEnum);
  if (item != HapticSettingsList.end()) item->Play();
}

void HapticSettings::HapticSettingsItem::Play() const {
  MorvelBase* shell = MorvelBase::Instance();
  // Without a shell or its haptic, this does nothing.
  if (!shell || !shell->MorvelHaptic) return;
  MorvelHaptic& haptic = *shell->MorvelHaptic;
  if (!UseDefaultVibration) return haptic.Play(CustomHapticLevel);
  switch (DefaultVibrationType) {
    case VibrationTypeDefault::Light:
      return haptic.PlayLowDefault();
    case VibrationTypeDefault::Medium:
      return haptic.PlayMediumDefault();
    case VibrationTypeDefault::High:
      return haptic.PlayHighDefault();
  }
}

}  // namespace quillon
