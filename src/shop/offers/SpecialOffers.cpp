/*
 * Switches the tiered bundles and the super deal on and off, and puts their popups in line to open
 * by themselves. A bundle asks its TieredOffer anew at each check and follows the answer, so its
 * state moves with the windows. The super deal is judged at the start, when a first ad is seen and
 * when no ads is bought. Both hand their popup to QueuePopup, where the remote rules decide.
 */
#include "shop/offers/SpecialOffers.h"

#include <algorithm>

#include "config/models/shop/VeskOfferPopupConfig.h"
#include "data/Game.h"
#include "data/records/MetaEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "data/records/shop/ShopEntity.h"
#include "framework/popups/BaseFeaturePopup.h"
#include "framework/utils/UtilsGeneral.h"
#include "popups/CombinedPopupManager.h"
#include "services/SDKController.h"
#include "shop/catalogue/ShopData.h"

namespace quillon {

static void ResetPopupCounts(SpecialOfferType type) {
  PlayedGame().MetaEntity->ResetOfferPopupCounts(PopupLabelOf(type));
}

void BaseSpecialOffer::Disable() {
  disabled_ = true;
  ResetPopupCounts(Type);
}

void BaseSpecialOffer::QueuePopup(BaseFeaturePopup& popup) const {
  const auto rules = VeskOfferPopupConfig::GetConfig();
  if (!rules) return;
  const auto model = std::ranges::find(rules->OfferPopupModels, PopupLabelOf(Type), &OfferPopupModel::Type);
  if (model == rules->OfferPopupModels.end()) return;

  // Disabled clears the counts and queues nothing, unmet requirements leave the counts as they
  // are, and met ones queue the popup.
  const OfferPopupModel::Answer answer = model->AreRequirementsMet();
  if (answer.Disabled) return ResetPopupCounts(Type);
  if (!answer.AreMet) return;
  // Type and tier are captured by value, since the popup may open after this call has ended. The
  // counts are cleared when it opens, not when it is queued.
  auto open = [type = Type, tier = CurrentOfferData](CombinedPopupManager& popups) {
    popups.OpenSpecialOfferPopup(type, tier, /*isUserClick=*/false);
    ResetPopupCounts(type);
  };
  CombinedPopupManager::LetOpenByItself(&popup, open, /*oncePerRun=*/answer.CheckPrevious);
}

// The bundles.

bool SpecialOffer::CheckOfferValidity() {
  const VeskShopConfig* config = CurrentShopConfig();
  using enum TieredOffer::FinalTier;
  CurrentOfferData = offer_.TierOnSale(config && config->FinalTierCheck ? SoldOnce : SoldAgain);
  // Acts only on a change: off with a tier turns on, on without one turns off. Otherwise the check
  // of each second would keep clearing the popup counts.
  if (disabled_ == bool(CurrentOfferData)) disabled_ ? Enable() : Disable();
  return !disabled_;
}

void SpecialOffer::PurchaseResult(const ShopEvents::PurchaseResult& result) {
  if (!result.IsSuccess) return;
  // The window has to close before the check, or the check could still find a tier on sale in it.
  offer_.CloseWindow();
  CheckOfferValidity();
}

void SpecialOffer::CheckSpecialOfferAutoPopup(BaseFeaturePopup& popup) {
  if (CheckOfferValidity()) QueuePopup(popup);
}

// The super deal.

SuperDealSpecialOffer::SuperDealSpecialOffer() : BaseSpecialOffer(SpecialOfferType::SuperDeal) {
  EventBus<>::Register(*this);
}

bool SuperDealSpecialOffer::IsForPlayer() {
  const SDKController* services = SDKController::Instance();
  if (!services || !services->AnalyticsEntity) return false;
  const auto catalogue = ShopData::Current();
  const auto deal = catalogue ? catalogue->FirstOfferOf(SpecialOfferType::SuperDeal) : nullptr;
  if (!deal || !catalogue->IsOnSale(*deal)) return false;
  return !PlayedGame().UserEntity->NoAdsPurchased &&
         (services->AnalyticsEntity->SeenFirstAd || UtilsGeneral::IsDeviceEditor());
}

void SuperDealSpecialOffer::Start() { IsForPlayer() ? Enable() : Disable(); }

void SuperDealSpecialOffer::OnEvent(MetaEvents::FirstAdSeen) {
  if (IsForPlayer()) Enable();
}

void SuperDealSpecialOffer::PurchaseResult(const ShopEvents::PurchaseResult& result) {
  if (result.IsSuccess && result.IsNoAds) Disable();
}

/// A player who has just bought the plain product isn't asked to pay for it again.
void SuperDealSpecialOffer::CheckSpecialOfferAutoPopup(BaseFeaturePopup& popup) {
  if (!disabled_ && IsForPlayer()) QueuePopup(popup);
}

}  // namespace quillon
