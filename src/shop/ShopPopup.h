#pragma once
#include "events/ShopEvents.h"
#include "framework/popups/BasePopup.h"
#include "shop/ShopRequest.h"

namespace quillon {

class ShopUIController;
class Text;

/// The shop over whatever the player was doing. A purchase closes it; a player who leaves without one may be offered
/// coins for an ad.
class ShopPopup : public BasePopup,
                  public IEventReceiver<ShopEvents::PurchaseResult>,
                  public IEventReceiver<ShopEvents::ToggleShopPopup> {
 public:
  Ref<quillon::ShopUIController> ShopUIController;
  using Members = Fields<BasePopup::Members, Field<&ShopPopup::ShopUIController>>;

  std::string GetName() const override { return "shop"; }
  void Initialize(const ShopRequest& request, bool isLevelLost);
  void SetUpSample() override { Initialize({.IsMeta = true}, /*isLevelLost=*/false); }

  void CloseButtonClicked();
  using Actions = Methods<BasePopup::Actions, Method<&ShopPopup::CloseButtonClicked>>;

  void ClosePopupClick(bool checkMute) override;
  void BackButtonAction() override;
  void OnDestroyed() override;

 private:
  void OnEvent(ShopEvents::PurchaseResult e) override;
  void OnEvent(ShopEvents::ToggleShopPopup e) override;

  bool isLevelLost_ = false;
};

/// Gives the popup the heading that all have which fill the screen.
class ShopPopupView : public Component {
 public:
  Ref<Image> Header;
  Ref<Text> Title;
  using Members = Fields<Field<&ShopPopupView::Header>, Field<&ShopPopupView::Title>>;

  void OnCreated() override;
};

}  // namespace quillon
