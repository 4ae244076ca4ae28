#pragma once
#include <memory>
#include <vector>

#include "events/CommonEvents.h"
#include "framework/core/MorvelSubscriber.h"
#include "framework/utils/SerializableDictionary.h"
#include "shop/offers/SpecialOffers.h"

namespace quillon {

/// Keeps the three special offers, and lets them hear of time, purchases, and the moments at which popups may open.
class OfferManager : public MorvelSubscriber,
                     public IEventReceiver<CommonEvents::UpdateTickSecond>,
                     public IEventReceiver<MetaEvents::CheckSpecialOfferAutoPopup>,
                     public IEventReceiver<ShopEvents::PurchaseResult> {
 public:
  SerializableDictionary<SpecialOfferType, OfferTiers> OfferDatas;
  /// In the place of the first tier, for players who have bought anything.
  SerializableDictionary<SpecialOfferType, Asset<SpecialOfferData>> PurchaserDatas;
  using Members = Fields<Field<&OfferManager::OfferDatas>, Field<&OfferManager::PurchaserDatas>>;

  bool IsOfferDisabled(SpecialOfferType type) const;
  /// The tier on sale; none if there is none.
  std::shared_ptr<SpecialOfferData> GetSpecialOffer(SpecialOfferType type) const;
  /// In seconds; 0 for an offer without an end. Nothing in this game asks.
  double GetSpecialOfferTimeLeft(SpecialOfferType type) const;

  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  void OnEvent(CommonEvents::UpdateTickSecond) override;
  void OnEvent(MetaEvents::CheckSpecialOfferAutoPopup e) override;
  void OnEvent(ShopEvents::PurchaseResult e) override;

  BaseSpecialOffer* Find(SpecialOfferType type) const;

  std::vector<std::unique_ptr<BaseSpecialOffer>> offers_;
};

}  // namespace quillon
