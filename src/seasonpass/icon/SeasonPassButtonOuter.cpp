/*
 * Links the season's icon to the game's events and to the icons' turns at home. The inner icon
 * does the drawing; this part checks that the season is available before it asks for a redraw or a
 * flight. InitAction starts the flight and clears the waiting tokens in the save.
 */
#include "seasonpass/icon/SeasonPassButtonOuter.h"

#include "data/persistence/SaveManager.h"
#include "data/records/shop/ActiveSeason.h"
#include "seasonpass/SeasonLook.h"
#include "seasonpass/icon/SeasonPassButtonInner.h"

namespace quillon {

SeasonPassButtonInner& SeasonPassButtonOuter::Inner() const {
  // Throws std::bad_cast if InnerParent is another kind of icon.
  return dynamic_cast<SeasonPassButtonInner&>(*InnerParent);
}

Task<IconInitResponse> SeasonPassButtonOuter::InitAction(IconTurn) {
  InitActionInvoked = true;
  const auto saved = CurrentSeason().SeasonPassItemEntity;
  if (!CurrentSeason().Available || CurrentSeason().ShowEligible || IsDisabled() || saved->WaitingTokenPoint <= 0) {
    co_return IconInitResponse::Continue;
  }
  // Shared, because the callback may outlive this coroutine. A destroyed icon might not call it,
  // so the wait below also ends on destruction.
  const auto hasStarted = std::make_shared<bool>(false);
  Inner().AnimateToken(nullptr, [hasStarted] { *hasStarted = true; }, saved->WaitingTokenPoint);
  co_await Until([this, hasStarted] { return *hasStarted || IsObjectDestroyed(); });
  // Cleared and saved once the flight has begun, so that the next turn doesn't fly the same tokens
  // again.
  saved->WaitingTokenPoint = 0;
  SaveManager::SaveSeasonPassEntity();
  co_return IconInitResponse::ContinueTokenAnimated;
}

void SeasonPassButtonOuter::OnDisabled() {
  BaseHomeIconOuter::OnDisabled();
  InitActionInvoked = false;
}

void SeasonPassButtonOuter::OnEvent(MetaEvents::UpdateSeasonPassIcon) {
  if (CurrentSeason().Available) Inner().UpdateButtonAfterClaimClick();
}

void SeasonPassButtonOuter::OnEvent(ShopEvents::PurchasePackageClick e) {
  if (!e.IsSeasonPass || !CurrentSeason().Available) return;
  const std::int32_t count = CurrentSeason().CountUnclaimedRewards(WaitingPoints::LeftOut);
  // A count of 0 leaves the badge as it is, since an empty text would remove it.
  if (count > 0) Inner().ArrangeNotification(std::to_string(count));
}

void SeasonPassButtonOuter::OnEvent(MetaEvents::SeasonPassRewardUpdate e) {
  if (e.Reward) SeasonPassButtonInner::AddRewardsToAnimation(*e.Reward);
}

}  // namespace quillon
