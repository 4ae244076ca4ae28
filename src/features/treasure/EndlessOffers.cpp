/*
 * Keeps the rules of an endless chain of offers: which can be had, which is next, what they give
 * and how a bought one is paid. Places are counted from the head index in ShopEntity and wrap at
 * the end of the list. A purchase takes two steps: NotePurchase writes the head offer to the
 * preferences, and GrantPurchase reads it back by product id, gives the prizes and moves the head.
 */
#include "features/treasure/EndlessOffers.h"

#include <algorithm>

#include "data/Game.h"
#include "data/records/shop/ShopEntity.h"
#include "engine/Run.h"
#include "engine/core/json/Json.h"
#include "engine/system/Preferences.h"
#include "events/kinds/CurrencyType.h"
#include "framework/core/LogManager.h"
#include "rewards/WaitingRewards.h"
#include "rewards/flights/Landing.h"
#include "shop/catalogue/ShopData.h"

namespace quillon {

std::shared_ptr<ShopBasePackage> EndlessOffers::PackageOf(const RewardOfferData& offer) {
  for (const auto& package : ShopData::Current()->EndlessOfferPackages) {
    if (std::to_string(package->ID) == offer.ProductId) return package.Shared();
  }
  return nullptr;
}

// Of a free, a sold and an unsold offer the first two stay. If what is left is all free, or
// nothing is left, the result is empty, and callers take that as nothing to show.
EndlessOffers::List EndlessOffers::Obtainable(List offers) {
  std::erase_if(offers, [](const RewardOfferData& offer) {
    const auto package = IsFree(offer) ? nullptr : PackageOf(offer);
    return !IsFree(offer) && !(package && ShopData::Current()->IsOnSale(*package));
  });
  return std::ranges::all_of(offers, IsFree) ? List() : offers;
}

// With 5 offers and the head at 4, 3 places on is (4 + 3) % 5 = 2. A negative index counts as 0,
// and one beyond a list that became shorter still lands inside it. An empty list would divide by
// zero.
static std::size_t IndexBehindHead(const EndlessOffers::List& offers, std::size_t places) {
  const ShopEntity& shop = *PlayedGame().ShopEntity;
  return (std::size_t(std::max(0, shop.EndlessTreasureIndex)) + places) % offers.size();
}

const RewardOfferData& EndlessOffers::At(const List& offers, std::size_t cell) {
  return offers[IndexBehindHead(offers, cell)];
}

std::int32_t EndlessOffers::NextHead(const List& offers) { return std::int32_t(IndexBehindHead(offers, 1)); }

std::vector<OfferItem> EndlessOffers::ItemsOf(const RewardOfferData& offer) {
  std::vector<OfferItem> items;
  auto add = [&](const auto& lines) {
    for (const auto& [type, amount, sorting, isInChest] : lines) {
      const RewardKind kind = type;
      // Cards and payment both go through this list, so a kind dropped here is neither shown nor
      // given.
      const bool isGiven = kind == RewardKind(CurrencyType::Coin) || BoosterSpriteOf(kind);
      if (isGiven) items.push_back({{kind, amount}, sorting, isInChest});
    }
  };
  add(offer.Currencies);
  add(offer.GameplayBoosters);
  add(offer.PreBoosters);
  add(offer.TimedBoosters);
  return items;
}

Prizes EndlessOffers::PrizesIn(const RewardOfferData& offer) {
  Prizes prizes;
  for (const OfferItem& item : ItemsOf(offer)) prizes.push_back(item.Prize);
  return prizes;
}

namespace {

// Holds the whole offer and not just its id, so the prizes paid are those that were at the head
// when it was ordered, even if the list has changed since.
struct OfferOnOrder {
  RewardOfferData Offer;
  std::string Trigger;
  // Where the head of the chain was, and where it goes.
  std::int32_t Head = 0, NextHead = 0;
  std::int64_t RoundMs = 0;
  using Members =
      Fields<Field<&OfferOnOrder::Offer, "o">, Field<&OfferOnOrder::Trigger, "t">, Field<&OfferOnOrder::Head, "h">,
             Field<&OfferOnOrder::NextHead, "n">, Field<&OfferOnOrder::RoundMs, "r">>;

  // One note for a product: ordering the same product again overwrites the earlier one.
  static std::string KeyOf(const std::string& productId) { return "endless_offer_" + productId; }
};

}  // namespace

void EndlessOffers::NotePurchase(const std::string& productId, const List& offers, const std::string& trigger) {
  const ShopEntity& shop = *PlayedGame().ShopEntity;
  const OfferOnOrder order{At(offers, 0), trigger, shop.EndlessTreasureIndex, NextHead(offers),
                           shop.EndlessTreasureStartMs};
  Preferences& preferences = Run::Current().Preferences();
  preferences.SetString(OfferOnOrder::KeyOf(productId), ToJson(order));
  // Written at once, so that the note is on the disk before the store is asked.
  preferences.WriteNow();
}

static std::optional<OfferOnOrder> FindOrder(const std::string& productId) {
  const std::string order = Run::Current().Preferences().GetString(OfferOnOrder::KeyOf(productId));
  return order.empty() ? std::nullopt : FromJson<OfferOnOrder>(order, {.Source = "an order"});
}

bool EndlessOffers::IsNoted(const std::string& productId) { return FindOrder(productId).has_value(); }

// The note stays after it is paid, so a second call for the same transaction would pay again.
Prizes EndlessOffers::GrantPurchase(const std::string& productId, Arrival arrival) {
  const auto order = FindOrder(productId);
  if (!order) {
    LogManager::LogWarning("No offer of the endless treasure was ordered with ", productId);
    return {};
  }
  const Prizes prizes = PrizesIn(order->Offer);
  GrantPrizes(prizes, order->Trigger, arrival);
  // Uses the noted round and places instead of the present ones, as the head or the round may have
  // changed while the store was busy.
  PlayedGame().ShopEntity->MoveEndlessHead(order->RoundMs, order->Head, order->NextHead);
  return prizes;
}

}  // namespace quillon
