#pragma once
#include <memory>

#include "events/SDKEvents.h"
#include "framework/core/MorvelSubscriber.h"
#include "framework/device/HapticLevel.h"

namespace quillon {

class Haptics;

/// Lets the device tremble, if it can and the player wants it.
class MorvelHaptic : public MorvelSubscriber, public IEventReceiver<SDKEvents::HapticStatusChange> {
 public:
  Asset<HapticLevel> LowDefault;
  Asset<HapticLevel> MediumDefault;
  Asset<HapticLevel> HighDefault;
  using Members =
      Fields<Field<&MorvelHaptic::LowDefault>, Field<&MorvelHaptic::MediumDefault>, Field<&MorvelHaptic::HighDefault>>;

  /// The motor of the device.
  std::shared_ptr<Haptics> Device;

  /// False if the device can't tremble.
  bool Initialize(bool isEnabled);
  bool IsEnabled() const { return isEnabled_; }
  void SetEnabled(bool isEnabled) { isEnabled_ = isSupported_ && isEnabled; }

  void Play(const Asset<HapticLevel>& hapticLevel);
  void PlayLowDefault() { Play(LowDefault); }
  void PlayMediumDefault() { Play(MediumDefault); }
  void PlayHighDefault() { Play(HighDefault); }

  void OnCreated() override;

 private:
  void OnEvent(SDKEvents::HapticStatusChange e) override;

  bool isSupported_ = false;
  bool isInitialized_ = false;
  bool isEnabled_ = false;
};

}  // namespace quillon
