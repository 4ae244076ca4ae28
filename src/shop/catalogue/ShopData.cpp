/*
 * Searches the catalogue by store id, by designer's id, by tier or by kind, and decides whether a
 * package may be sold. The helpers flatten the separate lists into one, leaving out empty assets,
 * so the searches need no null tests. IsOnSale builds on CanBeGranted, which in turn looks the
 * package up by its own store id and checks its contents.
 */
#include "shop/catalogue/ShopData.h"

#include <algorithm>

#include "data/assets/MainAssetHolder.h"
#include "engine/core/Text.h"

namespace quillon {

namespace {

using PackageList = std::vector<ShopData::Package>;

template <class T>
void AddTo(PackageList& list, const Asset<T>& package) {
  if (package) list.push_back(package.Shared());
}

// Passes each element to the overload above, so empty entries in a list are dropped as well.
template <class T>
void AddTo(PackageList& list, const std::vector<Asset<T>>& packages) {
  for (const Asset<T>& package : packages) AddTo(list, package);
}

// The parts are added from left to right, so the order of the arguments is the order of the
// result, and with it decides which package a search meets first.
template <class... Parts>
PackageList ListOf(const Parts&... parts) {
  PackageList list;
  (AddTo(list, parts), ...);
  return list;
}

// The condition is only called on assets that are there, so it may use its argument freely.
template <class T, class Condition>
std::shared_ptr<T> FirstOf(const std::vector<Asset<T>>& packages, Condition fits) {
  const auto found = std::ranges::find_if(packages, [&](const Asset<T>& one) { return one && fits(*one); });
  return found == packages.end() ? nullptr : found->Shared();
}

bool HasGoods(const ShopBasePackage& package, const VeskShopConfig* config) {
  if (const auto* coins = package.As<ShopCoinPackage>()) return coins->GetValues(config).CoinAmount > 0;
  if (const auto* bundle = package.As<ShopBundlePackage>()) {
    const VeskShopBundleItemModel values = bundle->GetValues(config);
    return values.CoinAmount > 0 || std::ranges::any_of(values.BundleBoosterItemsExtra, [](const auto& line) {
             return line.Amount > 0 || line.DurationMs > 0;
           });
  }
  const auto* tier = package.As<SpecialOfferData>();
  // Kinds not handled above, and the super deal, count as having goods; their amounts are not
  // looked at here.
  if (!tier || tier->SpecialOfferType == SpecialOfferType::SuperDeal) return true;
  const VeskShopSpecialItemModel values = tier->GetValues(config);
  // The greatest amount is above zero exactly if at least one is: no coins, no boosters and 3600
  // seconds of unlimited life give 3600, so the tier has goods.
  return std::max<std::int64_t>({values.CoinAmount, values.GameplayBoosterAmount, values.UnlimitedLifeSeconds,
                                 values.UnlimitedJokerSeconds, values.UnlimitedVacuumSeconds,
                                 values.UnlimitedPlusOneSeconds}) > 0;
}

}  // namespace

std::shared_ptr<const ShopData> ShopData::Current() {
  const auto main = MainAssetHolder::GetMainAssetHolder();
  return main && !main->ShopData.empty() ? Assets::Find<ShopData>(main->ShopData) : nullptr;
}

std::vector<ShopData::Package> ShopData::GetAllPackages() const {
  return ListOf(ShopCoinPackages, ShopBundlePackages, ShopSpecialOffers, EndlessOfferPackages, TileSetPackages,
                ShopNoAdsPackage, ShopSeasonPassPackage, ShopPiggyBankPackage);
}

// Compares the ids for the current platform under the current config. If two packages share an id,
// the first in the order below is returned.
ShopData::Package ShopData::GetPackageFromID(std::string_view productId) const {
  if (productId.empty()) return nullptr;
  const VeskShopConfig* config = CurrentShopConfig();
  for (const Package& package : ListOf(ShopNoAdsPackage, ShopSeasonPassPackage, ShopPiggyBankPackage, ShopCoinPackages,
                                       ShopBundlePackages, ShopSpecialOffers, EndlessOfferPackages, TileSetPackages)) {
    if (package->GetPlatformBasedPackageID(config) == productId) return package;
  }
  return nullptr;
}

// Special offers are not searched here, since their tiers can share one ID; the overload with a
// tier tells them apart.
ShopData::Package ShopData::GetPackageFromID(std::int32_t id) const {
  for (const Package& package : ListOf(ShopNoAdsPackage, ShopCoinPackages, ShopBundlePackages, EndlessOfferPackages)) {
    if (package->ID == id) return package;
  }
  return nullptr;
}

// The tier compared is the one from GetValues, so a remote record counts before the designed tier.
std::shared_ptr<SpecialOfferData> ShopData::GetPackageFromID(std::int32_t id, std::int32_t tier) const {
  return FirstOf(ShopSpecialOffers, [&](const auto& one) { return one.ID == id && one.GetValues().Tier == tier; });
}

std::shared_ptr<SpecialOfferData> ShopData::FirstOfferOf(SpecialOfferType type) const {
  return FirstOf(ShopSpecialOffers, [&](const auto& one) { return one.SpecialOfferType == type; });
}

std::shared_ptr<ShopTileSetPackage> ShopData::TileSetOf(std::int32_t tileSetIndex) const {
  return FirstOf(TileSetPackages, [&](const auto& one) { return one.TileSetIndex == tileSetIndex; });
}

bool ShopData::CanBeGranted(const ShopBasePackage& package, const VeskShopConfig* config) const {
  const std::string id = package.GetPlatformBasedPackageID();
  // The id must lead back to this very object. If two packages carry the same store id, only the
  // one found first passes. The given config is used for the goods alone; the id is always read
  // from the current values.
  return !IsBlank(id) && GetPackageFromID(id).get() == &package && HasGoods(package, config);
}

bool ShopData::IsOnSale(const ShopBasePackage& package) const {
  // A price of 199 cents passes, 0 does not, whatever the package contains.
  return package.GetValues().PriceCent > 0 && CanBeGranted(package);
}

}  // namespace quillon
