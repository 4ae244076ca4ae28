#pragma once
#include <memory>

#include "engine/scene/References.h"
#include "events/CommonEvents.h"
#include "events/FirebaseEvents.h"
#include "framework/core/MorvelSubscriber.h"
#include "shop/views/ShopBasePackageController.h"

namespace quillon {

class ShopUIController;
struct ActiveSeason;

/// Something that leads to the season's gold pass. It names no price: the pass is sold in a popup of the season.
class ShopSeasonPassControllerBase : public MorvelSubscriber,
                                     public IEventReceiver<FirebaseEvents::SeasonPassClaimFinish> {
 public:
  /// `list` may be none.
  virtual void Initialize(Ref<ShopUIController> list, std::shared_ptr<ActiveSeason> season, SalePlace place);

  void PurchaseClick();
  using Actions = Methods<Method<&ShopSeasonPassControllerBase::PurchaseClick>>;

 protected:
  std::shared_ptr<ActiveSeason> season_;

 private:
  void OnEvent(FirebaseEvents::SeasonPassClaimFinish) override;

  Ref<ShopUIController> list_;
  SalePlace place_;
};

/// The gold pass as a row of the shop, with its first reward and the time that the season has left.
class ShopSeasonPassController : public ShopSeasonPassControllerBase,
                                 public IEventReceiver<CommonEvents::UpdateTickSecond> {
 public:
  Ref<Text> ActivateText, CoinAmountText, CountdownText, TitleText;
  using Members =
      Fields<Field<&ShopSeasonPassController::ActivateText>, Field<&ShopSeasonPassController::CoinAmountText>,
             Field<&ShopSeasonPassController::CountdownText>, Field<&ShopSeasonPassController::TitleText>>;

  void Initialize(Ref<ShopUIController> list, std::shared_ptr<ActiveSeason> season, SalePlace place) override;

 private:
  void OnEvent(CommonEvents::UpdateTickSecond) override { SetCountdown(); }
  void SetCountdown();
};

}  // namespace quillon
