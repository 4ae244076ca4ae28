/*
 * Builds the shop's list from the catalogue, the configuration and what is known of the customer.
 * Packages are gathered in a fixed order, in which missing ones and those not on sale drop out,
 * and bundles and coins are each sorted by price beforehand. In the old logic that order is final;
 * in the new one the priorities then rearrange it.
 */
#include "shop/list/Assortment.h"

#include <algorithm>
#include <functional>

#include "data/records/shop/ShopEntity.h"
#include "framework/utils/StableSort.h"

namespace quillon {

// Filter and order both ask GetValues, so they follow the remote values and not the designed ones.
template <class T, class Before, class Condition>
static std::vector<Asset<T>> ByPrice(std::vector<Asset<T>> packages, Before before, Condition isShown) {
  std::erase_if(packages, [&](const Asset<T>& one) { return !isShown(one->GetValues()); });
  StableSort(packages, before, [](const Asset<T>& one) { return one->GetValues().PriceCent; });
  return packages;
}

/// Only the first of equals is moved to its place; the others stay as they stand among the rest.
static void MoveByPriority(std::vector<ShopItem>& items) {
  std::vector<ShopItem> sorted = items;
  StableSort(sorted, std::greater(), &ShopItem::Priority);
  // Priorities 0a, 5a, 0b, 5b, 9 end as 9, 5a, 0b, 0a, 5b: the first of each priority goes to its
  // index in the sorted copy, and 0b and 5b just give way.
  for (std::size_t i = 0; i < sorted.size(); ++i) {
    if (i > 0 && sorted[i].Priority == sorted[i - 1].Priority) continue;
    items.erase(std::ranges::find(items, sorted[i].Package, &ShopItem::Package));
    items.insert(items.begin() + std::ptrdiff_t(i), sorted[i]);
  }
}

// The removal of ads, bought alone, does not count, so such a player still gets the special offer.
static bool HasBoughtNoGoods(const ShopData& catalogue, const ShopEntity& shop) {
  const auto& purchases = shop.PurchasedItemEntities;
  return purchases.empty() ||
         (purchases.size() == 1 && catalogue.ShopNoAdsPackage && purchases[0].ID == catalogue.ShopNoAdsPackage->ID);
}

std::vector<ShopItem> Assortment(const ShopData& catalogue, const VeskShopConfig* config, const Customer& customer) {
  std::vector<ShopItem> items;
  auto add = [&](const ShopData::Package& package, std::optional<std::int32_t> priority = {}) {
    if (package && catalogue.IsOnSale(*package))
      items.push_back({package, priority.value_or(package->GetPriority(config))});
  };
  const bool isNewLogic = config && config->IsNewLogic, isPayer = customer.Purchases.IsPayer();
  // The old shop shows a player in need only what is enough.
  const bool showsOnlyEnough = customer.CoinsMissing && !isNewLogic;
  // CoinsMissing is read only when it is set. With 300 missing, a package of 250 drops out and one
  // of 300 stays.
  auto isEnough = [&](const VeskShopCoinItemModel& values) {
    return !showsOnlyEnough || values.CoinAmount >= *customer.CoinsMissing;
  };

  if (customer.CanBuyGoldPass) add(catalogue.GetSeasonPassPackage(), config ? config->SeasonPassPriority : 100);
  for (const auto& tier : customer.RunningOffers) add(tier);
  if (customer.CanOpenPiggyBank) add(catalogue.ShopPiggyBankPackage.Shared());

  if (!showsOnlyEnough && HasBoughtNoGoods(catalogue, customer.Purchases)) {
    const auto special = std::ranges::find_if(catalogue.ShopBundlePackages,
                                              [](const auto& one) { return one->GetValues().IsSpecialOffer; });
    if (special != catalogue.ShopBundlePackages.end()) add(special->Shared());
  }
  auto dearestFirstForPayers = [&](std::int32_t a, std::int32_t b) { return isPayer && !isNewLogic ? a > b : a < b; };
  // Special bundles pass here only when the row for them above was skipped, so none is listed
  // twice.
  auto isListed = [&](const VeskShopBundleItemModel& values) {
    return isEnough(values) && (!values.IsSpecialOffer || (showsOnlyEnough && !isPayer));
  };
  for (const auto& bundle : ByPrice(catalogue.ShopBundlePackages, dearestFirstForPayers, isListed))
    add(bundle.Shared());

  if (!customer.OwnsNoAds && (showsOnlyEnough || customer.IsInPopup || customer.CanBuyGoldPass))
    add(catalogue.ShopNoAdsPackage.Shared(), config ? config->NoAdsPriority : 0);
  for (const auto& coins : ByPrice(catalogue.ShopCoinPackages, std::less(), isEnough)) add(coins.Shared());

  if (isNewLogic) MoveByPriority(items);
  return items;
}

}  // namespace quillon
