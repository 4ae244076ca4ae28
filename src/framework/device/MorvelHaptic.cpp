/*
 * Plays trembles on a haptics device, choosing the item for the kind of phone. OnCreated finds the
 * device and whether it is supported, Initialize then starts it, and only after that does Play
 * reach it.
 */
#include "framework/device/MorvelHaptic.h"

#include "engine/Run.h"
#include "framework/core/LogManager.h"
#include "framework/utils/UtilsGeneral.h"
#include "outside/LocalHaptics.h"

namespace quillon {

void HapticItem::Play(Haptics& device) const {
  // Set before the pattern starts, so that the device already knows what to play instead.
  device.SetFallbackPreset(FallbackPreset);
  switch (Pattern) {
    case Type::CONSTANT:
      return device.PlayConstant(Amplitude, Frequency, Duration);
    case Type::EMPHASIS:
      return device.PlayEmphasis(Amplitude, Frequency);
    case Type::PRESET:
      return device.PlayPreset(Preset);
  }
}

void MorvelHaptic::OnCreated() {
  MorvelSubscriber::OnCreated();
  // A device that was set before creation is kept.
  if (!Device) Device = std::make_shared<LocalHaptics>(Run::Current().Answers());
  isSupported_ = Device->IsSupported() && UtilsGeneral::IsSupportedPlatform();
}

bool MorvelHaptic::Initialize(bool isEnabled) {
  auto word = [](bool answer) { return answer ? "True" : "False"; };
  LogManager::LogAll("Haptics: IsSupported = ", word(isSupported_),
                     ", MeetsAdvancedRequirements= ", word(Device->MeetsAdvancedRequirements()));
  // SetEnabled also looks at isSupported_, so a wish to enable has no effect on a device without
  // support, or before OnCreated has run.
  SetEnabled(isEnabled);
  if (isSupported_) {
    isInitialized_ = true;
    Device->Initialise();
  }
  return isInitialized_;
}

void MorvelHaptic::Play(const Asset<HapticLevel>& hapticLevel) {
  // A player's switch, a started device and a level are all needed; a level without an item for
  // this phone stays silent too.
  if (!isEnabled_ || !isInitialized_ || !hapticLevel) return;
  const Asset<HapticItem>& item = UtilsGeneral::IsDeviceIOS() ? hapticLevel->ItemIos : hapticLevel->ItemAndroid;
  if (item) item->Play(*Device);
}

/// Some phones give the motor to whoever fills the screen.
void MorvelHaptic::OnEvent(SDKEvents::HapticStatusChange e) {
  if (!UtilsGeneral::IsDeviceIOS() || !isSupported_) return;
  e.HasFocused ? Device->Initialise() : Device->Release();
}

}  // namespace quillon
