/*
 * Drives the chest screen by taps: while the chest is active a tap lifts the lid, otherwise it
 * hides the screen and closes the tower found among its parents.
 */
#include "features/streak/StreakChestPopup.h"

#include "events/MetaEvents.h"
#include "features/streak/StreakPopup.h"
#include "framework/core/InputBlock.h"

namespace quillon {

Task<> StreakChestPopup::ShowReward(std::string skin) {
  InputBlock block;
  Open("key_reward_exclaim");
  co_await GrowChest(*ChestSkeleton, skin);
  // The screen may be destroyed during the wait, and Frame must not be touched then.
  if (IsObjectDestroyed()) co_return;
  Frame->SetActive(false);
  block.Release();
}

void StreakChestPopup::ClickActionChest() {
  if (IsChestActive()) {
    LiftLid();
    return;
  }
  Owner().SetActive(false);
  Owner().GetInParents<StreakPopup>()->ClosePopupAfterReward();
}

Task<> StreakChestPopup::LiftLid() {
  InputBlock block;
  co_await OpenChest();
  block.Release();
}

/// Only a screen that was shown was ever created.
void StreakChestPopup::OnDestroyed() {
  PlayHomeMusic();
  EventBus<MetaEvents::LadderOfFameChestScreenDismissed>::Raise({});
}

}  // namespace quillon
