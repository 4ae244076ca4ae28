#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "shop/catalogue/ShopData.h"

namespace quillon {

// What the shop shows to whom, and in which order.

struct ShopEntity;

/// What matters of the one who looks.
struct Customer {
  const ShopEntity& Purchases;
  bool IsInPopup = false;
  bool OwnsNoAds = false;
  bool CanBuyGoldPass = false;
  bool CanOpenPiggyBank = false;
  std::vector<std::shared_ptr<SpecialOfferData>> RunningOffers;  ///< of each the tier that is on sale
  std::optional<std::int32_t> CoinsMissing;                      ///< if he has come because he had too few
};

/// A package with its place in the shop's list.
struct ShopItem {
  ShopData::Package Package;
  std::int32_t Priority = 0;
};

/// From top to bottom. `config` may be none.
std::vector<ShopItem> Assortment(const ShopData& catalogue, const VeskShopConfig* config, const Customer& customer);

}  // namespace quillon
