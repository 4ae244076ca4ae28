#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "config/models/shop/VeskShopConfig.h"
#include "engine/draw/Art.h"
#include "events/kinds/SpecialOfferType.h"

namespace quillon {

class IAPController;

/// Something that is sold for money, as designers describe it. The remote configuration may have other prices, amounts
/// and store ids for it: whoever shows or sells a package asks `GetValues`, which answers what holds at this moment.
/// Without a configuration of their own, all these functions take the current one.
struct ShopBasePackage {
  std::int32_t ID = 0;  ///< by which the remote configuration and the list of purchases know it
  std::string Name;
  std::string Description;  ///< nobody reads it
  std::int32_t PriceCent = 0;
  SpriteRef ItemImage;
  bool IsNonConsumable = false;  ///< bought once, and owned for good
  std::string AndroidPackageID;
  std::string IOSPackageID;

  using Members = Fields<Field<&ShopBasePackage::ID>, Field<&ShopBasePackage::Name>,
                         Field<&ShopBasePackage::Description>, Field<&ShopBasePackage::PriceCent>,
                         Field<&ShopBasePackage::ItemImage>, Field<&ShopBasePackage::IsNonConsumable>,
                         Field<&ShopBasePackage::AndroidPackageID>, Field<&ShopBasePackage::IOSPackageID>>;

  virtual ~ShopBasePackage() = default;

  /// What packages of every class have.
  VeskShopItemModel GetValues(const VeskShopConfig* config = nullptr) const;
  /// What this device's store calls it.
  std::string GetPlatformBasedPackageID(const VeskShopConfig* config = nullptr) const;
  /// The higher, the earlier in the shop; 0 without a configuration.
  std::int32_t GetPriority(const VeskShopConfig* config) const;

  struct LocalizationKeys {
    std::string Name, Badge;
  };
  LocalizationKeys GetLocalizationKeys() const;

  // Its price in words.

  /// The store's, or else the next.
  std::string GetPurchasePrice() const;
  /// What the store said in an earlier run, or else the next.
  std::string GetLocallySavedPriceText(const IAPController* controller) const;
  std::string GetPriceText(const IAPController* controller) const { return GetLocallySavedPriceText(controller); }
  /// "$ 4.99".
  std::string GetEmptyPriceText() const;
  std::string AnalyticsPriceString() const;

  template <class Class>
  const Class* As() const {
    return dynamic_cast<const Class*>(this);
  }

 protected:
  VeskShopItemModel DesignedValues() const { return {ID, PriceCent, AndroidPackageID, IOSPackageID}; }
};

/// Coins, and nothing else.
struct ShopCoinPackage : ShopBasePackage {
  std::int32_t CoinAmount = 0;
  using Members = Fields<ShopBasePackage::Members, Field<&ShopCoinPackage::CoinAmount>>;

  VeskShopCoinItemModel GetValues(const VeskShopConfig* config = nullptr) const;
};

/// Coins and boosters.
struct ShopBundlePackage : ShopBasePackage {
  std::int32_t CoinAmount = 0;
  bool HasBadge = false;
  bool IsSpecialOffer = false;  ///< for those who have never bought anything
  std::string BadgeText;
  std::vector<BundleBoosterExtra> BundleBoosterItemsExtra;

  using Members = Fields<ShopBasePackage::Members, Field<&ShopBundlePackage::CoinAmount>,
                         Field<&ShopBundlePackage::HasBadge>, Field<&ShopBundlePackage::IsSpecialOffer>,
                         Field<&ShopBundlePackage::BadgeText>, Field<&ShopBundlePackage::BundleBoosterItemsExtra>>;

  VeskShopBundleItemModel GetValues(const VeskShopConfig* config = nullptr) const;
};

/// One tier of an offer that comes and goes. All tiers of an offer share their id.
struct SpecialOfferData : ShopBasePackage {
  std::int32_t Level = 0;
  std::int32_t Tier = 0;  ///< from 1
  quillon::SpecialOfferType SpecialOfferType{};
  std::int32_t CoinAmount = 0;
  std::int32_t GameplayBoosterAmount = 0;  ///< of each
  std::int64_t StartEpochSeconds = 0;
  std::int64_t IntervalSeconds = 0;  ///< between two windows
  std::int64_t DurationSeconds = 0;
  std::int64_t UnlimitedLifeSeconds = 0;
  std::int64_t UnlimitedJokerSeconds = 0;
  std::int64_t UnlimitedVacuumSeconds = 0;
  std::int64_t UnlimitedPlusOneSeconds = 0;
  bool IsFinalTier = false;
  bool RefillLife = false;  ///< nobody reads it
  std::string BadgeText;

  using Self = SpecialOfferData;
  using Members = Fields<ShopBasePackage::Members, Field<&Self::Level>, Field<&Self::Tier>,
                         Field<&Self::SpecialOfferType>, Field<&Self::CoinAmount>, Field<&Self::GameplayBoosterAmount>,
                         Field<&Self::StartEpochSeconds>, Field<&Self::IntervalSeconds>, Field<&Self::DurationSeconds>,
                         Field<&Self::UnlimitedLifeSeconds>, Field<&Self::UnlimitedJokerSeconds>,
                         Field<&Self::UnlimitedVacuumSeconds>, Field<&Self::UnlimitedPlusOneSeconds>,
                         Field<&Self::IsFinalTier>, Field<&Self::RefillLife>, Field<&Self::BadgeText>>;

  VeskShopSpecialItemModel GetValues(const VeskShopConfig* config = nullptr) const;
  /// None if the configuration has nothing to say of it.
  const VeskShopSpecialItemModel* RemoteRecord(const VeskShopConfig& config) const;
};

/// A step of the endless treasure, which gives its rewards itself.
struct EndlessOfferPackage : ShopBasePackage {};

/// Other faces for the tiles. Its remote values stand in the cosmetic configuration.
struct ShopTileSetPackage : ShopBasePackage {
  std::int32_t TileSetIndex = 0;
  using Members = Fields<ShopBasePackage::Members, Field<&ShopTileSetPackage::TileSetIndex>>;

  VeskShopItemModel GetValues(const VeskCosmeticConfig* config = nullptr) const;
};

struct ShopNoAdsPackage : ShopBasePackage {};

/// The gold pass of the season that runs. Its rewards are claimed there, so it brings none itself.
struct ShopSeasonPassPackage : ShopBasePackage {
  std::vector<std::int32_t> GetRewards() const { return {}; }  ///< nothing in this game calls it
};

/// Whatever has gathered in the piggy bank.
struct ShopPiggyBankPackage : ShopBasePackage {
  std::string BadgeText;
  using Members = Fields<ShopBasePackage::Members, Field<&ShopPiggyBankPackage::BadgeText>>;

  /// From the remote list of bundles, for the badge. The store knows it by the values of the base class.
  VeskShopBundleItemModel GetValues(const VeskShopConfig* config = nullptr) const;
};

/// None before the remote configuration has begun. They stay as they are until it is activated anew.
const VeskShopConfig* CurrentShopConfig();
const VeskCosmeticConfig* CurrentCosmeticConfig();

}  // namespace quillon
