#include "shop/offers/SpecialOffers.h"

#include <algorithm>

#include "app/CommonPopupManager.h"
#include "app/GameController.h"
#include "config/Features.h"
#include "config/VeskClient.h"
#include "config/models/VeskAutoPopupConfig.h"
#include "config/models/shop/VeskOfferPopupConfig.h"
#include "data/records/MetaEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "data/records/shop/ShopEntity.h"
#include "framework/popups/BaseFeaturePopup.h"
#include "framework/utils/UtilsGeneral.h"
#include "services/SDKController.h"

namespace quillon {

static void ResetPopupCounts(SpecialOfferType type) {
  GameController::Instance()->MetaEntity->ResetOfferPopupCounts(PopupLabelOf(type));
}

void BaseSpecialOffer::Disable() {
  disabled_ = true;
  ResetPopupCounts(Type);
}

void BaseSpecialOffer::QueuePopup(BaseFeaturePopup& popup) const {
  const auto rules = VeskOfferPopupConfig::GetConfig();
  const auto queue = VeskClient::GetFeatureValue<VeskAutoPopupConfig>(Features::KeyAutoPopupConfig);
  if (!rules || !queue) return;
  const auto model = std::ranges::find(rules->OfferPopupModels, PopupLabelOf(Type), &OfferPopupModel::Type);
  if (model == rules->OfferPopupModels.end()) return;

  const OfferPopupModel::Answer answer = model->AreRequirementsMet();
  if (answer.Disabled) return ResetPopupCounts(Type);
  if (!answer.AreMet) return;
  auto open = [type = Type, tier = CurrentOfferData] {
    if (CommonPopupManager* popups = CommonPopupManager::Instance())
      popups->OpenSpecialOfferPopup(type, tier, /*isUserClick=*/false);
    ResetPopupCounts(type);
  };
  queue->InsertFeatureAutoPopup(popup, open, answer.CheckPrevious, "");
}

// The bundles.

SpecialOffer::SpecialOffer(SpecialOfferType type, OfferTiers tiers, Asset<SpecialOfferData> purchaserOffer)
    : BaseSpecialOffer(type), offerDataList_(std::move(tiers)), purchaserOfferData_(std::move(purchaserOffer)) {}

bool SpecialOffer::Refuse() {
  if (!disabled_) Disable();
  return false;
}

void SpecialOffer::CheckTime() {
  const double now = GameController::CurrentTime();
  const TimeWindow window = OfferWindowAt(offerDataList_.front()->GetValues(), now);
  if (window.Start != window_.Start) bought_ = false;
  window_ = window;
  if (!window_.Holds(now)) Refuse();
}

bool SpecialOffer::CheckOfferValidity() {
  wasChecked_ = true;
  const GameController& game = *GameController::Instance();
  const VeskShopConfig* config = CurrentShopConfig();
  if (!game.UserEntity || !game.ShopEntity || !config) return Refuse();
  const ShopEntity& shop = *game.ShopEntity;

  CheckTime();
  if (IsHiddenFromPurchaser(shop, window_)) return Refuse();

  const TiersBought tiers = FindTiersBought(shop, offerDataList_, purchaserOfferData_);
  CurrentOfferData = NextTierOnSale(shop, offerDataList_, tiers, purchaserOfferData_);
  if (shop.IsOfferPurchasedForStartDate(Type, window_.Start) || (tiers.Final && config->FinalTierCheck) ||
      !CurrentOfferData) {
    bought_ = true;
    return Refuse();
  }

  lockedByLevel_ = game.UserEntity->Level < offerDataList_.front()->GetValues().Level;
  return lockedByLevel_ ? Refuse() : !disabled_;
}

/// A new offer is on until somebody has looked, and the shop's page may ask before the first tick.
bool SpecialOffer::IsDisabled() {
  if (!wasChecked_) CheckOfferValidity();
  CheckTime();
  return disabled_;
}

void SpecialOffer::Enable() {
  BaseSpecialOffer::Enable();
  CheckOfferValidity();
}

void SpecialOffer::Update() {
  if (lockedByLevel_) return;
  const double now = GameController::CurrentTime();
  if (now >= double(window_.End)) {
    Refuse();
    CheckTime();
  }
  if (disabled_ && !bought_ && window_.Holds(now) &&
      !IsHiddenFromPurchaser(*GameController::Instance()->ShopEntity, window_))
    Enable();
}

void SpecialOffer::PurchaseResult(const ShopEvents::PurchaseResult& result) {
  if (!result.IsSuccess) return;
  bought_ = true;
  GameController::Instance()->ShopEntity->AddSpecialOfferPurchaseTime(Type, window_.Start);
  Disable();
}

void SpecialOffer::CheckSpecialOfferAutoPopup(BaseFeaturePopup& popup) {
  if (CheckOfferValidity()) QueuePopup(popup);
}

double SpecialOffer::GetCountdown() const { return window_.SecondsLeft(GameController::CurrentTime()); }

// The super deal.

SuperDealSpecialOffer::SuperDealSpecialOffer() : BaseSpecialOffer(SpecialOfferType::SuperDeal) {
  EventBus<>::Register(*this);
}

bool SuperDealSpecialOffer::IsForPlayer() {
  const GameController* game = GameController::Instance();
  const SDKController* services = SDKController::Instance();
  if (!game || !game->UserEntity || !services || !services->AnalyticsEntity) return false;
  return !game->UserEntity->NoAdsPurchased &&
         (services->AnalyticsEntity->SeenFirstAd || UtilsGeneral::IsDeviceEditor());
}

void SuperDealSpecialOffer::Start() { IsForPlayer() ? Enable() : Disable(); }

void SuperDealSpecialOffer::OnEvent(MetaEvents::FirstAdSeen) {
  if (IsForPlayer()) Enable();
}

void SuperDealSpecialOffer::PurchaseResult(const ShopEvents::PurchaseResult& result) {
  if (result.IsSuccess && result.IsNoAds) Disable();
}

/// Who has just bought the plain product isn't asked to pay for it again.
void SuperDealSpecialOffer::CheckSpecialOfferAutoPopup(BaseFeaturePopup& popup) {
  if (!disabled_ && IsForPlayer()) QueuePopup(popup);
}

}  // namespace quillon
