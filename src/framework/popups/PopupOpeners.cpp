/*
 * Opens the popups that a scene can show. An opener checks whether its popup may appear now, then
 * calls Show with a layout name, the opening options and often a callback that sets the popup up.
 * Requests come as direct calls, through static helpers that ask CombinedPopupManager for a
 * manager, or as events. Purchases take the longest path: a loading popup goes up, PurchaseResult
 * closes it or hands over to the success popup, and a season pass purchase raises a further event
 * that reopens the season pass a frame later.
 */
#include "app/DownloadPopup.h"
#include "app/GameController.h"
#include "competitions/LeaderboardEntity.h"
#include "config/Features.h"
#include "config/VeskClient.h"
#include "config/models/VeskAutoPopupConfig.h"
#include "engine/scene/Layouts.h"
#include "events/kinds/SpecialOfferType.h"
#include "features/FeatureGenericPopupBase.h"
#include "framework/core/MorvelBase.h"
#include "framework/popups/CombinedPopupManager.h"
#include "framework/popups/RewardedVideoPopup.h"
#include "gameplay/popups/LevelFailPopup.h"
#include "popups/BoosterPurchasePopup.h"
#include "popups/LevelStartPopup.h"
#include "popups/LoadingPopup.h"
#include "popups/MetaPopupManager.h"
#include "popups/PurchaseSuccessPopup.h"
#include "popups/WebViewPopup.h"
#include "seasonpass/SeasonPassGenericPopup.h"
#include "seasonpass/SeasonPassMainPopupCustom.h"
#include "services/SDKController.h"
#include "shop/ShopPopup.h"
#include "shop/SpecialOfferPopup.h"

/// The popups that every scene can show.
namespace quillon {

// Levels.

bool PopupManager::IsHomeDuringLevel() const {
  // The cast tells the home manager from the others by its class. Openers that check this do
  // nothing on home while a level runs, so an event heard by two managers cannot open the popup
  // from home as well.
  return dynamic_cast<const MetaPopupManager*>(this) && MorvelBase::IsGameplay();
}

void PopupManager::ShowLevelStartPopup(bool restart, bool nextLevel, bool crush) {
  if (!GameController::Instance() || IsHomeDuringLevel()) return;
  Show("LevelStartPopup", {.DisableBackground = true, .CrushPopups = crush},
       Initialize<LevelStartPopup>(restart, nextLevel));
}

// Goes through the direct opener, so that events and calls obey the same checks.
void PopupManager::OnEvent(MetaEvents::OpenLevelStartPopup e) { ShowLevelStartPopup(e.Restart, e.NextLevel, e.Crush); }

void PopupManager::ShowPreBoosterPopup(PreBoosterType type, bool restart) {
  Show("BoosterPopup", {}, Initialize<BoosterPurchasePopup>(type, restart));
}

// For callers that have no manager at hand. If there is none at the moment, the request is dropped
// silently.
void PopupManager::ShowPreBoosterPopupStatic(PreBoosterType type, bool restart) {
  if (PopupManager* manager = CombinedPopupManager::GetInstance()) manager->ShowPreBoosterPopup(type, restart);
}

void PopupManager::OpenDownloadPopup(const DownloadRequest& request) {
  Show("DownloadPopup", {.DisableBackground = true}, Initialize<DownloadPopup>(request));
}

void PopupManager::OpenFeaturePopup(const FeatureGenericPopupBase& popupTemplate, const PopupOpening& opening,
                                    const BasePopup::PopupCallback& callback) {
  Show(&popupTemplate, opening, callback);
}

// The shop and its offers.

void PopupManager::ShowShopPopup(const ShopRequest& request) {
  GameController* game = GameController::Instance();
  if (!game) return;
  // Only the fact that a fail popup was found is passed on, so the shop gets no pointer to it.
  bool isLevelLost = FindPopup<LevelFailPopup>();
  Show("ShopPopup", {.DisableBackground = true}, Initialize<ShopPopup>(request, isLevelLost));
}

void PopupManager::ShowShopPopupStatic(const ShopRequest& request) {
  if (PopupManager* manager = CombinedPopupManager::GetInstance()) manager->ShowShopPopup(request);
}

void PopupManager::OpenSpecialOfferPopup(SpecialOfferType type, std::shared_ptr<SpecialOfferData> offerData,
                                         bool isUserClick) {
  PopupOpening opening{.DisableBackground = true, .IsUserClick = isUserClick};
  // The super deal needs no offer data and passes null even if some was given. The two bundles
  // need theirs: without it no branch matches and nothing opens.
  if (type == SpecialOfferType::SuperDeal) {
    Show("SuperDealPopup", opening, Initialize<SpecialOfferPopup>(nullptr, isUserClick));
  } else if (type == SpecialOfferType::TrendyBundle && offerData) {
    Show("TrendyBundlePopup", opening, Initialize<SpecialOfferPopup>(offerData, isUserClick));
  } else if (type == SpecialOfferType::MakeoverBundle && offerData) {
    Show("MakeoverBundlePopup", opening, Initialize<SpecialOfferPopup>(offerData, isUserClick));
  }
}

void PopupManager::QueueSuperDealPopup() {
  SDKController* services = SDKController::Instance();
  if (!GameController::Instance() || !services || !services->SDKConfig) return;
  const std::vector<std::int32_t>& counts = services->SDKConfig->InterstitialOfferShowCounts;
  // The list holds exact counts, not thresholds: with 3 and 7 in it, the offer is queued when
  // InterstitialCount is 3 or 7, but not when it is 4.
  if (std::ranges::find(counts, services->InterstitialCount) == counts.end()) return;

  auto* popup = Layouts::Find<BaseFeaturePopup>("SuperDealPopup");
  auto config = VeskClient::GetFeatureValue<VeskAutoPopupConfig>(Features::KeyAutoPopupConfig);
  if (!popup || !config) return;
  auto open = [] {
    // Looks the manager up when it runs instead of capturing this, because the manager that queued
    // the offer may be gone by then.
    if (PopupManager* manager = Instance()) manager->OpenSpecialOfferPopup(SpecialOfferType::SuperDeal, nullptr, false);
  };
  config->InsertFeatureAutoPopup(*popup, open, false, popup->GetName());
}

// Purchases.

void PopupManager::CloseLoadingPopup() { DismissPopup(FindPopup<LoadingPopup>(), true); }

void PopupManager::OnEvent(ShopEvents::TriggerLoadingPopup) {
  // A repeated trigger keeps the loading popup that is already there, so that a single dismissal
  // is enough.
  if (!FindPopup<LoadingPopup>()) Show("LoadingPopup", {.DisableBackground = true});
}

void PopupManager::OnEvent(ShopEvents::DismissLoadingPopup) { CloseLoadingPopup(); }

BasePopup* PopupManager::ShowInterstitialLoadingScreen() {
  return Show("AdDelayPopup", {.DisableBackground = true, .Alpha = 0, .CrushPopups = true});
}

void PopupManager::ShowPurchaseFailurePopup() {
  // The callback looks the loading popup up when it runs, so no pointer to it has to be kept until
  // then.
  Show("PurchaseFailurePopup", {.DisableBackground = true, .CrushPopups = true},
       [this](BasePopup&) { CloseLoadingPopup(); });
}

void PopupManager::ShowNotEnoughCosmeticCurrencyPopup() {
  Show("NotEnoughCosmeticCurrencyPopup", {.DisableBackground = true}, [this](BasePopup&) { CloseLoadingPopup(); });
}

void PopupManager::ShowPurchaseSuccessPopup() {
  // A second success while the popup is open does not stack another one on top.
  if (IsPopupOfTypeActive<PurchaseSuccessPopup>()) return;
  Show("PurchaseSuccessPopup", {.DisableBackground = true}, [this](BasePopup&) { CloseLoadingPopup(); });
}

// An ordinary success leaves the loading popup to the callback of the success popup. A failure
// closes it here and stops. A season pass success closes it too, then raises the season pass
// event, and last announces the player's name and picture with IsSeasonPass set, provided there is
// a leaderboard record to take them from.
void PopupManager::OnEvent(ShopEvents::PurchaseResult e) {
  if (!e.ShowResultPopup) return;
  if (e.IsSuccess && !e.IsSeasonPass) return ShowPurchaseSuccessPopup();

  CloseLoadingPopup();
  if (!e.IsSuccess) return;
  EventBus<ShopEvents::OpenSeasonPassPurchaseSuccessPopup>::Raise({e.TransactionID});
  GameController* game = GameController::Instance();
  if (!game || !game->LeaderboardEntity) return;
  // The owner of a season pass stands out among the others.
  const LeaderboardEntity& player = *game->LeaderboardEntity;
  EventBus<MetaEvents::OnChangeNameDoneClicked>::Raise(
      {.NickName = player.display_name, .AvatarIndex = player.picture, .IsSeasonPass = true});
}

void PopupManager::OnEvent(ShopEvents::OpenSeasonPassPurchaseSuccessPopup) {
  if (!MorvelBase::IsGameplay()) ReopenSeasonPass();
}

// Closes the season pass if it is open and asks for it again one frame later, so that closing and
// opening do not fall into the same frame. After the wait no member of the manager is used, and
// the GameController is fetched only then, since either may have gone meanwhile.
Task<> PopupManager::ReopenSeasonPass() {
  auto* seasonPass = FindPopup<SeasonPassMainPopupCustom>();
  CloseLoadingPopup();
  if (seasonPass) seasonPass->ClosePopupClick(true);
  co_await NextFrame();
  GameController* game = GameController::Instance();
  if (game) EventBus<MetaEvents::OpenSeasonPassPopup>::Raise({.ActiveSeason = game->ActiveSeason, .IsMain = true});
}

// Other wishes.

void PopupManager::OnEvent(MetaEvents::OpenSeasonPassGenericPopup e) {
  if (IsHomeDuringLevel()) return;
  // The alpha is higher when the main season pass popup is open too.
  float alpha = FindPopup<SeasonPassMainPopupCustom>() ? 0.9f : 0.8f;
  Show("SeasonPassGenericPopup", {.DisableBackground = true, .Alpha = alpha}, Initialize<SeasonPassGenericPopup>(e));
}

void PopupManager::OnEvent(SDKEvents::TriggerRewardedVideoPopup e) {
  Show("RewardedVideoPopup", {}, Initialize<RewardedVideoPopup>(e.Type));
}

void PopupManager::OnEvent(CommonEvents::OpenPrivacyPolicyPopup) {
  if (GameController* game = GameController::Instance()) {
    ShowWebPage(game->GameData->PrivacyPolicyUrl, "Privacy Policy");
  }
}

void PopupManager::OnEvent(CommonEvents::OpenTermsOfServicesPopup) {
  if (GameController* game = GameController::Instance()) {
    ShowWebPage(game->GameData->TermsOfServicesUrl, "Terms Of Services");
  }
}

void PopupManager::ShowWebPage(const std::string& url, const std::string& title) {
  Show("WebViewPopup", {}, Initialize<WebViewPopup>(url, title));
}

}  // namespace quillon
