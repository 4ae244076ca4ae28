/*
 * Sounds go out as an event on the bus, while haptics go straight to the played game's settings.
 */
#include "app/Feedback.h"

#include "data/Game.h"
#include "events/SoundEvents.h"
#include "framework/core/EventBus.h"

namespace quillon {

void PlaySound(Sounds sound) { EventBus<SoundEvents::PlayOneShot>::Raise({.Sound = sound}); }

void PlayHaptic(Haptic use) {
  // Needs a running game, since PlayedGame throws without one.
  const Game& game = PlayedGame();
  if (game.HapticSettings) game.HapticSettings->Play(use);
}

}  // namespace quillon
