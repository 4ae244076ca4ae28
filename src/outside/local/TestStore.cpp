/*
 * Shows one question at a time and hands the player's choice to the callback that came with it.
 */
#include "outside/local/TestStore.h"

#include "engine/scene/Object.h"
#include "engine/ui/Text.h"
#include "events/SoundEvents.h"
#include "framework/core/EventBus.h"
#include "outside/OutsideWindow.h"

namespace quillon {

void TestStore::Ask(const std::string& titleKey, const std::string& price, std::function<void(bool)> answered) {
  Title->SetKey(titleKey);
  Price->SetContent(price);
  answered_ = std::move(answered);
  EventBus<SoundEvents::PlayOneShot>::Raise({.Sound = Sounds::PopupOpen});
}

void TestStore::Answer(bool buys) {
  if (!answered_) return;
  EventBus<SoundEvents::PlayOneShot>::Raise({.Sound = Sounds::ButtonPress});
  Owner().Get<OutsideWindow>()->Close();
  // The callback leaves its place before it runs, so a second press finds none, and it may ask
  // again itself.
  std::exchange(answered_, nullptr)(buys);
}

}  // namespace quillon
