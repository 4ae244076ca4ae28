/*
 * Looks up what the shop sells: the store id of a package on the running device, and a package by
 * its id. Each lookup scans its own list from the front through two shared templates, and the
 * pointers it returns lead straight into the config's vectors.
 */
#include "config/models/shop/VeskShopConfig.h"

#include <algorithm>

#include "framework/utils/UtilsGeneral.h"

namespace quillon {

const std::string& VeskShopItemModel::GetPlatformBasedPackageID() const {
  // The `||` binds tighter than the `?:`, so the editor gets the Android id too.
  return UtilsGeneral::IsDeviceAndroid() || UtilsGeneral::IsDeviceEditor() ? AndroidPackageID : IOSPackageID;
}

template <class Package, class Condition>
static const Package* FindIf(const std::vector<Package>& packages, const Condition& isWanted) {
  // An empty list gives null. The pointer dangles once the vector changes.
  auto found = std::ranges::find_if(packages, isWanted);
  return found == packages.end() ? nullptr : &*found;
}
template <class Package>
static const Package* Find(const std::vector<Package>& packages, std::int32_t id) {
  return FindIf(packages, [=](const Package& package) { return package.ID == id; });
}

const VeskShopItemModel* VeskShopConfig::GetBasePackage(std::int32_t id) const { return Find(ShopBasePackages, id); }
const VeskShopCoinItemModel* VeskShopConfig::GetCoinPackage(std::int32_t id) const {
  return Find(ShopCoinPackages, id);
}
const VeskShopBundleItemModel* VeskShopConfig::GetBundlePackage(std::int32_t id) const {
  return Find(ShopBundlePackages, id);
}
const VeskShopSpecialItemModel* VeskShopConfig::GetSpecialPackage(std::int32_t id) const {
  return Find(ShopSpecialPackages, id);
}
// With tiers 1 and 2 under id 7, (7, 2) passes over the first.
const VeskShopSpecialItemModel* VeskShopConfig::GetSpecialPackage(std::int32_t id, std::int32_t tier) const {
  return FindIf(ShopSpecialPackages, [=](const auto& package) { return package.ID == id && package.Tier == tier; });
}

}  // namespace quillon
