#include "shop/offers/OfferIcons.h"

#include "app/CommonPopupManager.h"
#include "app/GameController.h"
#include "data/records/UserEntity.h"
#include "data/records/shop/ShopEntity.h"
#include "engine/ui/Text.h"
#include "rewards/Countdown.h"
#include "shop/offers/SpecialOffers.h"

namespace quillon {

// The bundles.

void SpecialOfferIconInner::ClickActionIcon() {
  CommonPopupManager* popups = CommonPopupManager::Instance();
  if (popups && currentOfferData_) popups->OpenSpecialOfferPopup(Type, currentOfferData_, /*isUserClick=*/true);
}

void SpecialOfferIconOuter::Enable() {
  BaseOfferIconOuter::Enable();
  CheckOfferValidity();
}

void SpecialOfferIconOuter::Disable() {
  BaseOfferIconOuter::Disable();
  ResetPopupCheckCounts(PopupLabelOf(Type));
}

bool SpecialOfferIconOuter::Hide() {
  if (!IsHidden()) Disable();
  return false;
}

bool SpecialOfferIconOuter::IsDisabled() {
  if (!wasChecked_) return true;
  CheckTime();
  return IsHidden();
}

void SpecialOfferIconOuter::CheckTime() {
  const double now = GameController::CurrentTime();
  const TimeWindow window = OfferWindowAt(OfferDataList.at(0)->GetValues(), now);
  if (window.Start != window_.Start) bought_ = false;
  window_ = window;
  if (!window_.Holds(now)) Hide();
}

bool SpecialOfferIconOuter::CheckOfferValidity() {
  const GameController* game = GameController::Instance();
  if (!game || !game->UserEntity || !game->ShopEntity || !CurrentShopConfig()) return Hide();
  const ShopEntity& shop = *game->ShopEntity;
  const bool isFirstCheck = !std::exchange(wasChecked_, true);
  unlockLevel_ = OfferDataList.at(0)->GetValues().Level;

  CheckTime();
  if (IsHidden() || IsHiddenFromPurchaser(shop, window_)) return Hide();

  const TiersBought tiers = FindTiersBought(shop, OfferDataList, PurchaserOfferData);
  const auto onSale = NextTierOnSale(shop, OfferDataList, tiers, PurchaserOfferData);
  bought_ = shop.IsOfferPurchasedForStartDate(Type, window_.Start) || tiers.Final || !onSale;
  if (bought_) return Hide();

  dynamic_cast<SpecialOfferIconInner&>(*InnerParent).SetCurrentOfferData(onSale);
  if (game->UserEntity->Level < unlockLevel_) return Hide();
  if (isFirstCheck) EventBus<MetaEvents::ReorderBaseIcons>::Raise({});  // until now it was given no place
  return true;
}

void SpecialOfferIconOuter::OnStep() {
  const GameController* game = GameController::Instance();
  if (!wasChecked_ || game->UserEntity->Level < unlockLevel_) return;
  const double now = GameController::CurrentTime();
  if (now >= double(window_.End)) {
    Hide();
    CheckTime();
  }
  if (bought_) return;
  if (IsHidden() && window_.Holds(now) && !IsHiddenFromPurchaser(*game->ShopEntity, window_)) Enable();
  if (!IsHidden()) SetCountdown();
}

void SpecialOfferIconOuter::SetCountdown() {
  const double left = window_.SecondsLeft(GameController::CurrentTime());
  if (std::exchange(shownSeconds_, std::int64_t(left)) != std::int64_t(left))
    CountDown->SetContent(CountdownWords(left));
}

void SpecialOfferIconOuter::OnEvent(ShopEvents::PurchaseResult e) {
  if (!e.IsSuccess || e.SpecialOfferType != Type || !wasChecked_) return;
  // It hasn't looked at the clock during a level.
  if (!Owner().IsActive()) CheckTime();
  bought_ = true;
  GameController::Instance()->ShopEntity->AddSpecialOfferPurchaseTime(Type, window_.Start);
  Disable();
}

// The super deal.

void SuperDealIconInner::ClickActionIcon() {
  if (CommonPopupManager* popups = CommonPopupManager::Instance())
    popups->OpenSpecialOfferPopup(SpecialOfferType::SuperDeal, nullptr, /*isUserClick=*/true);
}

void SuperDealIconOuter::OnStarted() {
  BaseOfferIconOuter::OnStarted();
  SuperDealSpecialOffer::IsForPlayer() ? Enable() : Disable();
}

void SuperDealIconOuter::Disable() {
  BaseOfferIconOuter::Disable();
  ResetPopupCheckCounts(SpecialOfferPopupLabel::SuperDealPopup);
}

void SuperDealIconOuter::OnEvent(MetaEvents::FirstAdSeen) {
  if (IsDisabled() && SuperDealSpecialOffer::IsForPlayer()) Enable();
}

void SuperDealIconOuter::OnEvent(ShopEvents::PurchaseResult e) {
  if (e.IsSuccess && e.IsNoAds) Disable();
}

}  // namespace quillon
