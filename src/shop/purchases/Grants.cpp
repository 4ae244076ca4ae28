/*
 * Turns a bought package into changes of the player's records. NoteOrder keeps the values a
 * package had when it was ordered, and ProcessIAPExtraData later gives the goods by that note, or
 * by today's values without one. A Grant books the goods, lines them up to fly if a thank-you
 * popup is shown at home, and counts them for analytics. The note is deleted last, after the
 * saves. Piggy bank coins are only counted by the Grant; PayOutPiggyBank moves them to the player.
 */
#include "shop/purchases/Grants.h"

#include <array>

#include "app/CombinedSceneController.h"
#include "config/models/events/VeskSeasonPassConfig.h"
#include "config/models/shop/VeskPiggyBankConfig.h"
#include "data/Game.h"
#include "data/persistence/SaveManager.h"
#include "data/records/BoosterEntity.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/TimedBoosterEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/shop/ActiveSeason.h"
#include "data/records/shop/SeasonPassEntity.h"
#include "data/records/shop/ShopEntity.h"
#include "engine/Run.h"
#include "engine/core/Text.h"
#include "engine/core/json/Json.h"
#include "engine/system/Preferences.h"
#include "events/FirebaseEvents.h"
#include "events/ShopEvents.h"
#include "events/kinds/GameScreenType.h"
#include "features/treasure/EndlessOffers.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/RewardMechanicController.h"
#include "services/MediationSDKController.h"
#include "shop/catalogue/ShopPackages.h"

namespace quillon {

// Logs a standard exception and turns it into false, so that the caller can go on with its next
// step. What the step did before it threw stays done, and anything not derived from std::exception
// still gets through.
bool Attempt(std::string_view warning, const std::function<void()>& step) {
  try {
    step();
    return true;
  } catch (const std::exception& failure) {
    LogManager::LogWarning(warning, failure.what());
    return false;
  }
}

std::string ShopTriggerOfScreen() {
  const GameScreenType screen = *CombinedSceneController::CurrentScreen;
  const bool isLevel = screen == GameScreenType::Gameplay || screen == GameScreenType::DailyChallenge;
  return JoinText(TriggerPrefix::Shop, isLevel ? "_gameplay" : "_meta");
}

// One key per product, so a new order of the same product replaces the note of the one before.
static std::string KeyOfOrder(const ShopBasePackage& package) {
  return "shop_order_" + package.GetPlatformBasedPackageID();
}

void NoteOrder(const ShopBasePackage& package) {
  // The note has the shape of a small shop config with this one package in it, so GetValues can
  // read it in place of the real config. The base values are always in it, and the lists below add
  // those of the package's own kind.
  VeskShopConfig order{.ShopBasePackages = {package.GetValues()}};
  if (const auto* coins = package.As<ShopCoinPackage>()) order.ShopCoinPackages = {coins->GetValues()};
  if (const auto* bundle = package.As<ShopBundlePackage>()) order.ShopBundlePackages = {bundle->GetValues()};
  if (const auto* tier = package.As<SpecialOfferData>()) order.ShopSpecialPackages = {tier->GetValues()};
  Run::Current().Preferences().SetString(KeyOfOrder(package), ToJson(order));
  Run::Current().Preferences().Flush();
}

std::optional<VeskShopConfig> FindOrder(const ShopBasePackage& package) {
  const std::string order = Run::Current().Preferences().GetString(KeyOfOrder(package));
  if (order.empty()) return std::nullopt;  // it was made by a version that noted none
  return FromJson<VeskShopConfig>(order, {.Source = "an order"});
}

namespace {

/// The goods of one purchase on their way into the records. Screens hear of each change as it happens, so each is an
/// attempt of its own.
class Grant {
 public:
  // The order is borrowed, not copied, so it has to outlive the Grant. Goods fly only if both
  // hold: the player is at home and the result popup is shown.
  Grant(Game& game, const std::string& productId, const VeskShopConfig* order, GrantShowing showing)
      : game_(game),
        order_(order),
        rewards_(*game.RewardAnimationController),
        trigger_(JoinText(TriggerPrefix::Purchase, "_", productId)),
        willFly_(MorvelBase::IsMeta() && showing.ShowResultPopup) {}

  void Give(const ShopCoinPackage& package) { AddCoins(package.GetValues(order_).CoinAmount); }

  void Give(const ShopBundlePackage& package) {
    const VeskShopBundleItemModel values = package.GetValues(order_);
    AddCoins(values.CoinAmount);
    for (const BundleBoosterExtra& line : values.BundleBoosterItemsExtra) {
      // The flags are asked in this order, so a line marked as both pre-booster and timed counts
      // as a pre-booster. A pre-booster is booked but has no place in the analytics list.
      if (line.IsPreBooster) {
        if (willFly_) rewards_.AddBoosterToWaitingAnimationList(line.PreBoosterType, line.Amount);
        Book([&] { game_.BoosterEntity->ChangePreBooster(line.PreBoosterType, line.Amount, {.Trigger = trigger_}); });
      } else if (line.IsTimedBooster) {
        AddTime(line.TimedBoosterType, line.DurationMs);
      } else {
        if (willFly_) rewards_.AddBoosterToWaitingAnimationList(line.GameplayBoosterType, line.Amount);
        AddBoosters(line.GameplayBoosterType, line.Amount);
      }
    }
  }

  void Give(const SpecialOfferData& tier) {
    const VeskShopSpecialItemModel values = tier.GetValues(order_);
    // A super deal ends here with no ads and its coins; boosters and times in its values aren't
    // given.
    if (tier.SpecialOfferType == SpecialOfferType::SuperDeal) {
      Book(ProcessNoAdsPurchase);
      return AddCoins(values.CoinAmount);
    }

    AddCoins(values.CoinAmount);
    if (const std::int32_t each = values.GameplayBoosterAmount; each > 0) {
      using enum GameplayBoosterType;
      // Each of the four kinds gets the full amount: with 3, the player receives 12 boosters.
      // Revert is booked and counted like the others but doesn't fly.
      for (GameplayBoosterType type : {Hint, Revert, Undo, Shuffle}) {
        AddBoosters(type, each);
        if (willFly_ && type != Revert) rewards_.AddBoosterToWaitingAnimationList(type, each);
      }
    }
    // The values are in seconds and AddTime takes milliseconds. A time of 0 is skipped there, so a
    // tier needs no check for what it lacks.
    AddTime(TimedBoosterType::UnlimitedLife, values.UnlimitedLifeSeconds * 1000);
    AddTime(TimedBoosterType::UnlimitedJoker, values.UnlimitedJokerSeconds * 1000);
    AddTime(TimedBoosterType::UnlimitedVacuum, values.UnlimitedVacuumSeconds * 1000);
    AddTime(TimedBoosterType::UnlimitedPlusOne, values.UnlimitedPlusOneSeconds * 1000);
  }

  // Needs a season to exist. ProcessIAPExtraData makes sure of that before it records the
  // purchase.
  void Give(const ShopSeasonPassPackage&) {
    Book([&] { SeasonOnSale()->ArrangePayStatus(true); });
    SaveManager::SaveSeasonPassEntity();
    if (MorvelBase::IsGameplay()) game_.RewardMechanicController->SeasonPassPurchased = true;
    Book([] { EventBus<FirebaseEvents::SeasonPassClaimClicked>::Raise({.PassRank = 0, .IsPaid = true}); });
    // A season pass reports a shorter list: the four trailing slots go, and 10 of 14 remain.
    amounts_.resize(FirstTrailingSlot);
  }

  void Give(const ShopTileSetPackage& package) {
    AddOwnedTileSet(package.TileSetIndex);
    Book([&] { EventBus<ShopEvents::TileSetPurchased>::Raise({.Index = package.TileSetIndex}); });
  }

  /// Nobody can buy one that holds less. What is missing was lost with the record in which it was saved up.
  void Give(const ShopPiggyBankPackage&) {
    const auto config = VeskPiggyBankConfig::GetConfig();
    std::int32_t& coins = game_.RewardMechanicEntity->PiggyBank.CurrentPiggyPoint;
    // Changes the record itself, not a copy, so the later payout finds the raised sum. With a
    // minimum of 1000, a bank of 0 becomes 1000, while one of 1500 stays as it is.
    if (config) coins = std::max(coins, config->MinValue);
    amounts_[0] = coins;
  }

  void Give(const EndlessOfferPackage& package) {
    // With a flight ahead the prizes are told to arrive later, otherwise at once.
    const Arrival arrival = willFly_ ? Arrival::Later : Arrival::AtOnce;
    Book([&] {
      for (const Prize& prize : EndlessOffers::GrantPurchase(package.GetPlatformBasedPackageID(), arrival))
        Count(prize);
    });
  }

  /// A pass that is delivered at the start comes before home has found its season, and perhaps in a run whose
  /// configuration has none.
  std::shared_ptr<SeasonPassItemEntity> SeasonOnSale() const {
    // Looks for the active season first, then for the configured one, each among the saved
    // seasons. A configured season that isn't saved yet is added, so this call can change the
    // records. Without a configuration the last season not removed has to do, and that may be
    // none.
    if (const auto& active = game_.ActiveSeason->SeasonPassItemEntity) {
      if (auto saved = game_.SeasonPassEntity->GetSeason(active->ID)) return saved;
    }
    const auto config = VeskSeasonPassConfig::GetSeasonConfig();
    const SeasonPassJsonData* phases = config ? config->SeasonPassItem.JsonData.get() : nullptr;
    if (!phases) return game_.SeasonPassEntity->GetLastNonRemovedSeasonEntity();
    if (auto saved = game_.SeasonPassEntity->GetSeason(phases->ID)) return saved;
    auto added = game_.SeasonPassEntity->AddSeason(*phases, /*showEligible=*/false);
    added->SetAndCheckIfInterval();
    return added;
  }

  static void Book(const std::function<void()>& change) { Attempt(ScreenFailed, change); }
  const std::vector<std::int32_t>& Amounts() const { return amounts_; }

 private:
  // The list starts as 10 + 4 = 14 zeros. Coins are in slot 0, a gameplay booster is in 2 plus the
  // number of its type, and a timed one in 6 plus its number.
  static constexpr std::size_t FirstBoosterSlot = 2, FirstTimedSlot = 6, FirstTrailingSlot = 10, SlotsOfAKind = 4;

  void AddCoins(std::int32_t coins) {
    // Sets the slot, while the Count for coins adds to it. A second call for the same purchase
    // would therefore report only its own coins.
    amounts_[0] = coins;
    Book([&] {
      // When coins are going to fly, the counter is told not to update yet, so that it doesn't
      // show them before they arrive.
      game_.MainCurrencyEntity->ChangeCoin(coins,
                                           {.Trigger = trigger_, .IsPurchase = true, .UpdateDisplay = !willFly_});
    });
    if (willFly_ && coins > 0) rewards_.AddCollectableToWaitingAnimationList(CurrencyType::Coin, coins);
  }

  void AddBoosters(GameplayBoosterType type, std::int32_t count) {
    // Not saved here: ProcessIAPExtraData saves the boosters once, after all goods are booked. The
    // count stands outside the attempt, so a screen that fails doesn't take the goods out of the
    // analytics.
    Book([&] { game_.BoosterEntity->ChangeGameplayBooster(type, count, {.Trigger = trigger_, .Save = false}); });
    Count(type, count);
  }

  // One time in three units: 90,000 milliseconds are booked as they are, fly as 90 seconds, and
  // are counted as 1 whole minute.
  void AddTime(TimedBoosterType type, std::int64_t milliseconds) {
    if (milliseconds <= 0) return;
    if (willFly_) rewards_.AddBoosterToWaitingAnimationList(type, milliseconds / 1000);
    Book([&] { game_.TimedBoosterEntity->AddTimeToBoosterEntity(type, milliseconds, trigger_, /*save=*/false); });
    Count(type, milliseconds / 60'000);
  }

  // For analytics. The list is older than the extra slot, which has taken the place of the first of the unlimited
  // boosters: nobody gets that one any more.
  void Count(GameplayBoosterType type, std::int64_t amount) {
    amounts_.at(FirstBoosterSlot + std::size_t(type)) += std::int32_t(amount);
  }
  void Count(TimedBoosterType type, std::int64_t minutes) {
    // Types after UnlimitedLife are given to the player but left out of the list.
    if (type <= TimedBoosterType::UnlimitedLife)
      amounts_.at(FirstTimedSlot + std::size_t(type)) += std::int32_t(minutes);
  }
  void Count(CurrencyType, std::int64_t coins) { amounts_[0] += std::int32_t(coins); }
  // Does nothing, but has to exist: std::visit needs a Count for every kind a prize can hold.
  void Count(PreBoosterType, std::int64_t) {}
  void Count(const Prize& prize) {
    std::visit([&](auto kind) { Count(kind, prize.Amount); }, prize.Kind);
  }

  Game& game_;
  const VeskShopConfig* order_;  ///< none: today's values
  RewardAnimationController& rewards_;
  const std::string trigger_;
  const bool willFly_;  ///< goods fly at home when the thank-you closes; without one, the counters show them at once
  std::vector<std::int32_t> amounts_ = std::vector<std::int32_t>(FirstTrailingSlot + SlotsOfAKind);
};

}  // namespace

// Null means that the purchase wasn't recorded and its goods weren't given. Otherwise the result
// lists the amounts for analytics, even if a screen failed on the way.
EventList<std::int32_t> ProcessIAPExtraData(const ShopBasePackage& package, GrantShowing showing) {
  Game& game = PlayedGame();
  if (!game.ShopEntity || !game.MainCurrencyEntity || !game.UserEntity || !game.BoosterEntity) return nullptr;
  const std::optional<VeskShopConfig> noted = FindOrder(package);
  // Points into the local note above, which lives until the end of this function and so outlasts
  // the Grant.
  const VeskShopConfig* order = noted ? &*noted : nullptr;
  Grant grant(game, package.GetPlatformBasedPackageID(), order, showing);
  // These two checks must stay ahead of AddPurchase. A pass without a season, or an endless offer
  // that isn't noted, leaves no purchase behind, and its order note is kept for another try.
  if (package.As<ShopSeasonPassPackage>() && !grant.SeasonOnSale()) return nullptr;
  if (package.As<EndlessOfferPackage>() && !EndlessOffers::IsNoted(package.GetPlatformBasedPackageID())) return nullptr;
  const VeskShopItemModel values = package.GetValues(order);
  game.ShopEntity->AddPurchase(package.ID, package.Name, values.PriceCent, values.AndroidPackageID,
                               values.IOSPackageID);

  if (package.As<ShopNoAdsPackage>()) Grant::Book(ProcessNoAdsPurchase);
  // Give is chosen by the static type, so each kind has to be asked for by name; a plain
  // ShopBasePackage would match none of the overloads.
  if (const auto* tier = package.As<SpecialOfferData>()) grant.Give(*tier);
  if (const auto* bundle = package.As<ShopBundlePackage>()) grant.Give(*bundle);
  if (const auto* coins = package.As<ShopCoinPackage>()) grant.Give(*coins);
  if (const auto* pass = package.As<ShopSeasonPassPackage>()) grant.Give(*pass);
  if (const auto* tileSet = package.As<ShopTileSetPackage>()) grant.Give(*tileSet);
  if (const auto* piggyBank = package.As<ShopPiggyBankPackage>()) grant.Give(*piggyBank);
  if (const auto* treasure = package.As<EndlessOfferPackage>()) grant.Give(*treasure);
  // Makes up for the changes booked with Save set to false; without these two saves they would
  // stay in memory.
  SaveManager::SaveBoosterEntity();
  SaveManager::SaveTimedBoosterEntity();
  // Comes after the saves, so if the run ends before this line, the next delivery still finds the
  // values of the order.
  Run::Current().Preferences().DeleteKey(KeyOfOrder(package));
  return std::make_shared<std::vector<std::int32_t>>(grant.Amounts());
}

void ProcessNoAdsPurchase() {
  // The store tells of its receipt whenever it can be reached again. The banner has gone only once.
  if (std::exchange(PlayedGame().UserEntity->NoAdsPurchased, true)) return;
  SaveManager::SaveUserEntity();
  if (MediationSDKController* ads = MediationSDKController::Instance()) ads->DestroyBanner();
}

// Returns whether the set is new to the player. One already owned isn't added a second time, and
// nothing is saved.
bool AddOwnedTileSet(std::int32_t tileSetIndex) {
  auto& looks = PlayedGame().UserEntity->CosmeticSettingsEntity;
  if (looks->Owns(tileSetIndex)) return false;
  looks->AvailableTileSets.push_back(tileSetIndex);
  SaveManager::SaveUserEntity();
  return true;
}

// Returns the coins paid out, or 0 if the bank held none. Outside a level they are only put on the
// waiting list here, and the caller has to start the flight, as the piggy bank icon does. In a
// level the counter shows them at once.
std::int32_t PayOutPiggyBank() {
  const Game& game = PlayedGame();
  PiggyBankEntity& bank = game.RewardMechanicEntity->PiggyBank;
  if (bank.CurrentPiggyPoint <= 0) return 0;
  const std::int32_t coins = bank.PurchasePiggyBank();
  const bool willFly = !MorvelBase::IsGameplay();
  const CurrencyEntity::Change change{.Trigger = TriggerPrefix::PiggyBank, .UpdateDisplay = !willFly};
  // A screen that throws on the new sum can't keep the coins from being lined up and reported
  // below.
  Attempt(ScreenFailed, [&] { game.MainCurrencyEntity->ChangeCoin(coins, change); });
  if (willFly) game.RewardAnimationController->AddCollectableToWaitingAnimationList(CurrencyType::Coin, coins);
  return coins;
}

}  // namespace quillon
