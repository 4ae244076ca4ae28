/*
 * Works out what a package contains, costs and is called in the store. Nearly everything rests on
 * GetValues, which takes the remote record if there is one and the designed values otherwise. The
 * store id is picked from that result, and the price text uses the id to ask the store's product
 * first, then the saved price, and last falls back on the plain cents.
 */
#include "shop/catalogue/ShopPackages.h"

#include <algorithm>

#include "config/RemoteValues.h"
#include "config/models/VeskBalanceConfig.h"
#include "data/Game.h"
#include "data/assets/MainAssetHolder.h"
#include "engine/Run.h"
#include "engine/core/Text.h"
#include "framework/utils/UtilsGeneral.h"
#include "shop/IAPController.h"

namespace quillon {

// The result is a bare pointer that does not keep the config alive, so use it at once and do not
// store it. It is null while there is no balance config.
const VeskShopConfig* CurrentShopConfig() {
  const auto balance = VeskBalanceConfig::GetBalanceConfig();
  return balance ? balance->ShopConfig.get() : nullptr;
}

const VeskCosmeticConfig* CurrentCosmeticConfig() { return Remote<VeskCosmeticConfig>().get(); }

// Takes the given config, else the current one, else a default one. That last one is static, so
// the reference stays valid and the callers need no null test.
static const VeskShopConfig& OrCurrent(const VeskShopConfig* config) {
  static const VeskShopConfig silent;
  if (!config) config = CurrentShopConfig();
  return config ? *config : silent;
}

// Values.

VeskShopItemModel ShopBasePackage::GetValues(const VeskShopConfig* config) const {
  // The typed versions return richer models, and here only their common base part is kept. Tile
  // sets read the cosmetic config, which is why the shop config is not passed to them.
  if (const auto* bundle = As<ShopBundlePackage>()) return bundle->GetValues(config);
  if (const auto* coins = As<ShopCoinPackage>()) return coins->GetValues(config);
  if (const auto* tier = As<SpecialOfferData>()) return tier->GetValues(config);
  if (const auto* tileSet = As<ShopTileSetPackage>()) return tileSet->GetValues();
  const VeskShopItemModel* remote = OrCurrent(config).GetBasePackage(ID);
  return remote ? *remote : DesignedValues();
}

VeskShopCoinItemModel ShopCoinPackage::GetValues(const VeskShopConfig* config) const {
  // A remote record replaces the designed values as a whole; single fields are not mixed.
  if (const auto* remote = OrCurrent(config).GetCoinPackage(ID)) return *remote;
  return {DesignedValues(), CoinAmount};
}

VeskShopBundleItemModel ShopBundlePackage::GetValues(const VeskShopConfig* config) const {
  if (const auto* remote = OrCurrent(config).GetBundlePackage(ID)) return *remote;
  // The inner braces build the nested base models: item values, then coins, then what a bundle
  // adds.
  return {{DesignedValues(), CoinAmount}, HasBadge, IsSpecialOffer, BadgeText, BundleBoosterItemsExtra};
}

const VeskShopSpecialItemModel* SpecialOfferData::RemoteRecord(const VeskShopConfig& config) const {
  // An offer without tiers, Tier 0, is looked up by ID alone; tier 2 needs a record that matches
  // both ID and 2.
  return Tier < 1 ? config.GetSpecialPackage(ID) : config.GetSpecialPackage(ID, Tier);
}

VeskShopSpecialItemModel SpecialOfferData::GetValues(const VeskShopConfig* config) const {
  if (const auto* remote = RemoteRecord(OrCurrent(config))) return *remote;
  // These values are matched by position, so their order must follow the model. Two swapped
  // numbers could still compile and sell the wrong amounts.
  return {DesignedValues(),
          Level,
          Tier,
          SpecialOfferType,
          CoinAmount,
          GameplayBoosterAmount,
          StartEpochSeconds,
          IntervalSeconds,
          DurationSeconds,
          UnlimitedLifeSeconds,
          UnlimitedJokerSeconds,
          UnlimitedVacuumSeconds,
          UnlimitedPlusOneSeconds,
          IsFinalTier,
          RefillLife,
          BadgeText};
}

VeskShopItemModel ShopTileSetPackage::GetValues(const VeskCosmeticConfig* config) const {
  if (!config) config = CurrentCosmeticConfig();
  if (!config) return DesignedValues();
  const auto remote =
      std::ranges::find(config->ShopCosmeticPackages, TileSetIndex, &VeskCosmeticItemModel::TileSetIndex);
  if (remote == config->ShopCosmeticPackages.end()) return DesignedValues();
  return *remote;
}

VeskShopBundleItemModel ShopPiggyBankPackage::GetValues(const VeskShopConfig* config) const {
  if (const auto* remote = OrCurrent(config).GetBundlePackage(ID)) return *remote;
  // The designed piggy bank package states no coins and no boosters.
  return {{DesignedValues(), 0}, false, false, BadgeText, {}};
}

std::string ShopBasePackage::GetPlatformBasedPackageID(const VeskShopConfig* config) const {
  const VeskShopItemModel values = GetValues(config);
  // The editor uses the Android id, and every other platform that is not Android the iOS one.
  return UtilsGeneral::IsDeviceEditor() || UtilsGeneral::IsDeviceAndroid() ? values.AndroidPackageID
                                                                           : values.IOSPackageID;
}

std::int32_t ShopBasePackage::GetPriority(const VeskShopConfig* config) const {
  // Unlike GetValues, this does not turn to the current config: without an argument the priority
  // is 0.
  if (!config) return 0;
  const VeskShopItemModel* remote = config->GetBundlePackage(ID);
  // For a special offer the bundle record is dropped in favour of that of its tier, even if the
  // tier has none.
  if (const auto* tier = As<SpecialOfferData>()) remote = tier->RemoteRecord(*config);
  return remote ? remote->Priority : 0;
}

ShopBasePackage::LocalizationKeys ShopBasePackage::GetLocalizationKeys() const {
  const auto assets = MainAssetHolder::GetMainAssetHolder();
  const char* game = assets && assets->GetGameName() == GameName::Brastow ? "_brastow" : "";
  // With ID 7 the keys are key_shop_offer7 and key_shop_badge7, and for Brastow each ends in
  // _brastow.
  auto keyOf = [&](const char* part) { return JoinText("key_shop_", part, ID, game); };
  return {keyOf("offer"), keyOf("badge")};
}

// Prices.

std::string ShopBasePackage::GetPurchasePrice() const {
  const IAPController* controller = IAPController::Instance();
  const Product* product = controller ? controller->GetProductWithId(GetPlatformBasedPackageID()) : nullptr;
  // A product whose price text is blank is treated like a missing one, so a button does not end up
  // without a price.
  return product && !IsBlank(product->PriceText) ? product->PriceText : GetLocallySavedPriceText(controller);
}

std::string ShopBasePackage::GetLocallySavedPriceText(const IAPController* controller) const {
  const std::string saved =
      controller ? controller->GetIapPackageEntity().GetLocalPriceWithId(GetPlatformBasedPackageID()) : "";
  return saved.empty() ? GetEmptyPriceText() : saved;
}

std::string ShopBasePackage::GetEmptyPriceText() const {
  const std::int32_t cents = GetValues().PriceCent;
  const std::string point(1, Run::Current().Platform().DecimalPoint);
  // The two decimals are taken digit by digit to keep zeros: 1299 gives 12, 9 and 9, while 5 gives
  // 0, 0 and 5, shown as $ 0.05 where the platform uses a point.
  return JoinText("$ ", cents / 100, point, cents / 10 % 10, cents % 10);
}

std::string ShopBasePackage::AnalyticsPriceString() const {
  // The local part is the text the player sees, the global part whole cents, so 199 and not 1.99.
  return JoinText(R"({"local":")", GetPurchasePrice(), R"(","global":")", GetValues().PriceCent, R"("})");
}

}  // namespace quillon
