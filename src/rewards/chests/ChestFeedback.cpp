/*
 * Plays what is heard and felt of a chest; its music starts and stops by events on the bus.
 */
#include "rewards/chests/ChestFeedback.h"

#include "app/Feedback.h"
#include "events/SoundEvents.h"
#include "framework/core/EventBus.h"

namespace quillon {

Task<> PlayChestHop(SkeletonTrack idle, std::function<bool()> isWaiting) {
  constexpr double beforeItsEnd = 0.2;
  // An idle animation of 1.5 seconds gives its hop after 1.3.
  co_await Seconds(idle.AnimationEnd() - beforeItsEnd);
  // Asked after the wait, not before, because the chest may have been opened meanwhile.
  if (!isWaiting()) co_return;
  PlaySound(Sounds::ChestIdleJump);
  PlayHaptic(Haptic::ChestJump);
}

void PlayChestOpening() {
  PlaySound(Sounds::ChestOpen);
  PlayHaptic(Haptic::ChestOpen);
}

void StartChestMusic() { EventBus<SoundEvents::Play>::Raise({.Sound = Sounds::ChestAmb}); }

void StopChestMusic() { EventBus<SoundEvents::Stop>::Raise({.StopSecondaryMusic = true}); }

}  // namespace quillon
