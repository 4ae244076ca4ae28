/*
 * Notes what the player buys and is offered, and saves the shop's record when it changes.
 * Purchases and special offers are lists to which new entries are appended. The endless treasure
 * lies in loose fields: EnterEndlessRound packs them into a round for the shared round functions
 * and writes the result back, and MoveEndlessHead moves the head on in the round that the order
 * belongs to.
 */
#include "data/records/shop/ShopEntity.h"

#include <algorithm>

#include "data/Game.h"
#include "data/records/Amount.h"
#include "data/records/EventRounds.h"
#include "framework/utils/UtilsDate.h"
#include "framework/utils/UtilsGeneral.h"

namespace quillon {

const std::string& ShopEntity::PurchaseItemEntity::GetPackageID() const {
  return UtilsGeneral::IsDeviceIOS() ? IOSPackageID : AndroidPackageID;
}

std::shared_ptr<ShopEntity> ShopEntity::FirstRun() {
  auto shop = std::make_shared<ShopEntity>();
  SaveManager::SaveShopEntity(shop);
  return shop;
}

// Purchases.

void ShopEntity::AddPurchase(std::int32_t id, std::string name, std::int32_t priceCent, std::string androidPackageID,
                             std::string iosPackageID) {
  // Has to come before the push, after which IsPayer is true.
  if (!IsPayer()) FirstPurchaseDate = std::int64_t(Game::CurrentTime());
  PurchasedItemEntities.push_back({id, std::move(name), priceCent, std::move(androidPackageID), std::move(iosPackageID),
                                   UtilsDate::CurrentMillisecondUtc()});
  SaveManager::SaveShopEntity();
}

const ShopEntity::PurchaseItemEntity* ShopEntity::GetLargestPurchase() const {
  // Of equal prices the first bought is taken. The pointer lasts only until the next purchase is
  // added.
  auto largest = std::ranges::max_element(PurchasedItemEntities, {}, &PurchaseItemEntity::PriceCent);
  return largest == PurchasedItemEntities.end() ? nullptr : &*largest;
}

const ShopEntity::PurchaseItemEntity* ShopEntity::GetLatestPurchase() const {
  return IsPayer() ? &PurchasedItemEntities.back() : nullptr;
}

std::int32_t ShopEntity::GetInAppPurchases() const {
  std::int32_t cents = 0;
  for (const PurchaseItemEntity& item : PurchasedItemEntities) cents = ChangedAmount(cents, item.PriceCent);
  return cents;
}

// Offers.

std::int32_t ShopEntity::AddSpecialOfferPurchaseTime(SpecialOfferType type, std::int64_t time) {
  auto known = std::ranges::find(SpecialOfferTimes, SpecialOfferPurchaseEntity{type, time});
  // For a new offer find gives the end, and so the index that it is about to get: 3 if there are 3
  // already. It is taken before push_back can move the list.
  const auto index = std::int32_t(known - SpecialOfferTimes.begin());
  if (known == SpecialOfferTimes.end()) {
    SpecialOfferTimes.push_back({type, time});
    SaveManager::SaveShopEntity();
  }
  return index;
}

void ShopEntity::RemoveSpecialOfferTimeAtIndex(std::int32_t index) {
  if (index < 0 || index >= std::int32_t(SpecialOfferTimes.size())) return;
  // Later entries move down by one, so indexes handed out before no longer fit them.
  SpecialOfferTimes.erase(SpecialOfferTimes.begin() + index);
  SaveManager::SaveShopEntity();
}

bool ShopEntity::IsOfferPurchasedForStartDate(SpecialOfferType type, std::int64_t time) const {
  return std::ranges::find(SpecialOfferTimes, SpecialOfferPurchaseEntity{type, time}) != SpecialOfferTimes.end();
}

void ShopEntity::SetEndlessIndex(std::int32_t index) {
  if (std::exchange(EndlessTreasureIndex, index) != index) SaveManager::SaveShopEntity();
}

TimeWindow ShopEntity::EnterEndlessRound(const RecurringWindow& rounds) {
  // The left rounds are moved out here and put back only near the end, so a return in between
  // would lose them.
  EndlessTreasureRound round{EndlessTreasureStartMs, EndlessTreasureEndMs, EndlessTreasureIndex,
                             /*Active=*/EndlessTreasureIndex != 0, std::move(LeftEndlessTreasures)};
  const TimeWindow next = RoundAt(Game::CurrentTime(), rounds, RecurringWindow::End::Outside, round);
  const bool isChanged = next != TimeWindow{EndlessTreasureStartMs, EndlessTreasureEndMs};
  // Older versions didn't note the round, but only when they ran last.
  const bool isOurs = EndlessTreasureStartMs == 0 && PlayedGame().LastKnownGameTimeAtStartupUtc >= next.Start;
  // ChangeRound is asked only if the start differs and the index isn't known to belong to the new
  // round; where it answers false, the chain begins at 0.
  if (next.Start != EndlessTreasureStartMs && !isOurs && !ChangeRound(round, next.Start)) round.Index = 0;
  EndlessTreasureStartMs = next.Start;
  EndlessTreasureEndMs = next.End;
  EndlessTreasureIndex = round.Index;
  LeftEndlessTreasures = std::move(round.LeftRounds);
  if (isChanged) SaveManager::SaveShopEntity();
  return next;
}

void ShopEntity::MoveEndlessHead(std::int64_t startMs, std::int32_t from, std::int32_t to) {
  // The check of from keeps an order from counting twice: once it has taken the head from 2 to 3,
  // the same order finds no 2 there.
  if (startMs == EndlessTreasureStartMs && EndlessTreasureIndex == from) return SetEndlessIndex(to);
  for (EndlessTreasureRound& left : LeftEndlessTreasures) {
    if (left.CurrentStartDateMs == startMs && left.Index == from) left.Index = to;
  }
  SaveManager::SaveShopEntity();
}

void ShopEntity::SetSessionBoosterOfferEntity(std::int32_t id, std::int32_t tier, std::int64_t time) {
  // Replaces the whole offer, so Purchased is false again.
  SessionOffer = {.Id = id, .Tier = tier, .Time = time};
  SaveManager::SaveShopEntity();
}

void ShopEntity::SessionBoosterOfferPurchased() {
  SessionOffer.Purchased = true;
  SaveManager::SaveShopEntity();
}

void ShopEntity::SetLevelWinOfferLevel(std::int32_t level) {
  LastSeenLevelWinOfferLevel = level;
  SaveManager::SaveShopEntity();
}

}  // namespace quillon
