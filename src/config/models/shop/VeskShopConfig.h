#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "config/models/shop/BundleBoosterExtra.h"
#include "data/records/Limits.h"
#include "events/kinds/SpecialOfferType.h"

namespace quillon {

/// Something that is sold for money. The id names it in the game, the package ids in the stores.
struct VeskShopItemModel {
  std::int32_t ID = 0;
  std::int32_t PriceCent = 0;
  std::string AndroidPackageID;
  std::string IOSPackageID;
  std::int32_t Priority = 0;  ///< its place in the shop; only bundles and special offers have one

  using Members = Fields<Field<&VeskShopItemModel::ID>, CountField<&VeskShopItemModel::PriceCent>,
                         Field<&VeskShopItemModel::AndroidPackageID>, Field<&VeskShopItemModel::IOSPackageID>,
                         Field<&VeskShopItemModel::Priority>>;

  const std::string& GetPlatformBasedPackageID() const;
};

/// Coins.
struct VeskShopCoinItemModel : VeskShopItemModel {
  std::int32_t CoinAmount = 0;

  using Members = Fields<VeskShopItemModel::Members, CountField<&VeskShopCoinItemModel::CoinAmount>>;
};

/// Coins and boosters.
struct VeskShopBundleItemModel : VeskShopCoinItemModel {
  bool HasBadge = false;
  bool IsSpecialOffer = false;
  std::string BadgeText;
  std::vector<BundleBoosterExtra> BundleBoosterItemsExtra;

  using Members = Fields<VeskShopCoinItemModel::Members, Field<&VeskShopBundleItemModel::HasBadge>,
                         Field<&VeskShopBundleItemModel::IsSpecialOffer>, Field<&VeskShopBundleItemModel::BadgeText>,
                         Field<&VeskShopBundleItemModel::BundleBoosterItemsExtra>>;
};

/// One step of an offer that comes and goes. A bought step is followed by the next one, up to the final tier.
struct VeskShopSpecialItemModel : VeskShopItemModel {
  std::int32_t Level = 0;
  std::int32_t Tier = 0;  ///< from 1
  quillon::SpecialOfferType SpecialOfferType{};
  std::int32_t CoinAmount = 0;
  std::int32_t GameplayBoosterAmount = 0;  ///< of each
  std::int64_t StartEpochSeconds = 0;      ///< of the first time
  std::int64_t IntervalSeconds = 0;
  std::int64_t DurationSeconds = 0;
  std::int64_t UnlimitedLifeSeconds = 0;
  std::int64_t UnlimitedJokerSeconds = 0;
  std::int64_t UnlimitedVacuumSeconds = 0;
  std::int64_t UnlimitedPlusOneSeconds = 0;
  bool IsFinalTier = false;
  bool RefillLife = false;  ///< nobody reads it
  std::string BadgeText;

  using Members = Fields<
      VeskShopItemModel::Members, Field<&VeskShopSpecialItemModel::Level>, Field<&VeskShopSpecialItemModel::Tier>,
      Field<&VeskShopSpecialItemModel::SpecialOfferType>, CountField<&VeskShopSpecialItemModel::CoinAmount>,
      CountField<&VeskShopSpecialItemModel::GameplayBoosterAmount>,
      MomentField<&VeskShopSpecialItemModel::StartEpochSeconds>,
      SecondsField<&VeskShopSpecialItemModel::IntervalSeconds>,
      SecondsField<&VeskShopSpecialItemModel::DurationSeconds>,
      SecondsField<&VeskShopSpecialItemModel::UnlimitedLifeSeconds>,
      SecondsField<&VeskShopSpecialItemModel::UnlimitedJokerSeconds>,
      SecondsField<&VeskShopSpecialItemModel::UnlimitedVacuumSeconds>,
      SecondsField<&VeskShopSpecialItemModel::UnlimitedPlusOneSeconds>, Field<&VeskShopSpecialItemModel::IsFinalTier>,
      Field<&VeskShopSpecialItemModel::RefillLife>, Field<&VeskShopSpecialItemModel::BadgeText>>;
};

/// All that is sold for money but looks, and the order in which the shop shows it.
struct VeskShopConfig {
  bool IsDefault = false;
  bool IsNewLogic = false;
  bool FinalTierCheck = false;  ///< an offer ends with its final tier
  bool HideTrendyMakeoverFromPurchasers = false;
  bool DisableSubOfferGlobalInterval = false;  ///< nobody reads it
  std::int32_t ShopUnlockLevel = 0;
  std::int32_t SeasonPassPriority = 0;
  std::int32_t NoAdsPriority = 0;
  std::vector<VeskShopItemModel> ShopBasePackages;
  std::vector<VeskShopCoinItemModel> ShopCoinPackages;
  std::vector<VeskShopBundleItemModel> ShopBundlePackages;
  std::vector<VeskShopSpecialItemModel> ShopSpecialPackages;

  using Members =
      Fields<Field<&VeskShopConfig::IsDefault>, Field<&VeskShopConfig::IsNewLogic>,
             Field<&VeskShopConfig::FinalTierCheck>, Field<&VeskShopConfig::HideTrendyMakeoverFromPurchasers>,
             Field<&VeskShopConfig::DisableSubOfferGlobalInterval>, CountField<&VeskShopConfig::ShopUnlockLevel>,
             Field<&VeskShopConfig::SeasonPassPriority>, Field<&VeskShopConfig::NoAdsPriority>,
             Field<&VeskShopConfig::ShopBasePackages>, Field<&VeskShopConfig::ShopCoinPackages>,
             Field<&VeskShopConfig::ShopBundlePackages>, Field<&VeskShopConfig::ShopSpecialPackages>>;
  std::string_view DefaultResource() const { return "default_shop_config"; }

  // The first package of that id; none if there is none.
  const VeskShopItemModel* GetBasePackage(std::int32_t id) const;
  const VeskShopCoinItemModel* GetCoinPackage(std::int32_t id) const;
  const VeskShopBundleItemModel* GetBundlePackage(std::int32_t id) const;
  const VeskShopSpecialItemModel* GetSpecialPackage(std::int32_t id) const;
  const VeskShopSpecialItemModel* GetSpecialPackage(std::int32_t id, std::int32_t tier) const;
};

/// A look for the tiles, sold for money or cosmetic currency.
struct VeskCosmeticItemModel : VeskShopItemModel {
  std::int32_t TileSetIndex = 0;
  std::int32_t CosmeticCurrencyCost = 0;

  using Members = Fields<VeskShopItemModel::Members, Field<&VeskCosmeticItemModel::TileSetIndex>,
                         CountField<&VeskCosmeticItemModel::CosmeticCurrencyCost>>;
};

/// The tile sets that are sold, and from which level on.
struct VeskCosmeticConfig {
  bool IsDefault = false;
  std::int32_t UnlockLevel = 0;
  std::vector<VeskCosmeticItemModel> ShopCosmeticPackages;

  using Members = Fields<Field<&VeskCosmeticConfig::IsDefault>, CountField<&VeskCosmeticConfig::UnlockLevel>,
                         Field<&VeskCosmeticConfig::ShopCosmeticPackages>>;
  std::string_view DefaultResource() const { return "default_cosmetic_config"; }
};

}  // namespace quillon
