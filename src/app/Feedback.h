#pragma once
#include "app/HapticSettings.h"
#include "events/kinds/Sounds.h"

// What the player hears and feels, as far as his settings let him.
namespace quillon {

using Haptic = HapticSettings::HapticUseFor;

void PlaySound(Sounds sound);
void PlayHaptic(Haptic use);

}  // namespace quillon
