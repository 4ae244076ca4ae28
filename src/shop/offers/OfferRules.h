#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/scene/Assets.h"
#include "framework/popups/SpecialOfferPopupLabel.h"
#include "framework/utils/RecurringWindow.h"
#include "shop/catalogue/ShopPackages.h"

namespace quillon {

// The rules of offers that come and go, which their manager, their icons and their views share.

struct ShopEntity;

/// The tiers of one offer. The first also says from which level on, and when, all of them are sold.
using OfferTiers = std::vector<Asset<SpecialOfferData>>;

/// When an offer is sold, in milliseconds since 1970: the window that is open, or else the next. A schedule without a
/// period has only its first, even when that is over.
TimeWindow OfferWindowAt(const VeskShopSpecialItemModel& schedule, double now);

/// How far the player has bought his way through an offer.
struct TiersBought {
  std::int32_t Highest = 0;                 ///< before the final one
  std::shared_ptr<SpecialOfferData> Final;  ///< none unless it was bought
};
/// `purchaserOffer` stands for the first tier with players who had bought something before; it may be none.
TiersBought FindTiersBought(const ShopEntity& shop, const OfferTiers& tiers,
                            const Asset<SpecialOfferData>& purchaserOffer = {});
/// None if there is no such tier.
std::shared_ptr<SpecialOfferData> FindTier(const OfferTiers& tiers, std::int32_t tier);
/// The one behind the highest that was bought; none if there is none, or it can't be granted.
std::shared_ptr<SpecialOfferData> NextTierOnSale(const ShopEntity& shop, const OfferTiers& tiers,
                                                 const TiersBought& bought,
                                                 const Asset<SpecialOfferData>& purchaserOffer);

/// The remote configuration may keep the bundles from those who had paid before the window began.
bool IsHiddenFromPurchaser(const ShopEntity& shop, const TimeWindow& window);

inline SpecialOfferPopupLabel PopupLabelOf(SpecialOfferType type) {
  return SpecialOfferPopupLabel(std::int32_t(type) - 1);
}

}  // namespace quillon
