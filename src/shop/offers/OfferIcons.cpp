/*
 * Runs the home icons of the tiered bundles and of the super deal. The outer icon decides whether
 * it is shown, and the inner one opens the popup when tapped. For a bundle, each check asks
 * TieredOffer for the tier on sale and hands it to the inner icon, so a tap opens what the last
 * check found, or nothing.
 */
#include "shop/offers/OfferIcons.h"

#include "data/Game.h"
#include "engine/ui/Text.h"
#include "popups/CombinedPopupManager.h"
#include "rewards/Countdown.h"
#include "shop/offers/SpecialOffers.h"

namespace quillon {

// The bundles.

void SpecialOfferIconInner::ClickActionIcon() {
  CombinedPopupManager* popups = CombinedPopupManager::GetInstance();
  if (popups && currentOfferData_) popups->OpenSpecialOfferPopup(Type, currentOfferData_, /*isUserClick=*/true);
}

void SpecialOfferIconOuter::OnStarted() {
  CheckOfferValidity();
  BaseOfferIconOuter::OnStarted();
}

void SpecialOfferIconOuter::Disable() {
  BaseOfferIconOuter::Disable();
  ResetPopupCheckCounts(PopupLabelOf(Type));
}

bool SpecialOfferIconOuter::CheckOfferValidity() {
  const auto onSale = Offer().TierOnSale(TieredOffer::FinalTier::SoldOnce);
  dynamic_cast<SpecialOfferIconInner&>(*InnerParent).SetCurrentOfferData(onSale);
  // True only when the icon's state and the offer disagree. This check runs every second, and
  // calling Disable each time would reset the popup counts over and over.
  if (IsDisabled() == bool(onSale)) onSale ? Enable() : Disable();
  if (onSale) SetCountdown();
  return bool(onSale);
}

void SpecialOfferIconOuter::SetCountdown() {
  CountDown->SetContent(CountdownWords(Offer().Window().SecondsLeft(Game::CurrentTime())));
}

void SpecialOfferIconOuter::OnEvent(CommonEvents::UpdateTickSecond) {
  if (Owner().IsActive()) CheckOfferValidity();
}

void SpecialOfferIconOuter::OnEvent(ShopEvents::PurchaseResult e) {
  if (!e.IsSuccess || e.SpecialOfferType != Type) return;
  // Recorded before the check, which then finds this window used up and hides the icon, even if a
  // higher tier is left.
  Offer().CloseWindow();
  CheckOfferValidity();
}

// The super deal.

void SuperDealIconInner::ClickActionIcon() {
  if (CombinedPopupManager* popups = CombinedPopupManager::GetInstance())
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
