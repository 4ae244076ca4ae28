/*
 * Weighs the player's coins against a price, buys or opens the shop accordingly, and after a
 * successful purchase tries the sale again unless the coin counter had opened the shop.
 */
#include "gameplay/start/CoinSpendingPopup.h"

#include "data/Game.h"
#include "data/records/CurrencyEntity.h"
#include "popups/GameViewHelper.h"

namespace quillon {

void CoinSpendingPopup::SetPrice(std::int32_t price) {
  price_ = price;
  PriceText->SetContent(std::to_string(price));
  OnEvent(CommonEvents::CoinUpdated{.Coins = PlayedGame().MainCurrencyEntity->Coins});
}

bool CoinSpendingPopup::CanPay() const { return PlayedGame().MainCurrencyEntity->Coins >= price_; }

void CoinSpendingPopup::BuyOrOpenShop() {
  shopManuallyOpened_ = false;
  CanPay() ? Buy() : OpenShop(price_);
}

void CoinSpendingPopup::CoinUIClickAction() {
  shopManuallyOpened_ = true;
  OpenShop(0);
}

void CoinSpendingPopup::OnEvent(CommonEvents::CoinUpdated e) {
  GameViewHelper::UpdateCoinText(*PlayerCoinText, e.Coins, e.Increment);
}

void CoinSpendingPopup::OnEvent(ShopEvents::PurchaseResult e) {
  awaitsContinue_ = e.IsSuccess && e.ShowResultPopup && !e.IsSeasonPass;
  if (!e.IsSuccess) shopManuallyOpened_ = false;
}

void CoinSpendingPopup::OnEvent(CommonEvents::PurchaseSuccessContinueClicked) {
  awaitsContinue_ = false;
  // The exchange clears the flag before the coins are looked at, so one visit by the counter holds
  // back only one automatic sale.
  if (!std::exchange(shopManuallyOpened_, false) && CanPay()) Buy();
}

}  // namespace quillon
