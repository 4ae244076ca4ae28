#pragma once
#include "engine/ui/Text.h"
#include "events/CommonEvents.h"
#include "events/ShopEvents.h"
#include "framework/popups/BasePopup.h"

namespace quillon {

/// A popup that sells one thing for coins. A player who has too few is sent to the shop; when he comes back with
/// enough, the sale goes through, unless he only went there by the counter of his coins. Nothing in this game opens
/// one.
class CoinSpendingPopup : public BasePopup,
                          public IEventReceiver<CommonEvents::CoinUpdated>,
                          public IEventReceiver<CommonEvents::PurchaseSuccessContinueClicked>,
                          public IEventReceiver<ShopEvents::PurchaseResult> {
 public:
  Ref<Text> PriceText, PlayerCoinText;
  using Members =
      Fields<BasePopup::Members, Field<&CoinSpendingPopup::PriceText>, Field<&CoinSpendingPopup::PlayerCoinText>>;

  void CoinUIClickAction();
  using Actions = Methods<BasePopup::Actions, Method<&CoinSpendingPopup::CoinUIClickAction>>;

  /// It steps back for the thanks of the shop, and waits for the player to go on from there.
  bool IsShown() const override { return BasePopup::IsShown() && !awaitsContinue_; }

 protected:
  void SetPrice(std::int32_t price);
  std::int32_t Price() const { return price_; }
  void BuyOrOpenShop();

  /// The player has the coins.
  virtual void Buy() = 0;
  /// With 0 coins required, the player only wants to look.
  virtual void OpenShop(std::int32_t coinsRequired) = 0;

 private:
  void OnEvent(CommonEvents::CoinUpdated e) override;
  void OnEvent(CommonEvents::PurchaseSuccessContinueClicked) override;
  void OnEvent(ShopEvents::PurchaseResult e) override;
  bool CanPay() const;

  std::int32_t price_ = 0;
  bool shopManuallyOpened_ = false;
  bool awaitsContinue_ = false;
};

}  // namespace quillon
