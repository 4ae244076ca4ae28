#pragma once
#include <string>
#include <vector>

#include "config/models/shop/BundleBoosterExtra.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "shop/views/ShopBasePackageController.h"

namespace quillon {

// The rows of the shop that are always the same.

/// Coins, and a picture and a number for each booster.
class ShopBundleController1 : public ShopBasePackageController {
 public:
  Ref<Text> Name, CoinCount, BadgeText;
  Ref<Image> BadgeImage, CoinImage, Background, InnerPanel;
  std::vector<Ref<Image>> BoosterImages;  ///< each on a holder of its own
  std::vector<Ref<Text>> BoosterCounts;
  std::vector<Ref<Text>> BoosterLocks;  ///< say from which level on it can be used, if the player isn't there yet
  std::string SpecialOfferMaterial;     ///< the style of a one-time offer's name

  using Self = ShopBundleController1;
  using Members = Fields<ShopBasePackageController::Members, Field<&Self::Name>, Field<&Self::CoinCount>,
                         Field<&Self::BadgeText>, Field<&Self::BadgeImage>, Field<&Self::CoinImage>,
                         Field<&Self::Background>, Field<&Self::InnerPanel>, Field<&Self::BoosterImages>,
                         Field<&Self::BoosterCounts>, Field<&Self::BoosterLocks>, Field<&Self::SpecialOfferMaterial>>;

  void Initialize(Package package, SalePlace place) override;
  bool IsBundleSpecial() const { return isSpecialOffer_; }  ///< nothing in this game calls it

 private:
  void OnEvent(CommonEvents::UpdateTickSecond e) override;
  void ShowBoosters();
  void ShowLocks();

  std::vector<BundleBoosterExtra> boosters_;
  bool isSpecialOffer_ = false;
};

/// Coins, and unlimited lives for a time. No package has them.
class ShopBundleController2 : public ShopBundleController1 {
 public:
  Ref<Text> TimedBoosterDuration4;
  using Members = Fields<ShopBundleController1::Members, Field<&ShopBundleController2::TimedBoosterDuration4>>;

  void Initialize(Package package, SalePlace place) override;
};

/// The shop's row for a package of coins.
class ShopCoinPackageController : public ShopBasePackageController {
 public:
  Ref<Image> Background, CoinImage;
  Ref<Text> CoinCount;
  using Members = Fields<ShopBasePackageController::Members, Field<&ShopCoinPackageController::Background>,
                         Field<&ShopCoinPackageController::CoinImage>, Field<&ShopCoinPackageController::CoinCount>>;

  void Initialize(Package package, SalePlace place) override;
};

/// The shop's row that sells the end of ads.
class ShopNoAdsController : public ShopBasePackageController {
 public:
  Ref<Text> Name;
  Ref<Image> NoAdsImage, Background;
  Ref<Image> InnerPanel;  ///< none in a small row
  using Members = Fields<ShopBasePackageController::Members, Field<&ShopNoAdsController::Name>,
                         Field<&ShopNoAdsController::NoAdsImage>, Field<&ShopNoAdsController::Background>,
                         Field<&ShopNoAdsController::InnerPanel>>;

  void Initialize(Package package, SalePlace place) override;
};

/// The piggy bank, as a row or in its own popup. Any of its parts may be missing.
class PiggyBankOffer : public ShopBasePackageController {
 public:
  Ref<Text> BadgeText, NameText;
  Ref<Text> CoinCount;  ///< what is in it
  Ref<Image> Background, InnerPanel;
  using Members =
      Fields<ShopBasePackageController::Members, Field<&PiggyBankOffer::BadgeText>, Field<&PiggyBankOffer::NameText>,
             Field<&PiggyBankOffer::CoinCount>, Field<&PiggyBankOffer::Background>, Field<&PiggyBankOffer::InnerPanel>>;

  void Initialize(Package package, SalePlace place) override;
};

}  // namespace quillon
