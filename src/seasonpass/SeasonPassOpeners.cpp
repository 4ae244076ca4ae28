/*
 * Turns season events into popups. The main and info popups open at home, and the generic one
 * wherever its event is raised. After a purchase the path forks: a level gets the success popup,
 * while home closes the season popup and raises the event that opens it afresh.
 */
#include "app/CombinedSceneController.h"
#include "data/Game.h"
#include "framework/core/InputBlock.h"
#include "framework/core/MorvelBase.h"
#include "popups/CombinedPopupManager.h"
#include "seasonpass/popups/SeasonPassGenericPopup.h"
#include "seasonpass/popups/SeasonPassInfoPopups.h"
#include "seasonpass/track/SeasonPassMainPopupCustom.h"

namespace quillon {

void CombinedPopupManager::OnEvent(MetaEvents::OpenSeasonPassPopup e) {
  if (!e.ActiveSeason || !e.ActiveSeason->Available) return;
  // Both flags may be set; the info popup is then shown before the main one.
  if (e.IsInfo && !MorvelBase::IsGameplay()) Show<SeasonPassInfoPopup>({.Alpha = 0.9f}, e.ActiveSeason);
  if (!e.IsMain || MorvelBase::IsGameplay() || FindPopup<SeasonPassMainPopupCustom>()) return;
  ShowLayout<SeasonPassMainPopupCustom>("SeasonPassMainPopup", {.DisableBackground = true}, e.ActiveSeason);
}

void CommonPopupManager::OnEvent(MetaEvents::OpenSeasonPassGenericPopup e) {
  if (!e.ActiveSeason->SeasonPassItemEntity) return;
  float alpha = FindPopup<SeasonPassMainPopupCustom>() ? 0.9f : 0.8f;
  Show<SeasonPassGenericPopup>({.DisableBackground = true, .Alpha = alpha}, e);
}

void CommonPopupManager::OnEvent(ShopEvents::OpenSeasonPassPurchaseSuccessPopup) {
  MorvelBase::IsGameplay() ? SeasonPassPurchaseSuccessPopup::Open() : void(ReopenSeasonPass());
}

Task<> CommonPopupManager::ReopenSeasonPass() {
  auto* seasonPass = FindPopup<SeasonPassMainPopupCustom>();
  CloseLoadingPopup();
  // The old popup must be gone before the event below, since its handler opens nothing while
  // FindPopup still finds one. Hence the close and then a frame's wait.
  if (seasonPass) seasonPass->ClosePopupClick(true);
  InputBlock block;  // nothing else opens in between
  co_await NextFrame();
  block.Release();
  if (CombinedSceneController::IsLevelOnScreen()) co_return;  // the store has answered on the way there
  EventBus<MetaEvents::OpenSeasonPassPopup>::Raise({.ActiveSeason = PlayedGame().ActiveSeason, .IsMain = true});
}

}  // namespace quillon
