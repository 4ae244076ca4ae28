/*
 * Messages that follow a purchase from the tap on a package to its result, with the loading popup
 * between, and that tell of changes to the tiles' faces. The season pass and popup flags stand in
 * both the click and the result, so a receiver of the result needn't remember the click.
 */
#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "events/EventPayload.h"

namespace quillon {

enum class SpecialOfferType : std::int32_t;
struct EndlessTreasureOfferData;
struct TileData;

/// Purchases, from the tap to the result.
struct ShopEvents {
  struct ShopConnectionInitialized {};
  /// Nobody reads `IsInsideShopPopup`, `IsEndless`, `IsMeta` and `EndlessTreasureOfferData`.
  struct PurchasePackageClick {
    std::string RequestedPackageID;
    bool IsSeasonPass = false;
    bool IsInsideShopPopup = false;
    bool IsEndless = false;
    bool IsPopup = false;
    bool ForcePopup = false;
    bool IsMeta = false;
    std::shared_ptr<quillon::EndlessTreasureOfferData> EndlessTreasureOfferData;
  };
  struct PurchaseResult {
    std::string PackageID;
    std::string TransactionID;
    bool IsPopup = false;
    bool ForcePopup = false;
    bool IsSuccess = false;
    bool IsNoAds = false;
    bool IsSeasonPass = false;
    // An amount is known by its place alone, so the 0 must stay to keep boosters third. Look for
    // an empty list before taking an entry.
    EventList<std::int32_t> AmountList;  ///< coins, 0, boosters, minutes; none after a failure
    bool ShowResultPopup = false;
    // `Empty`, which is 0, unless the raiser names an offer.
    quillon::SpecialOfferType SpecialOfferType{};
  };
  struct RestorePurchaseClick {};
  struct TriggerLoadingPopup {};
  struct DismissLoadingPopup {};
  struct OpenSeasonPassPurchaseSuccessPopup {
    std::string TransactionID;
  };
  struct ToggleShopPopup {
    bool Hide = false;
  };

  // Faces for the tiles.
  struct TileSetPurchased {
    std::int32_t Index = 0;
  };
  struct TileSetChanged {
    std::int32_t TileSetIndex = 0;
    std::int32_t PreviousIndex = 0;
    std::shared_ptr<quillon::TileData> TileData;
  };
};

}  // namespace quillon
