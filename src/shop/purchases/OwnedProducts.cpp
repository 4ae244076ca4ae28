/*
 * Recognises what is bought once, the end of ads and tile sets, and gives it back to a player
 * whose record lacks it. Ids come in two ways: ApplyReceipts walks the products that carry a
 * receipt and grants at once, while RefetchOwnedPurchases asks the store and passes each id on to
 * wait for the player's record. Both use the same two id tests and end in ProcessNoAdsPurchase or
 * AddOwnedTileSet.
 */
#include "shop/purchases/OwnedProducts.h"

#include "data/Game.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/UserEntity.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "framework/utils/UtilsGeneral.h"
#include "outside/Store.h"
#include "shop/catalogue/ShopData.h"
#include "shop/purchases/Grants.h"

namespace quillon {

std::string_view OwnedProducts::GetNoAdsId() {
  const auto assets = MainAssetHolder::GetMainAssetHolder();
  return assets && assets->GetGameName() == GameName::Brastow ? "com.brastow.game.no_ads" : ProductIdNoAds;
}

// Without a catalogue the answer is false even for the fixed ids, so the catalogue has to be there
// before receipts or orders are looked at.
bool OwnedProducts::IsNoAdsProduct(std::string_view productId) {
  const auto catalogue = ShopData::Current();
  if (!catalogue) return false;
  auto isSoldAs = [&](const ShopData::Package& package) {
    return package && package->GetPlatformBasedPackageID() == productId;
  };
  return productId == GetNoAdsId() || productId == ProductIdSuperDeal ||
         isSoldAs(catalogue->ShopNoAdsPackage.Shared()) ||
         isSoldAs(catalogue->FirstOfferOf(SpecialOfferType::SuperDeal));
}

std::optional<std::int32_t> OwnedProducts::TryGetTileSetIndex(std::string_view productId) {
  const auto catalogue = ShopData::Current();
  if (!catalogue) return std::nullopt;
  // Not those of the remote configuration: it names only what is on sale today.
  for (const Asset<ShopTileSetPackage>& set : catalogue->TileSetPackages) {
    if (set && set->GetPlatformBasedPackageID() == productId) return set->TileSetIndex;
  }
  return std::nullopt;
}

void OwnedProducts::ApplyReceipts(const Store& store) {
  for (const Product& product : store.Products()) {
    if (!product.HasReceipt) continue;
    // Run through Attempt so that a failure here doesn't keep the remaining products from being
    // restored.
    if (IsNoAdsProduct(product.Id)) Attempt(ScreenFailed, ProcessNoAdsPurchase);
    if (const auto index = TryGetTileSetIndex(product.Id)) AddOwnedTileSet(*index);
  }
}

// The strings are taken by value because the coroutine may still be waiting after the caller's own
// strings are gone.
static Task<> RestoreWhenLoaded(std::string id, std::string source) {
  co_await Until([] { return Game::Instance() && Game::Instance()->UserEntity; });
  if (OwnedProducts::IsNoAdsProduct(id)) {
    // The same id may arrive again with a later fetch; a player who already has no ads is left
    // alone, and nothing is logged.
    if (PlayedGame().UserEntity->NoAdsPurchased) co_return;
    ProcessNoAdsPurchase();
    // AddOwnedTileSet is false for a set the player already had, so the log names just those that
    // really came back.
    LogManager::Log("IAPController NoAds restored from ", source, ": ", id);
  } else if (const auto index = OwnedProducts::TryGetTileSetIndex(id); index && AddOwnedTileSet(*index)) {
    LogManager::Log("IAPController tile set ", *index, " restored from ", source, ": ", id);
  }
}

void OwnedProducts::RestoreOwnedProductIfApplicable(const std::string& productId, const std::string& source) {
  if (!productId.empty()) RestoreWhenLoaded(productId, source).Under(MorvelBase::CancellationToken());
}

static void RestoreOrders(const std::vector<StoreOrder>& orders, std::string_view kind) {
  for (const StoreOrder& order : orders) {
    for (const std::string& id : order.ProductIds) {
      LogManager::Log("IAPController owned purchase ", id, " tx=", order.TransactionId, " as ", kind);
      OwnedProducts::RestoreOwnedProductIfApplicable(id, "fetched purchases");
    }
  }
}

void OwnedProducts::RefetchOwnedPurchases(Store& store, const std::string& reason) {
  if (!UtilsGeneral::IsDeviceAndroid()) return;
  auto fetched = [](const OwnedPurchases& owned) {
    LogManager::Log("IAPController purchases fetched. confirmed=", owned.Confirmed.size(),
                    " pending=", owned.Pending.size(), " deferred=", owned.Deferred.size());
    // Deferred orders are counted in the log above but give nothing here.
    RestoreOrders(owned.Confirmed, "ConfirmedOrder");
    RestoreOrders(owned.Pending, "PendingOrder");
  };
  auto failed = [](const StoreFailure& failure) {
    LogManager::LogWarning("IAPController purchases fetch failed: ", failure.Reason, " ", failure.Message);
  };
  // Two kinds of failure are handled: one thrown while asking ends in Attempt's warning, and one
  // the store reports goes to the second callback.
  if (Attempt("IAPController FetchPurchases failed: ", [&] { store.FetchOwned(fetched, failed); }))
    LogManager::Log("IAPController FetchPurchases requested: ", reason);
}

}  // namespace quillon
