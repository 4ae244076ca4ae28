/*
 * Opens the shop, the special offers, the piggy bank and the notice about missing currency on
 * behalf of the popup managers. A direct request shows its popup at once. The super deal and the
 * piggy bank can also be handed to LetOpenByItself with a callback, which does the opening later.
 * The super deal remembers the ad count at which it last opened by itself, and this keeps it from
 * being queued again at the same count.
 */
#include "data/Game.h"
#include "data/records/RewardMechanicEntity.h"
#include "events/kinds/SpecialOfferType.h"
#include "events/kinds/TriggerPrefix.h"
#include "gameplay/popups/LevelFailPopup.h"
#include "popups/CombinedPopupManager.h"
#include "services/SDKController.h"
#include "shop/ShopPopup.h"
#include "shop/SpecialOfferPopup.h"
#include "shop/offers/SpecialOffers.h"
#include "shop/piggy/PiggyBankPopup.h"
#include "shop/purchases/Grants.h"

namespace quillon {

// A tap on the coins needs no particular amount, so the fields about missing coins keep their
// defaults.
void CombinedPopupManager::ShowShopPopup(bool isMeta) {
  ShowShopPopup({.IsMeta = isMeta, .Trigger = ShopTriggerOfScreen(), .DuringLevel = !isMeta});
}

void CommonPopupManager::ShowShopPopup(const ShopRequest& request) {
  // ShopPopup keeps this answer until it closes and then passes it on as DoNotSetBackground.
  const bool isLevelLost = FindPopup<LevelFailPopup>();
  Show<ShopPopup>({.DisableBackground = true}, request, isLevelLost);
}

void CommonPopupManager::ShowShopPopupStatic(const ShopRequest& request) {
  if (CommonPopupManager* manager = CombinedPopupManager::GetInstance()) manager->ShowShopPopup(request);
}

void CommonPopupManager::OpenSpecialOfferPopup(SpecialOfferType type, std::shared_ptr<SpecialOfferData> offerData,
                                               bool isUserClick) {
  PopupOpening opening{.DisableBackground = true, .IsUserClick = isUserClick};
  // The super deal gets no data, so its popup falls back on its own OfferData. A bundle without
  // data opens nothing.
  if (type == SpecialOfferType::SuperDeal) {
    // Only an opening that the player did not ask for is noted; a tap on the icon does not use up
    // the turn of this ad count.
    if (!isUserClick) adsBeforeSuperDeal_ = SDKController::Instance()->InterstitialCount;
    ShowLayout<SpecialOfferPopup>("SuperDealPopup", opening, nullptr, isUserClick);
  } else if (type == SpecialOfferType::TrendyBundle && offerData) {
    ShowLayout<SpecialOfferPopup>("TrendyBundlePopup", opening, offerData, isUserClick);
  } else if (type == SpecialOfferType::MakeoverBundle && offerData) {
    ShowLayout<SpecialOfferPopup>("MakeoverBundlePopup", opening, offerData, isUserClick);
  }
}

void CommonPopupManager::QueueSuperDealPopup() {
  SDKController* services = SDKController::Instance();
  if (!services || !services->SDKConfig || !SuperDealSpecialOffer::IsForPlayer()) return;
  const std::vector<std::int32_t>& counts = services->SDKConfig->InterstitialOfferShowCounts;
  const std::int32_t ads = services->InterstitialCount;
  // With show counts of 3 and 8, the popup is queued at 3 ads. Once it has opened by itself,
  // further calls at 3 return here, 4 to 7 are not in the list, and 8 queues it again. The mark is
  // set on opening, not on queueing.
  if (ads == adsBeforeSuperDeal_ || !std::ranges::count(counts, ads)) return;

  CombinedPopupManager::LetOpenByItself(Template<BaseFeaturePopup>("SuperDealPopup"), [](CombinedPopupManager& popups) {
    popups.OpenSpecialOfferPopup(SpecialOfferType::SuperDeal, nullptr, /*isUserClick=*/false);
  });
}

void CommonPopupManager::ShowNotEnoughCosmeticCurrencyPopup() {
  Show(Template<BasePopup>("NotEnoughCosmeticCurrencyPopup"), {.DisableBackground = true},
       [this](BasePopup&) { CloseLoadingPopup(); });
}

void CombinedPopupManager::ShowPiggyBank(const std::shared_ptr<ShopPiggyBankPackage>& package) {
  ShowLayout<PiggyBankPopup>("PiggyBank", {.DisableBackground = true}, package);
}

void CombinedPopupManager::AddPiggyBankToAutoPopup(const std::shared_ptr<ShopPiggyBankPackage>& package,
                                                   const std::shared_ptr<PiggyBankEntity>& piggyBank, bool isMin) {
  // The package and the piggy bank are captured as shared pointers, so both live until the
  // callback is gone, however late it runs.
  LetOpenByItself(Template<BaseFeaturePopup>("PiggyBank"), [package, piggyBank, isMin](CombinedPopupManager& popups) {
    popups.ShowPiggyBank(package);
    // The time is read when the popup opens, not when it was queued.
    if (piggyBank) piggyBank->PiggyAutoPopupOpen(isMin, Game::CurrentTime());
  });
}

}  // namespace quillon
