#pragma once
#include <memory>

#include "data/Game.h"
#include "events/MetaEvents.h"
#include "events/ShopEvents.h"
#include "framework/core/EventBus.h"
#include "shop/offers/OfferRules.h"

namespace quillon {

/// An offer beside the shop. It knows whether it is on, what it sells now, and whether its popup opens by itself.
class BaseSpecialOffer : public virtual IEventReceiverBase {
 public:
  const SpecialOfferType Type;
  std::shared_ptr<SpecialOfferData> CurrentOfferData;

  explicit BaseSpecialOffer(SpecialOfferType type) : Type(type) {}

  virtual bool IsDisabled() { return disabled_; }
  virtual void Enable() { disabled_ = false; }
  /// The count of levels and sessions until its next popup begins anew.
  void Disable();

  virtual void Start() {}
  /// Each second.
  virtual void Update() {}
  /// Of a purchase of its own type.
  virtual void PurchaseResult(const ShopEvents::PurchaseResult& result) = 0;
  /// Its popup, of which this is the template, may wait for its turn now.
  virtual void CheckSpecialOfferAutoPopup(BaseFeaturePopup& popup) = 0;
  virtual double GetCountdown() const { return 0; }

 protected:
  /// If the remote rules for its popup agree.
  void QueuePopup(BaseFeaturePopup& popup) const;

  bool disabled_ = false;
};

/// A bundle: it is on while the player can buy one of its tiers.
class SpecialOffer : public BaseSpecialOffer {
 public:
  explicit SpecialOffer(TieredOffer offer) : BaseSpecialOffer(offer.Type), offer_(std::move(offer)) {}

  /// Finds the tier that is on sale; without one the offer is disabled.
  bool CheckOfferValidity();

  bool IsDisabled() override { return !CheckOfferValidity(); }
  void Update() override { CheckOfferValidity(); }
  void PurchaseResult(const ShopEvents::PurchaseResult& result) override;
  void CheckSpecialOfferAutoPopup(BaseFeaturePopup& popup) override;
  double GetCountdown() const override { return offer_.Window().SecondsLeft(Game::CurrentTime()); }

 private:
  TieredOffer offer_;
};

/// No ads, and coins with it: for players who have seen an ad, and still see them.
class SuperDealSpecialOffer : public BaseSpecialOffer, public IEventReceiver<MetaEvents::FirstAdSeen> {
 public:
  SuperDealSpecialOffer();

  /// Whether this player is one of them. In the editor nobody has to see an ad first.
  static bool IsForPlayer();

  void Start() override;
  void PurchaseResult(const ShopEvents::PurchaseResult& result) override;
  void CheckSpecialOfferAutoPopup(BaseFeaturePopup& popup) override;

 private:
  void OnEvent(MetaEvents::FirstAdSeen) override;
};

}  // namespace quillon
