#include "shop/offers/OfferRules.h"

#include <algorithm>

#include "data/records/shop/ShopEntity.h"
#include "shop/catalogue/ShopData.h"

namespace quillon {

TimeWindow OfferWindowAt(const VeskShopSpecialItemModel& schedule, double now) {
  const RecurringWindow windows{schedule.StartEpochSeconds, schedule.DurationSeconds, schedule.IntervalSeconds};
  const std::int64_t start = windows.StartAt(now / 1000, RecurringWindow::End::Outside);
  return {start * 1000, (start + schedule.DurationSeconds) * 1000};
}

TiersBought FindTiersBought(const ShopEntity& shop, const OfferTiers& tiers,
                            const Asset<SpecialOfferData>& purchaserOffer) {
  OfferTiers known = tiers;
  if (purchaserOffer) known.insert(known.begin(), purchaserOffer);

  TiersBought bought;
  for (const ShopEntity::PurchaseItemEntity& purchase : shop.PurchasedItemEntities) {
    if (tiers.empty() || purchase.ID != tiers.front()->ID) continue;
    // Purchases keep the ids of both stores, so this one serves on every device.
    const auto tier = std::ranges::find(known, purchase.AndroidPackageID,
                                        [](const auto& one) { return one->GetValues().AndroidPackageID; });
    if (tier == known.end()) continue;
    const VeskShopSpecialItemModel values = (*tier)->GetValues();
    if (values.IsFinalTier) return {bought.Highest, tier->Shared()};
    bought.Highest = std::max(bought.Highest, values.Tier);
  }
  return bought;
}

std::shared_ptr<SpecialOfferData> FindTier(const OfferTiers& tiers, std::int32_t tier) {
  const auto found = std::ranges::find(tiers, tier, [](const auto& one) { return one->GetValues().Tier; });
  return found == tiers.end() ? nullptr : found->Shared();
}

std::shared_ptr<SpecialOfferData> NextTierOnSale(const ShopEntity& shop, const OfferTiers& tiers,
                                                 const TiersBought& bought,
                                                 const Asset<SpecialOfferData>& purchaserOffer) {
  std::shared_ptr<SpecialOfferData> next = FindTier(tiers, bought.Highest + 1);
  if (next && bought.Highest == 0 && shop.IsPayer() && purchaserOffer) next = purchaserOffer.Shared();
  const auto catalogue = ShopData::Current();
  return next && catalogue && catalogue->CanBeGranted(*next) ? next : nullptr;
}

bool IsHiddenFromPurchaser(const ShopEntity& shop, const TimeWindow& window) {
  const VeskShopConfig* config = CurrentShopConfig();
  return config && config->HideTrendyMakeoverFromPurchasers && shop.IsPayer() && shop.FirstPurchaseDate < window.Start;
}

}  // namespace quillon
