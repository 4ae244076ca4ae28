#include "app/GameController.h"
#include "framework/core/MorvelBase.h"
#include "popups/CombinedPopupManager.h"
#include "seasonpass/SeasonPassGenericPopup.h"
#include "seasonpass/SeasonPassMainPopupCustom.h"

namespace quillon {

void CombinedPopupManager::OnEvent(MetaEvents::OpenSeasonPassPopup e) {
  if (!e.IsMain || MorvelBase::IsGameplay() || FindPopup<SeasonPassMainPopupCustom>()) return;
  ShowLayout<SeasonPassMainPopupCustom>("SeasonPassMainPopup", {.DisableBackground = true}, e.ActiveSeason);
}

void CommonPopupManager::OnEvent(MetaEvents::OpenSeasonPassGenericPopup e) {
  if (IsHomeDuringLevel()) return;
  float alpha = FindPopup<SeasonPassMainPopupCustom>() ? 0.9f : 0.8f;
  Show<SeasonPassGenericPopup>({.DisableBackground = true, .Alpha = alpha}, e);
}

void CommonPopupManager::OnEvent(ShopEvents::OpenSeasonPassPurchaseSuccessPopup) {
  if (!MorvelBase::IsGameplay()) ReopenSeasonPass();
}

Task<> CommonPopupManager::ReopenSeasonPass() {
  auto* seasonPass = FindPopup<SeasonPassMainPopupCustom>();
  CloseLoadingPopup();
  if (seasonPass) seasonPass->ClosePopupClick(true);
  co_await NextFrame();
  GameController* game = GameController::Instance();
  if (game) EventBus<MetaEvents::OpenSeasonPassPopup>::Raise({.ActiveSeason = game->ActiveSeason, .IsMain = true});
}

}  // namespace quillon
