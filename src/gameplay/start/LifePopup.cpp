/*
 * Runs a popup that sells a full set of lives for coins or for a watched ad. Initialize lays it
 * out from the wallet, and the ad button stays only at zero lives. Both ways of paying end in
 * Refill, which fills the wallet, saves it, announces the new count and closes the popup. The ad
 * way is spread over events: a click sets waitingReward_, the earned event turns that into
 * earnedReward_, and the dismissal spends both flags and decides. Coins pass through Buy, or
 * through OpenShop when more of them are needed.
 */
#include "gameplay/start/LifePopup.h"

#include "app/CommonPopupManager.h"
#include "data/Game.h"
#include "data/assets/GameData.h"
#include "data/persistence/SaveManager.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/UserEntity.h"
#include "events/FirebaseEvents.h"
#include "events/kinds/TriggerPrefix.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "framework/utils/UtilsDate.h"
#include "popups/RewardedAds.h"
#include "seasonpass/SeasonLook.h"
#include "seasonpass/popups/SeasonPassSubOffers.h"
#include "services/MediationSDKController.h"
#include "shop/ShopPopup.h"
#include "shop/views/OfferViews.h"

namespace quillon {

static const char* RefillTrigger() {
  return MorvelBase::IsMeta() ? TriggerPrefix::RefillLivesMeta : TriggerPrefix::RefillLivesRestart;
}

// edit_ has to be set before SpawnSubOffers, whose life offer is filled with it. The chance of an
// ad is reported only at zero lives, since otherwise the button for it has just been hidden.
void LifePopup::Initialize(bool edit) {
  const Game& game = PlayedGame();
  const std::int32_t lives = game.MainCurrencyEntity->Lives;
  edit_ = edit;
  SpawnSubOffers();
  SetPrice(game.GameData->LifePrice);
  SetCountdown();
  LifeCountText->SetContent(std::to_string(lives));
  CoinCanvas->Layer = SortingLayer::Popup;
  CoinCanvas->Order = 9;
  CoinCanvas->Owner().SetActive(!MorvelBase::IsMeta());
  if (MorvelBase::IsMeta())
    EventBus<FirebaseEvents::SetShopTrigger>::Raise({.Trigger = TriggerPrefix::RefillLivesMeta});
  if (lives != 0) return HideRewardedRefill();
  ReportRewardedOpportunity("LifePopup");
}

void LifePopup::SetUpSample() {
  PlayedGame().MainCurrencyEntity->LifeCountdownStart = Game::CurrentTime() - 90'000;
  Initialize(false);
}

// Closes the gap that the ad button leaves. The sizes are absolute, so a second call, from
// Initialize and then from LifeUpdated, changes nothing more.
void LifePopup::HideRewardedRefill() {
  RewardedRefillButton->Owner().SetActive(false);
  PopupBg->Place().SetSize({PopupBg->Place().Size().x, 1240});
  LifeParent->Place().SetAnchoredPosition({0, -487});
  CoinRefillButton->Place().SetAnchoredPosition({0, -941});
}

void LifePopup::SpawnSubOffers() {
  constexpr std::int32_t firstOfferLevel = 25;
  const Game& game = PlayedGame();
  if (MorvelBase::IsMeta() && game.MainCurrencyEntity->Lives == 0 && game.UserEntity->Level >= firstOfferLevel) {
    // The lambda is handed to the view and is also run here once. It holds a copy of edit_, not a
    // pointer to this popup.
    auto fill = [edit = edit_](BaseSubOffer& strip) {
      return strip.Owner().Get<AttachedLifePopupOffer>()->Initialize(edit);
    };
    BaseSubOffer& strip = SubOfferView->AddSubOffer(*LifeRefillOffer, fill);
    if (!fill(strip)) strip.Disable(/*updateScrollView=*/true);
  }
  if (IsGoldPassOnSale()) {
    auto fill = [season = game.ActiveSeason](BaseSubOffer& strip) {
      dynamic_cast<quillon::SeasonPassLifeSubOffer&>(strip).Initialize(season);
    };
    fill(SubOfferView->AddSubOffer(*SeasonPassLifeSubOffer, fill));
  }
  SubOfferView->Initialize();
}

void LifePopup::SetCountdown() {
  const Game& game = PlayedGame();
  const double start = game.MainCurrencyEntity->LifeCountdownStart;
  CountdownText->Owner().Parent()->SetActive(start != 0);
  if (start == 0) return;
  // With 1800 seconds per life and a start 90,000 ms ago, as in the sample, 1800 − 90 = 1710
  // seconds are left. A result below zero is shown as 0.
  const double left = game.GameData->SecondsPerLife - (Game::CurrentTime() - start) / 1000;
  UtilsDate::SetColonTimeToText(*CountdownText, std::max(left, 0.0), {.Align = true});
}

void LifePopup::OnEvent(CommonEvents::LifeUpdated e) {
  LifeCountText->SetContent(std::to_string(e.Lives));
  if (e.Lives != 0) HideRewardedRefill();
}

// For coins.

void LifePopup::OpenShop(std::int32_t coinsRequired) {
  CommonPopupManager::ShowShopPopupStatic({.IsMeta = MorvelBase::IsMeta(),
                                           .Trigger = RefillTrigger(),
                                           .IsCoinInsufficient = coinsRequired > 0,
                                           .CoinAmountRequired = coinsRequired,
                                           .EditPage = edit_});
}

void LifePopup::Buy() {
  const Game& game = PlayedGame();
  if (game.MainCurrencyEntity->Lives >= game.GameData->MaxLives) return ClosePopupClick(true);  // nothing to pay for
  // Taken before Refill, so that the save there comes after both the payment and the lives.
  game.MainCurrencyEntity->ChangeCoin(-Price(), {.Trigger = RefillTrigger()});
  Refill();
}

void LifePopup::Refill() {
  const Game& game = PlayedGame();
  CurrencyEntity& wallet = *game.MainCurrencyEntity;
  wallet.Lives = game.GameData->MaxLives;
  wallet.LifeCountdownStart = 0;
  SaveManager::SaveCurrencyEntity(wallet.Index);
  EventBus<CommonEvents::LifeUpdated>::Raise({.Lives = wallet.Lives});
  ClosePopupClick(true);
}

// For an ad.

void LifePopup::ArrangeButtonClicks(bool isClickable) {
  RewardedRefillButton->SetClickableStatus(isClickable);
  CoinRefillButton->SetClickableStatus(isClickable);
}

void LifePopup::ClickActionRewarded() {
  const MediationSDKController* ads = MediationSDKController::Instance();
  if (!ads) return;
  if (!ads->IsRewardedAdReady()) return WarningText->ThrowInternetWarning(RewardedRefillButton->Place().Position());
  // Set before the event goes out, so that an answer that comes during Raise already finds it.
  waitingReward_ = true;
  EventBus<SDKEvents::ShowRewarded>::Raise({.Trigger = Trigger});
}

void LifePopup::OnEvent(SDKEvents::RewardedAdEarned) {
  // An ad that this popup didn't ask for earns nothing here.
  earnedReward_ = waitingReward_;
  if (!waitingReward_) LogManager::LogWarning("LifePopup RewardedAdEarned failed.");
}

void LifePopup::OnEvent(SDKEvents::RewardedAdDismissed e) {
  // Both flags are cleared as they are read, so a repeated dismissal can't refill again. The
  // reward must have been earned before this event; a dismissal without it only makes the buttons
  // clickable.
  const bool wasWaiting = std::exchange(waitingReward_, false), isGranted = std::exchange(earnedReward_, false);
  LogManager::Log("LifePopup RewardedAdDismissed: isWaitingReward: ", wasWaiting ? "True" : "False",
                  " ,isRewardEarned: ", isGranted ? "True" : "False");
  if (wasWaiting) {
    EventBus<FirebaseEvents::RewardedDismiss>::Raise({.Trigger = e.Trigger,
                                                      .AdNetwork = e.AdNetwork,
                                                      .Revenue = e.Revenue,
                                                      .IsRewardGained = isGranted,
                                                      .AdUnitID = e.AdUnitID});
  }
  isGranted ? Refill() : ArrangeButtonClicks(true);
}

void LifePopup::OnEvent(SDKEvents::RewardedAdFailedToShown) {
  LogManager::Log("LifePopup RewardedAdFailedToShown ");
  ArrangeButtonClicks(true);
  waitingReward_ = earnedReward_ = false;
}

}  // namespace quillon
