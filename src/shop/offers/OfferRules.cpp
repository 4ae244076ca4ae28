/*
 * Decides which tier of a recurring bundle a player can buy now. The first tier's schedule gives
 * the window for all of them, and the purchases tell how far the player has come. TierOnSale joins
 * both with level, payer and catalogue rules, while CloseWindow records a window as used, which
 * TierOnSale then respects.
 */
#include "shop/offers/OfferRules.h"

#include <algorithm>

#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "data/records/shop/ShopEntity.h"
#include "shop/catalogue/ShopData.h"

namespace quillon {

// The schedule is in seconds, `now` and the result in milliseconds: a window from 5000 lasting
// 3600 becomes 5000000 to 8600000.
TimeWindow OfferWindowAt(const VeskShopSpecialItemModel& schedule, double now) {
  const RecurringWindow windows{schedule.StartEpochSeconds, schedule.DurationSeconds, schedule.IntervalSeconds};
  const std::int64_t start = windows.StartAt(now / 1000, RecurringWindow::End::Outside);
  return {start * 1000, (start + schedule.DurationSeconds) * 1000};
}

TiersBought FindTiersBought(const ShopEntity& shop, const OfferTiers& tiers,
                            const Asset<SpecialOfferData>& purchaserOffer) {
  OfferTiers known = tiers;
  // Placed first, so it wins if a tier has the same store id.
  if (purchaserOffer) known.insert(known.begin(), purchaserOffer);

  TiersBought bought;
  for (const ShopEntity::PurchaseItemEntity& purchase : shop.PurchasedItemEntities) {
    if (tiers.empty() || purchase.ID != tiers.front()->ID) continue;
    // Purchases keep the ids of both stores, so this one serves on every device.
    const auto tier = std::ranges::find(known, purchase.AndroidPackageID,
                                        [](const auto& one) { return one->GetValues().AndroidPackageID; });
    if (tier == known.end()) continue;
    const VeskShopSpecialItemModel values = (*tier)->GetValues();
    // The final tier does not raise Highest: after tiers 1 and 2 and a final 3, Highest is still
    // 2.
    if (values.IsFinalTier) return {bought.Highest, tier->Shared()};
    bought.Highest = std::max(bought.Highest, values.Tier);
  }
  return bought;
}

std::shared_ptr<SpecialOfferData> FindTier(const OfferTiers& tiers, std::int32_t tier) {
  const auto found = std::ranges::find(tiers, tier, [](const auto& one) { return one->GetValues().Tier; });
  return found == tiers.end() ? nullptr : found->Shared();
}

/// The remote configuration may keep the bundles from those who had paid before the window began.
static bool IsHiddenFromPurchaser(const ShopEntity& shop, const TimeWindow& window) {
  // One whose first purchase falls inside the running window still sees the bundles. The
  // configuration must exist, which TierOnSale checks beforehand.
  return CurrentShopConfig()->HideTrendyMakeoverFromPurchasers && shop.IsPayer() &&
         shop.FirstPurchaseDate < window.Start;
}

TimeWindow TieredOffer::Window() const { return OfferWindowAt(Tiers.at(0)->GetValues(), Game::CurrentTime()); }

std::shared_ptr<SpecialOfferData> TieredOffer::TierOnSale(FinalTier finalTier) const {
  const Game& game = PlayedGame();
  if (!game.UserEntity || !game.ShopEntity || !CurrentShopConfig()) return nullptr;  // the game is still starting
  const ShopEntity& shop = *game.ShopEntity;
  const TimeWindow window = Window();
  if (!window.Holds(Game::CurrentTime()) || game.UserEntity->Level < Tiers.at(0)->GetValues().Level ||
      shop.IsOfferPurchasedForStartDate(Type, window.Start) || IsHiddenFromPurchaser(shop, window))
    return nullptr;

  const TiersBought bought = FindTiersBought(shop, Tiers, PurchaserOffer);
  if (bought.Final && finalTier == FinalTier::SoldOnce) return nullptr;
  // With nothing bought this is tier 1. A payer who has none of these tiers gets PurchaserOffer in
  // its place, but only if tier 1 exists.
  std::shared_ptr<SpecialOfferData> next = FindTier(Tiers, bought.Highest + 1);
  if (next && bought.Highest == 0 && shop.IsPayer() && PurchaserOffer) next = PurchaserOffer.Shared();
  const auto catalogue = ShopData::Current();
  return next && catalogue && catalogue->IsOnSale(*next) ? next : nullptr;
}

void TieredOffer::CloseWindow() const {
  // The start of the window is the key that TierOnSale looks up, so the next window is open again.
  // Outside a window nothing is recorded.
  if (const TimeWindow window = Window(); window.Holds(Game::CurrentTime()))
    PlayedGame().ShopEntity->AddSpecialOfferPurchaseTime(Type, window.Start);
}

}  // namespace quillon
