#pragma once
#include "events/CommonEvents.h"
#include "events/ShopEvents.h"
#include "home/icons/FeatureIcons.h"
#include "shop/offers/OfferRules.h"

namespace quillon {

/// Opens the tier of a bundle that is on sale.
class SpecialOfferIconInner : public BaseHomeIconInner {
 public:
  SpecialOfferType Type{};
  using Members = Fields<Field<&SpecialOfferIconInner::Type>>;

  void SetCurrentOfferData(std::shared_ptr<SpecialOfferData> tier) { currentOfferData_ = std::move(tier); }
  void SetName() override { IconName = "SpecialOffer"; }
  void ClickActionIcon() override;

 private:
  std::shared_ptr<SpecialOfferData> currentOfferData_;
};

/// Stands at home while the player can buy a tier of a bundle, and counts down to the end of its window.
class SpecialOfferIconOuter : public BaseOfferIconOuter,
                              public IEventReceiver<CommonEvents::EntitiesLoaded>,
                              public IEventReceiver<CommonEvents::UpdateTickSecond>,
                              public IEventReceiver<ShopEvents::PurchaseResult> {
 public:
  SpecialOfferType Type{};
  OfferTiers OfferDataList;
  Asset<SpecialOfferData> PurchaserOfferData;
  Ref<Text> CountDown;
  using Members = Fields<BaseOfferIconOuter::Members, Field<&SpecialOfferIconOuter::Type>,
                         Field<&SpecialOfferIconOuter::OfferDataList>,
                         Field<&SpecialOfferIconOuter::PurchaserOfferData>, Field<&SpecialOfferIconOuter::CountDown>>;

  /// Shows the icon, or hides it.
  bool CheckOfferValidity();

  void Disable() override;
  Task<IconInitResponse> InitAction(IconTurn) override { co_return IconInitResponse::Continue; }
  void OnStarted() override;

 private:
  void OnEvent(CommonEvents::EntitiesLoaded) override { CheckOfferValidity(); }
  void OnEvent(CommonEvents::UpdateTickSecond) override;
  void OnEvent(ShopEvents::PurchaseResult e) override;

  TieredOffer Offer() const { return {Type, OfferDataList, PurchaserOfferData}; }
  void SetCountdown();
};

/// What is seen and tapped of the super deal's icon at home.
class SuperDealIconInner : public BaseHomeIconInner {
 public:
  void SetName() override { IconName = "SuperDeal"; }
  void ClickActionIcon() override;
};

/// Stands at home from the player's first ad until he has bought his peace from them.
class SuperDealIconOuter : public BaseOfferIconOuter,
                           public IEventReceiver<MetaEvents::FirstAdSeen>,
                           public IEventReceiver<ShopEvents::PurchaseResult> {
 public:
  void Disable() override;
  Task<IconInitResponse> InitAction(IconTurn) override { co_return IconInitResponse::Continue; }
  void OnStarted() override;

 private:
  void OnEvent(MetaEvents::FirstAdSeen) override;
  void OnEvent(ShopEvents::PurchaseResult e) override;
};

}  // namespace quillon
