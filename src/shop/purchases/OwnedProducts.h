#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace quillon {

class Store;

/// What is bought once and kept: no ads, and tile sets. The store remembers it when the game has forgotten. Bringing it
/// back is no purchase: nobody is thanked, and no transaction is noted.
struct OwnedProducts {
  static constexpr std::string_view ProductIdSuperDeal = "bundle_ads_2000_5.99";
  static constexpr std::string_view ProductIdNoAds = "remove_ads";
  /// That of the game which is running.
  static std::string_view GetNoAdsId();

  /// The plain product, or the super deal.
  static bool IsNoAdsProduct(std::string_view productId);
  static std::optional<std::int32_t> TryGetTileSetIndex(std::string_view productId);
  static bool IsNonConsumable(std::string_view productId) {
    return IsNoAdsProduct(productId) || TryGetTileSetIndex(productId);
  }

  /// Gives the player all that the store has a receipt for.
  static void ApplyReceipts(const Store& store);
  /// As soon as there is a player. `source` is for the log.
  static void RestoreOwnedProductIfApplicable(const std::string& productId, const std::string& source);
  /// Asks the store what the player owns, where the platform knows this.
  static void RefetchOwnedPurchases(Store& store, const std::string& reason);
};

}  // namespace quillon
