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

/// A bundle of several tiers, which is sold in recurring windows: one tier in each, and the next in the next.
struct TieredOffer {
  SpecialOfferType Type{};
  OfferTiers Tiers;
  Asset<SpecialOfferData> PurchaserOffer;  ///< the first tier, for those who had bought something before; may be none

  /// The one that is open, or else the next.
  TimeWindow Window() const;
  enum class FinalTier : bool { SoldAgain, SoldOnce };
  /// What the player can buy at this moment. None outside its windows, below its level, once he has bought a tier in
  /// this window, and when none is left.
  std::shared_ptr<SpecialOfferData> TierOnSale(FinalTier finalTier) const;
  /// A tier was bought, so nothing more is sold in the window that is open, if one is.
  void CloseWindow() const;
};

inline SpecialOfferPopupLabel PopupLabelOf(SpecialOfferType type) {
  return SpecialOfferPopupLabel(std::int32_t(type) - 1);
}

}  // namespace quillon
