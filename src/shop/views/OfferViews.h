#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "shop/offers/OfferRules.h"
#include "shop/views/ShopBasePackageController.h"

namespace quillon {

// What sells the special offers.

class BasePopup;
class BaseSubOffer;
struct SpecialOfferUIData;

/// A tier of a bundle with all that is in it. It counts down, and goes when its window closes.
class SpecialOfferPackageController : public ShopBasePackageController {
 public:
  Ref<Text> CoinCountText, MagnetCountText, LightBulbCountText, FanCountText, CountdownText, BadgeText;
  /// Each on a line of its own, which is shown if the tier has such time.
  Ref<Text> UnlimitedLifeText, UnlimitedJokerText, UnlimitedVacuumText, UnlimitedPlusOneText;
  Ref<Object> TimedRewardArea, Badge;
  Ref<BasePopup> ParentPopup;  ///< none for a row

  using Self = SpecialOfferPackageController;
  using Members = Fields<ShopBasePackageController::Members, Field<&Self::CoinCountText>, Field<&Self::MagnetCountText>,
                         Field<&Self::LightBulbCountText>, Field<&Self::FanCountText>, Field<&Self::CountdownText>,
                         Field<&Self::BadgeText>, Field<&Self::UnlimitedLifeText>, Field<&Self::UnlimitedJokerText>,
                         Field<&Self::UnlimitedVacuumText>, Field<&Self::UnlimitedPlusOneText>,
                         Field<&Self::TimedRewardArea>, Field<&Self::Badge>, Field<&Self::ParentPopup>>;

  void Initialize(Package package, SalePlace place) override;

 private:
  void OnEvent(CommonEvents::UpdateTickSecond e) override;

  std::optional<TimeWindow> window_;
};

/// The same as a row of the shop, in the colours of its offer.
class SpecialOfferBundleController : public SpecialOfferPackageController {
 public:
  Ref<Text> BundleName;
  Ref<Image> Background, ClockBackground, OfferSpecificImage;
  using Members =
      Fields<SpecialOfferPackageController::Members, Field<&SpecialOfferBundleController::BundleName>,
             Field<&SpecialOfferBundleController::Background>, Field<&SpecialOfferBundleController::ClockBackground>,
             Field<&SpecialOfferBundleController::OfferSpecificImage>>;

  using SpecialOfferPackageController::Initialize;
  void Initialize(const SpecialOfferUIData& look, Package package, SalePlace place);
};

/// The card on which the super deal is sold.
class SuperDealOffer : public ShopBasePackageController {
 public:
  Ref<Text> CoinCountText;
  using Members = Fields<ShopBasePackageController::Members, Field<&SuperDealOffer::CoinCountText>>;

  void Initialize(Package package, SalePlace place) override;
};

/// A tiered offer as a strip inside another popup. Unlike the others it sells its final tier again and again, once in
/// each window. Only `AttachedLifePopupOffer` is one.
class AttachedSpecialOfferPackageController : public ShopBasePackageController,
                                              public IEventReceiver<ShopEvents::PurchaseResult> {
 public:
  Ref<Text> CountdownText, BadgeText;
  Ref<Object> OfferContainer, Badge;
  Ref<BaseSubOffer> SubOffer;  ///< may be none

  using Self = AttachedSpecialOfferPackageController;
  using Members = Fields<ShopBasePackageController::Members, Field<&Self::CountdownText>, Field<&Self::BadgeText>,
                         Field<&Self::OfferContainer>, Field<&Self::Badge>, Field<&Self::SubOffer>>;

  bool IsOfferDisabled() const;

 protected:
  /// False if there is nothing to offer now. `edit`: on the screen on which the character is dressed.
  bool Offer(const OfferTiers& tiers, SalePlace place, bool edit);
  virtual void SetDisplays(const VeskShopSpecialItemModel& tier) = 0;

 private:
  void OnEvent(CommonEvents::UpdateTickSecond e) override;
  void OnEvent(ShopEvents::PurchaseResult e) override;

  SpecialOfferType type_{};
  TimeWindow window_;
  bool isOfferActive_ = false;
  bool edit_ = false;
};

/// The one under the popup of lives, which nothing in this game opens.
class AttachedLifePopupOffer : public AttachedSpecialOfferPackageController {
 public:
  Ref<Text> CoinText;
  OfferTiers OfferDataList;
  using Members = Fields<AttachedSpecialOfferPackageController::Members, Field<&AttachedLifePopupOffer::CoinText>,
                         Field<&AttachedLifePopupOffer::OfferDataList>>;

  using AttachedSpecialOfferPackageController::Initialize;
  /// False if there is nothing to offer now.
  bool Initialize(bool edit);

 private:
  void SetDisplays(const VeskShopSpecialItemModel& tier) override {
    CoinText->SetContent(std::to_string(tier.CoinAmount));
  }
};

}  // namespace quillon
