/*
 * Works out from the local clock whether today's gift is still to be picked, and shows or hides
 * the icon accordingly. Loading the entities begins the first gift day; OnStep begins the later
 * ones once the level is reached.
 */
#include "home/icons/DailyGiftIconOuter.h"

#include "app/GameController.h"
#include "config/Features.h"
#include "config/VeskClient.h"
#include "config/models/rewards/VeskGiftConfigs.h"
#include "data/persistence/SaveManager.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/UserEntity.h"
#include "framework/utils/UtilsDate.h"
#include "home/icons/FeatureIcons.h"

namespace quillon {

// The division turns milliseconds into the seconds in which the gift's times are kept.
static std::int64_t LocalSeconds() { return std::int64_t(GameController::CurrentTimeLocal() / 1000); }

static void BeginGiftDay(DailyGiftEntity& gift) {
  gift.CurrentStartTimeSecond = LocalSeconds();
  SaveManager::SaveRewardMechanicEntity();
}

void DailyGiftIconOuter::OnEvent(CommonEvents::EntitiesLoaded) {
  config_ = VeskClient::GetFeatureValue<VeskDailyGiftConfig>(Features::KeyDailyGiftConfig);
  DailyGiftEntity& gift = PlayedGame().RewardMechanicEntity->DailyGift;
  if (gift.CurrentStartTimeSecond == 0) BeginGiftDay(gift);
  if (auto* inner = dynamic_cast<DailyGiftIconInner*>(InnerParent.Get())) inner->Initialize(config_);
  levelRequirementMet_ = HasReachedLevel();
  if (!levelRequirementMet_) Disable();
}

void DailyGiftIconOuter::OnEvent(MetaEvents::MetaPageEnabled) {
  levelRequirementMet_ = levelRequirementMet_ || HasReachedLevel();
}

bool DailyGiftIconOuter::HasReachedLevel() const {
  return config_ && PlayedGame().UserEntity->Level >= config_->ShowLevel;
}

void DailyGiftIconOuter::OnStep() {
  if (!levelRequirementMet_) return;
  constexpr std::int64_t day = UtilsDate::OneDayInSeconds;
  DailyGiftEntity& gift = PlayedGame().RewardMechanicEntity->DailyGift;
  const std::int64_t now = LocalSeconds();
  // A clock slightly behind the last claim counts as a slip: no new day begins and the icon stays
  // hidden. A larger gap is treated as another day.
  const bool clockWentBack =
      now < gift.ClaimTimeSecond && gift.ClaimTimeSecond - now <= UtilsDate::MostClockSlipSeconds;
  // Whole division compares day numbers, not elapsed time: second 86399 is in day 0, second 86400
  // in day 1.
  if (!clockWentBack && gift.CurrentStartTimeSecond / day != now / day) {
    // Whichever clock was wrong, one gift a day is enough, and the next comes tomorrow.
    if (now < gift.CurrentStartTimeSecond && now < gift.ClaimTimeSecond) gift.SetBackTimeSecond = now;
    // Comes after the check above, which needs the old start time, and saves the set-back time
    // along with the new one.
    BeginGiftDay(gift);
  }

  // Say the claim was on day 10 and the clock now says day 7, beyond the slip. Day 7 is noted as
  // set back and gives nothing; on day 8, if still beyond the slip, neither time matches and the
  // gift waits.
  const bool isWaiting =
      !clockWentBack && gift.ClaimTimeSecond / day != now / day && gift.SetBackTimeSecond / day != now / day;
  if (isWaiting == IsDisabled()) isWaiting ? Enable() : Disable();
}

Task<IconInitResponse> DailyGiftIconOuter::InitAction(IconTurn) {
  InitActionInvoked = true;
  co_return IconInitResponse::Continue;
}

}  // namespace quillon
