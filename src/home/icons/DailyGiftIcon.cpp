/*
 * Shows the daily gift's icon while a gift waits and the player's level suffices. Loading the
 * entities fetches the config and hands it to the inner half for its popup; from then on OnStep
 * follows the gift's clock.
 */
#include "home/icons/DailyGiftIcon.h"

#include "config/RemoteValues.h"
#include "config/models/rewards/VeskGiftConfigs.h"
#include "data/Game.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/UserEntity.h"
#include "popups/CombinedPopupManager.h"

namespace quillon {

void DailyGiftIconInner::ClickActionIcon() {
  BaseHomeIconInner::ClickActionIcon();
  if (CombinedPopupManager* popups = CombinedPopupManager::GetInstance()) popups->ShowDailyGift(config_);
}

void DailyGiftIconOuter::OnEvent(CommonEvents::EntitiesLoaded) {
  config_ = Remote<VeskDailyGiftConfig>();
  DailyGiftEntity& gift = PlayedGame().RewardMechanicEntity->DailyGift;
  if (gift.CurrentStartTimeSecond == 0) gift.FollowClock();
  if (auto* inner = dynamic_cast<DailyGiftIconInner*>(InnerParent.Get())) inner->Initialize(config_);
  levelRequirementMet_ = HasReachedLevel();
  if (!levelRequirementMet_) Disable();
}

void DailyGiftIconOuter::OnEvent(MetaEvents::MetaPageEnabled) {
  // Once met, the requirement stays met.
  levelRequirementMet_ = levelRequirementMet_ || HasReachedLevel();
}

bool DailyGiftIconOuter::HasReachedLevel() const {
  // Without a config the level never counts as reached, and OnStep leaves the icon alone.
  return config_ && PlayedGame().UserEntity->Level >= config_->ShowLevel;
}

void DailyGiftIconOuter::OnStep() {
  if (!levelRequirementMet_) return;
  DailyGiftEntity& gift = PlayedGame().RewardMechanicEntity->DailyGift;
  gift.FollowClock();
  // Equal values mean a mismatch: waiting but disabled, or shown with nothing waiting. Otherwise
  // nothing is called, which spares a reordering at every step.
  if (gift.IsWaiting() == IsDisabled()) IsDisabled() ? Enable() : Disable();
}

Task<IconInitResponse> DailyGiftIconOuter::InitAction(IconTurn) {
  InitActionInvoked = true;
  co_return IconInitResponse::Continue;
}

}  // namespace quillon
