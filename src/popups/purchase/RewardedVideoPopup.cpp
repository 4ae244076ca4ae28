/*
 * Offers coins for an ad and gives them once the ad reports that they are earned. The type picks
 * the amount from the config, once for the label and again when paying, so it is the type that
 * travels with the ad's callback. Without a config the label isn't filled and nothing is paid.
 */
#include "popups/purchase/RewardedVideoPopup.h"

#include "app/CommonPopupManager.h"
#include "config/models/shop/VeskRewardedConfig.h"
#include "data/Game.h"
#include "data/assets/AssetHolders.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/CurrencyEntity.h"
#include "events/kinds/TriggerPrefix.h"
#include "popups/RewardedAds.h"
#include "rewards/Giving.h"
#include "rewards/RewardAnimationController.h"
#include "services/MediationSDKController.h"

namespace quillon {

static std::optional<std::int32_t> CoinsFor(RewardedVideoPopupType type) {
  auto config = VeskRewardedConfig::GetRewardedConfig();
  if (!config) return std::nullopt;
  switch (type) {
    case RewardedVideoPopupType::LevelWin:
      return config->LevelWinOffer.RewardCoinAmount;
    case RewardedVideoPopupType::Shop:
      return config->ShopOffer.RewardCoinAmount;
  }
  // A type outside the two cases yields 0, which the label would show as "+0" and GiveReward turns
  // down.
  return 0;
}

void RewardedVideoPopup::Initialize(RewardedVideoPopupType type) {
  if (auto common = MainAssetHolder::GetCommonAssetHolder()) coinCount->SetColor(common->AltTextColor);
  // Kept before the config is looked up, so the type is right for the ad even when no amount was
  // found at this moment.
  activeRewardedVideoType_ = type;
  std::optional<std::int32_t> coins = CoinsFor(type);
  if (!coins) return;
  coinCount->SetContent("+" + std::to_string(*coins));
  ReportRewardedOpportunity("RewardedVideoPopup");
}

void RewardedVideoPopup::ClickActionWatch() {
  if (!IsRewardedAdAtHand(TriggerPrefix::RewardedPopup, warningContainer)) return;
  // A player who has watched the ad gets the coins, even if the popup is gone by then.
  auto end = [type = activeRewardedVideoType_, popup = Ref(*this)](bool isEarned) {
    // Uses only the captured copies and a static method, never the popup's own members.
    if (isEarned) GiveReward(type, popup);
  };
  ShowRewardedAd(TriggerPrefix::RewardedPopup, end, warningContainer);
}

void RewardedVideoPopup::GiveReward(RewardedVideoPopupType type, Ref<RewardedVideoPopup> popup) {
  const std::int32_t coins = CoinsFor(type).value_or(0);
  if (coins <= 0) return;
  GiveToPlayer(CurrencyType::Coin, coins, TriggerPrefix::RewardedPopup);
  // The coins are already given here, so neither the animation nor the closing below decides
  // whether the player gets them.
  PlayedGame().RewardAnimationController->AnimateWaitingRewards();
  if (popup) popup->ClosePopupClickNoTutorial(true);
}

void CommonPopupManager::OnEvent(SDKEvents::TriggerRewardedVideoPopup e) {
  if (MediationSDKController::AreAdsOn()) Show<RewardedVideoPopup>({}, e.Type);
}

}  // namespace quillon
