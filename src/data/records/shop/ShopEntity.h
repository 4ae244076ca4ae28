#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "events/kinds/SpecialOfferType.h"

namespace quillon {

struct RecurringWindow;
struct TimeWindow;

/// What the player has bought and was offered. Whatever changes is saved.
struct ShopEntity {
  struct PurchaseItemEntity {
    std::int32_t ID = 0;
    std::string Name;  ///< nobody reads it
    std::int32_t PriceCent = 0;
    std::string AndroidPackageID;
    std::string IOSPackageID;
    std::int64_t PurchaseTime = 0;  ///< in milliseconds since 1970; nobody reads it

    using Members =
        Fields<Field<&PurchaseItemEntity::ID, "pid">, Field<&PurchaseItemEntity::Name, "nm">,
               Field<&PurchaseItemEntity::PriceCent, "prc">, Field<&PurchaseItemEntity::AndroidPackageID, "api">,
               Field<&PurchaseItemEntity::IOSPackageID, "ios">, Field<&PurchaseItemEntity::PurchaseTime, "pt">>;

    /// The store's name of it on this device.
    const std::string& GetPackageID() const;
  };
  /// A special offer that was bought, and when the window began in which it was.
  struct SpecialOfferPurchaseEntity {
    SpecialOfferType Type{};
    std::int64_t Time = 0;

    using Members =
        Fields<Field<&SpecialOfferPurchaseEntity::Type, "st">, Field<&SpecialOfferPurchaseEntity::Time, "t">>;
    bool operator==(const SpecialOfferPurchaseEntity&) const = default;
  };
  /// The boosters that are offered to a player who has failed. No such offer is made in this game.
  struct SessionBoosterOfferEntity {
    std::int32_t Id = 0;
    std::int32_t Tier = 0;
    std::int64_t Time = 0;
    bool Purchased = false;

    using Members =
        Fields<Field<&SessionBoosterOfferEntity::Id, "id">, Field<&SessionBoosterOfferEntity::Tier, "tr">,
               Field<&SessionBoosterOfferEntity::Time, "te">, Field<&SessionBoosterOfferEntity::Purchased, "p">>;
  };

  /// How far the player is in the chain of one round of the endless treasure. The event sleeps.
  struct EndlessTreasureRound {
    std::int64_t CurrentStartDateMs = 0;
    std::int64_t CurrentEndDateMs = 0;
    std::int32_t Index = 0;
    bool Active = false;  ///< something was taken; not saved, as only such rounds are
    std::vector<EndlessTreasureRound> LeftRounds;

    using Members =
        Fields<Field<&EndlessTreasureRound::CurrentStartDateMs, "csd">, Field<&EndlessTreasureRound::Index, "ei">,
               Field<&EndlessTreasureRound::CurrentEndDateMs, "ced">>;
  };

  std::vector<PurchaseItemEntity> PurchasedItemEntities;
  std::int32_t EndlessTreasureIndex = 0;    ///< how far he is in the round that runs
  std::int64_t EndlessTreasureStartMs = 0;  ///< of the round that the index belongs to; 0 in records of older versions
  std::int64_t EndlessTreasureEndMs = 0;
  std::vector<EndlessTreasureRound> LeftEndlessTreasures;
  std::vector<SpecialOfferPurchaseEntity> SpecialOfferTimes;
  SessionBoosterOfferEntity SessionOffer;
  std::int64_t FirstPurchaseDate = 0;  ///< in milliseconds of the game's clock
  std::int64_t LastSeenLevelWinOfferLevel = 0;

  using Members =
      Fields<Field<&ShopEntity::PurchasedItemEntities, "pie">, Field<&ShopEntity::EndlessTreasureIndex, "ei">,
             Field<&ShopEntity::SpecialOfferTimes, "sot">, Field<&ShopEntity::SessionOffer, "so">,
             Field<&ShopEntity::FirstPurchaseDate, "fpd">, Field<&ShopEntity::LastSeenLevelWinOfferLevel, "lwo">,
             Field<&ShopEntity::EndlessTreasureStartMs, "es">, Field<&ShopEntity::LeftEndlessTreasures, "el">,
             Field<&ShopEntity::EndlessTreasureEndMs, "ee">>;

  /// Nothing yet, saved at once.
  static std::shared_ptr<ShopEntity> FirstRun();

  // Purchases. The two that look for one answer none if there is none.
  void AddPurchase(std::int32_t id, std::string name, std::int32_t priceCent, std::string androidPackageID,
                   std::string iosPackageID);
  bool IsPayer() const { return !PurchasedItemEntities.empty(); }
  const PurchaseItemEntity* GetLargestPurchase() const;
  const PurchaseItemEntity* GetLatestPurchase() const;
  /// All that was paid, in cents.
  std::int32_t GetInAppPurchases() const;

  // Offers.
  /// Its index, whether it is new or not.
  std::int32_t AddSpecialOfferPurchaseTime(SpecialOfferType type, std::int64_t time);
  bool IsOfferPurchasedForStartDate(SpecialOfferType type, std::int64_t time) const;
  void SetEndlessIndex(std::int32_t index);
  /// Puts the chain into the round that runs now, or comes next, and answers when that is.
  TimeWindow EnterEndlessRound(const RecurringWindow& rounds);
  /// The head was bought. It moves on in the round in which it was ordered.
  void MoveEndlessHead(std::int64_t startMs, std::int32_t from, std::int32_t to);
  void SetLevelWinOfferLevel(std::int32_t level);

  // Nothing in this game calls these.
  void RemoveSpecialOfferTimeAtIndex(std::int32_t index);
  void SetSessionBoosterOfferEntity(std::int32_t id, std::int32_t tier, std::int64_t time);
  void SessionBoosterOfferPurchased();
};

}  // namespace quillon
