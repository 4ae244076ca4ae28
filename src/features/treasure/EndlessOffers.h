#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "config/models/rewards/RewardOfferData.h"
#include "features/checkpoints/Prize.h"

namespace quillon {

struct ShopBasePackage;

/// An offer, as it goes to the store with its purchase.
struct EndlessTreasureOfferData : RewardOfferData {};

/// One thing on an offer's card.
struct OfferItem {
  quillon::Prize Prize;
  std::int32_t Sorting = 0;  ///< its cell
  bool Chest = false;
};

/// The rules of the endless treasure's chain: a list of offers that goes round and round, of which only the head can
/// be taken. The event sleeps.
struct EndlessOffers {
  using List = std::vector<RewardOfferData>;

  static bool IsFree(const RewardOfferData& offer) { return offer.ProductId == RewardOfferData::Free; }
  /// None for a free one, and for one that the shop doesn't know.
  static std::shared_ptr<ShopBasePackage> PackageOf(const RewardOfferData& offer);
  /// Without those that could never be taken, and so would hold up all others. None if nothing of it is sold: free
  /// offers alone would go round without end.
  static List Obtainable(List offers);
  /// So many places behind the head. The list must not be empty.
  static const RewardOfferData& At(const List& offers, std::size_t cell);
  /// Where the head is once it was taken.
  static std::int32_t NextHead(const List& offers);

  /// Coins, boosters for in a level, for before one, and for a time. Other currencies aren't given here.
  static std::vector<OfferItem> ItemsOf(const RewardOfferData& offer);
  static Prizes PrizesIn(const RewardOfferData& offer);

  // A package of the endless treasure has no goods of its own. The head that it is bought for is noted on the disk, so
  // that a purchase that arrives after a restart is still paid.
  static void NotePurchase(const std::string& productId, const List& offers, const std::string& trigger);
  static bool IsNoted(const std::string& productId);
  /// For the store's flow, once a transaction: gives the prizes, and tells them. The head moves on with it. A card that
  /// is there lets them fly.
  static Prizes GrantPurchase(const std::string& productId, Arrival arrival);
};

}  // namespace quillon
