#include "seasonpass/icon/SeasonPassButtonOuter.h"

#include "app/GameController.h"
#include "data/persistence/SaveManager.h"
#include "seasonpass/ActiveSeason.h"
#include "seasonpass/SeasonLook.h"
#include "seasonpass/icon/SeasonPassButtonInner.h"

namespace quillon {

SeasonPassButtonInner& SeasonPassButtonOuter::Inner() const {
  return dynamic_cast<SeasonPassButtonInner&>(*InnerParent);
}

Task<IconInitResponse> SeasonPassButtonOuter::InitAction(IconTurn) {
  InitActionInvoked = true;
  const auto saved = CurrentSeason().SeasonPassItemEntity;
  if (!CurrentSeason().Available || CurrentSeason().ShowEligible || IsDisabled() || saved->WaitingTokenPoint <= 0) {
    co_return IconInitResponse::Continue;
  }
  const auto hasStarted = std::make_shared<bool>(false);
  Inner().AnimateToken(nullptr, [hasStarted] { *hasStarted = true; }, saved->WaitingTokenPoint);
  co_await Until([this, hasStarted] { return *hasStarted || IsObjectDestroyed(); });
  saved->WaitingTokenPoint = 0;
  SaveManager::SaveSeasonPassEntity();
  co_return IconInitResponse::ContinueTokenAnimated;
}

void SeasonPassButtonOuter::OnDisabled() {
  BaseHomeIconOuter::OnDisabled();
  InitActionInvoked = false;
}

void SeasonPassButtonOuter::CheckSeason() {
  if (!CurrentSeason().Available) return;
  const auto saved = CurrentSeason().SeasonPassItemEntity;
  if (saved->IsFinished && saved->Removed) {
    if (saved->SetAndCheckIfInterval()) Inner().FindNextSeason();
  } else if (!SeasonPassButtonInner::IsUnlocked()) {
    Inner().DisableSelf();
  } else if (!saved->SetAndCheckIfInterval()) {
    Inner().EndSeason();
  }
}

void SeasonPassButtonOuter::OnEvent(MetaEvents::MetaDataInitialized) {
  CurrentSeason().SeasonPassButtonInner = Inner();
  Inner().SetCheckInit();
}

void SeasonPassButtonOuter::OnEvent(MetaEvents::MetaPageEnabled) {
  Inner().SetCheckInit();
  CheckSeason();
  const ActiveSeason& season = CurrentSeason();
  if (season.Available && season.SeasonPassItemEntity->WaitingPopupPoint > 0) SaveManager::SaveSeasonPassEntity();
}

void SeasonPassButtonOuter::OnEvent(MetaEvents::ForceFindActiveSeason e) {
  Inner().ForceFindActiveSeason(e.NextSeasonID);
}

void SeasonPassButtonOuter::OnEvent(MetaEvents::GenericSeasonPassPopupDismissed) { Inner().FindNextSeason(); }

void SeasonPassButtonOuter::OnEvent(MetaEvents::UpdateSeasonPassIcon) {
  if (CurrentSeason().Available) Inner().UpdateButtonAfterClaimClick();
}

void SeasonPassButtonOuter::OnEvent(ShopEvents::PurchasePackageClick e) {
  if (!e.IsSeasonPass || !CurrentSeason().Available) return;
  const std::int32_t count = CurrentSeason().CountUnclaimedRewards(WaitingPoints::LeftOut);
  if (count > 0) Inner().ArrangeNotification(std::to_string(count));
}

void SeasonPassButtonOuter::OnEvent(MetaEvents::SeasonPassRewardUpdate e) {
  if (e.Reward) SeasonPassButtonInner::AddRewardsToAnimation(*e.Reward);
}

}  // namespace quillon
