#pragma once
#include <memory>
#include <string_view>
#include <vector>

#include "engine/scene/Assets.h"
#include "shop/catalogue/ShopPackages.h"

namespace quillon {

/// The catalogue: every product that the game sells for money. Nothing changes it while the game runs.
struct ShopData {
  using Package = std::shared_ptr<const ShopBasePackage>;

  std::vector<Asset<ShopCoinPackage>> ShopCoinPackages;
  std::vector<Asset<ShopBundlePackage>> ShopBundlePackages;
  std::vector<Asset<SpecialOfferData>> ShopSpecialOffers;  ///< all tiers of all offers
  std::vector<Asset<EndlessOfferPackage>> EndlessOfferPackages;
  std::vector<Asset<ShopTileSetPackage>> TileSetPackages;
  Asset<quillon::ShopNoAdsPackage> ShopNoAdsPackage;
  Asset<quillon::ShopSeasonPassPackage> ShopSeasonPassPackage;
  Asset<quillon::ShopPiggyBankPackage> ShopPiggyBankPackage;

  using Members = Fields<Field<&ShopData::ShopCoinPackages>, Field<&ShopData::ShopBundlePackages>,
                         Field<&ShopData::ShopSpecialOffers>, Field<&ShopData::EndlessOfferPackages>,
                         Field<&ShopData::TileSetPackages>, Field<&ShopData::ShopNoAdsPackage>,
                         Field<&ShopData::ShopSeasonPassPackage>, Field<&ShopData::ShopPiggyBankPackage>>;

  /// The one that the main asset holder names; none before the content is there.
  static std::shared_ptr<const ShopData> Current();

  std::vector<Package> GetAllPackages() const;

  // Each of these answers none if there is none.

  /// By what the store calls it.
  Package GetPackageFromID(std::string_view productId) const;
  /// By its designer's id: no-ads, coins, bundles and steps of the endless treasure.
  Package GetPackageFromID(std::int32_t id) const;
  std::shared_ptr<SpecialOfferData> GetPackageFromID(std::int32_t id, std::int32_t tier) const;
  std::shared_ptr<quillon::ShopSeasonPassPackage> GetSeasonPassPackage() const {
    return ShopSeasonPassPackage.Shared();
  }
  std::shared_ptr<SpecialOfferData> FirstOfferOf(SpecialOfferType type) const;
  std::shared_ptr<ShopTileSetPackage> TileSetOf(std::int32_t tileSetIndex) const;

  /// False if remote values have left it without goods, or without a store id that leads back to it: whoever paid for
  /// it would get nothing, or something else. Whether it has goods can be asked of other values than the current ones.
  bool CanBeGranted(const ShopBasePackage& package, const VeskShopConfig* config = nullptr) const;
  /// It can be granted and has a price. One that was lost by a slip, like "1.99" for 199 cents, would be given away.
  bool IsOnSale(const ShopBasePackage& package) const;
};

}  // namespace quillon
