/*
 * Ties one popup to the shared events that change it while it is open: lives, the second's tick,
 * the shop and the three outcomes of a rewarded ad. The widgets are references listed again in
 * Members, as the click handlers are in Actions, so a new one has to be added in both places. The
 * event handlers are private, because they are reached through the IEventReceiver bases. Beside
 * the widgets, the class adds only three flags as state of its own.
 */
#pragma once
#include "engine/ui/Canvas.h"
#include "events/SDKEvents.h"
#include "framework/widgets/MorvelButton.h"
#include "gameplay/start/CoinSpendingPopup.h"
#include "popups/WarningText.h"
#include "popups/purchase/SubOfferView.h"

namespace quillon {

/// Shows the player's lives and when the next one comes, and fills them up for coins or for an ad. Nothing
/// in this game opens it.
class LifePopup : public CoinSpendingPopup,
                  public IEventReceiver<CommonEvents::LifeUpdated>,
                  public IEventReceiver<CommonEvents::UpdateTickSecond>,
                  public IEventReceiver<ShopEvents::ToggleShopPopup>,
                  public IEventReceiver<SDKEvents::RewardedAdEarned>,
                  public IEventReceiver<SDKEvents::RewardedAdDismissed>,
                  public IEventReceiver<SDKEvents::RewardedAdFailedToShown> {
 public:
  static constexpr const char* Trigger = "life_popup";

  Ref<Object> ContentParent;  ///< hidden while the shop lies over it
  Ref<Text> LifeCountText, CountdownText;
  Ref<Canvas> CoinCanvas;
  Ref<MorvelButton> RewardedRefillButton, CoinRefillButton;
  // Written with the namespace, since inside the class the member's name hides the type's.
  Ref<quillon::WarningText> WarningText;
  Ref<Object> PopupBg, LifeParent;
  Ref<BaseSubOffer> LifeRefillOffer, SeasonPassLifeSubOffer;  ///< templates
  Ref<quillon::SubOfferView> SubOfferView;
  using Members =
      Fields<CoinSpendingPopup::Members, Field<&LifePopup::ContentParent>, Field<&LifePopup::LifeCountText>,
             Field<&LifePopup::CountdownText>, Field<&LifePopup::CoinCanvas>, Field<&LifePopup::RewardedRefillButton>,
             Field<&LifePopup::CoinRefillButton>, Field<&LifePopup::WarningText>, Field<&LifePopup::PopupBg>,
             Field<&LifePopup::LifeParent>, Field<&LifePopup::LifeRefillOffer>,
             Field<&LifePopup::SeasonPassLifeSubOffer>, Field<&LifePopup::SubOfferView>>;

  std::string GetName() const override { return "life"; }
  /// `edit`: from the screen on which the character is dressed.
  void Initialize(bool edit);
  void SetUpSample() override;

  // Leaves the choice to the base class; Buy and OpenShop are overrides that nothing here calls
  // directly.
  void ClickActionRefill() { BuyOrOpenShop(); }
  void ClickActionRewarded();
  using Actions = Methods<CoinSpendingPopup::Actions, Method<&LifePopup::ClickActionRefill>,
                          Method<&LifePopup::ClickActionRewarded>>;

 private:
  void OnEvent(CommonEvents::LifeUpdated e) override;
  // The time left is worked out anew from the clock at each tick, so a missed one leaves no error
  // behind.
  void OnEvent(CommonEvents::UpdateTickSecond) override { SetCountdown(); }
  void OnEvent(ShopEvents::ToggleShopPopup e) override { ContentParent->SetActive(!e.Hide); }
  void OnEvent(SDKEvents::RewardedAdEarned) override;
  void OnEvent(SDKEvents::RewardedAdDismissed e) override;
  void OnEvent(SDKEvents::RewardedAdFailedToShown) override;

  void SpawnSubOffers();
  void SetCountdown();
  void HideRewardedRefill();
  void ArrangeButtonClicks(bool isClickable);
  void Buy() override;
  void OpenShop(std::int32_t coinsRequired) override;
  void Refill();

  bool edit_ = false;
  bool waitingReward_ = false;
  // True only between an earned reward and the end of the ad, and only if waitingReward_ was set.
  bool earnedReward_ = false;
};

}  // namespace quillon
