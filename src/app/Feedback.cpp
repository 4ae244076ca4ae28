#include "app/Feedback.h"

#include "app/GameController.h"
#include "events/SoundEvents.h"
#include "framework/core/EventBus.h"

namespace quillon {

void PlaySound(Sounds sound) { EventBus<SoundEvents::PlayOneShot>::Raise({.Sound = sound}); }

void PlayHaptic(Haptic use) {
  const GameController& game = PlayedGame();
  if (game.HapticSettings) game.HapticSettings->Play(use);
}

}  // namespace quillon
