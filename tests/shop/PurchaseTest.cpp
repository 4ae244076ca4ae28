/*
 * Drives purchases through a running game against a local store and checks that what was paid for
 * is granted, and granted once. A typical test counts the player's Goods, places an Order, waits
 * until the store has counted a "complete", and compares the Goods again. A kill is played by
 * copying the data folder at a chosen moment and starting another Player on the copy, and an order
 * paid for earlier by writing it into the store's own file. The records live in preferences.db of
 * the same folder, which some tests lock, damage, replace or wipe. The last test strings such
 * mishaps together at random, from a seed that can be repeated.
 */
#include <gtest/gtest.h>
#include <sqlite3.h>

#include <cstdlib>
#include <random>

#include "config/models/events/VeskEndlessConfig.h"
#include "data/records/BoosterEntity.h"
#include "data/records/TimedBoosterEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/shop/SeasonPassEntity.h"
#include "data/records/shop/ShopEntity.h"
#include "engine/Run.h"
#include "engine/core/json/Json.h"
#include "engine/system/Files.h"
#include "engine/system/Preferences.h"
#include "engine/system/Workers.h"
#include "features/treasure/EndlessOffers.h"
#include "framework/utils/UtilsDate.h"
#include "shop/Shopping.h"
#include "shop/catalogue/ShopData.h"
#include "support/Journey.h"
#include "support/Seeds.h"
#include "support/TemporaryFolder.h"

namespace quillon {

namespace {

namespace fs = std::filesystem;

/// All that purchases can give, counted from where the player began.
struct Goods {
  std::int32_t Coins = 0;
  std::int32_t Hints = 0;
  bool NoAds = false;
  bool GoldPass = false;
  std::size_t TileSets = 0;
  // One by default, because a sale in the table is expected to leave one purchase on record.
  // GoodsOf fills in the real number.
  std::size_t Purchases = 1;

  bool operator==(const Goods&) const = default;
  friend void PrintTo(const Goods& goods, std::ostream* out) {
    *out << "coins " << goods.Coins << ", hints " << goods.Hints << ", no ads " << goods.NoAds << ", pass "
         << goods.GoldPass << ", tile sets " << goods.TileSets << ", purchases " << goods.Purchases;
  }
};

// Only coins and hints are differences from `before`. The other fields are the present state,
// whatever `before` holds. One tile set is left out of the count, so a player with a single
// available set has 0.
Goods GoodsOf(const Player& player, const Goods& before = {}) {
  const Game& game = player.Game();
  const auto season = game.SeasonPassEntity->GetSeason(1);
  return {player.Coins() - before.Coins,
          game.BoosterEntity->GetGameplayBoosterCount(GameplayBoosterType::Hint) - before.Hints,
          game.UserEntity->NoAdsPurchased,
          season && season->IsPaid,
          game.UserEntity->CosmeticSettingsEntity->AvailableTileSets.size() - 1,
          game.ShopEntity->PurchasedItemEntities.size()};
}

/// A screen that hears of purchases.
struct Onlooker : IEventReceiver<ShopEvents::PurchaseResult>, IEventReceiver<CommonEvents::BoosterUpdated> {
  // Both handlers do nothing until a test replaces them, so a test sets only the one it cares for.
  std::function<void(const ShopEvents::PurchaseResult&)> Result = [](const auto&) {};
  std::function<void()> Change = [] {};

  Onlooker() { EventBus<>::Register(*this); }
  void OnEvent(ShopEvents::PurchaseResult e) override { Result(e); }
  void OnEvent(CommonEvents::BoosterUpdated) override { Change(); }
};

constexpr const char* Treasure = "com.quillon.game.endless_1";

// Raises the click that asks for the product, then confirms on the store's sheet. It does not wait
// for the answer, so callers await "complete" themselves. The treasure first needs a note of which
// offer is being bought, here the third of the chain.
void Order(Player& player, const std::string& product) {
  if (product == Treasure) {
    const auto chain = Assets::Find<VeskEndlessConfig>("EndlessTreasureData");
    EndlessOffers::NotePurchase(product, {chain->VerticalEndlessOfferDataList.at(2)}, "endless");
  }
  EventBus<ShopEvents::PurchasePackageClick>::Raise({.RequestedPackageID = product});
  player.Tap("Sheet/Confirm");
}

struct Sale {
  const char* Name;
  std::string Product;
  Goods Gives;  ///< without the welcome gift of a gold pass
  // Compared as a whole with the AmountList of the result, so its length counts too: fourteen
  // zeros unless a row says otherwise, as the gold pass does with ten.
  std::vector<std::int32_t> Amounts = std::vector<std::int32_t>(14);
};
void PrintTo(const Sale& sale, std::ostream* out) { *out << sale.Product; }

// Adds the coins and hints of the welcome gift if the goods hold a gold pass, and returns other
// goods unchanged. Boosters of other types are passed over, since Goods has no field for them.
Goods AllOf(Goods goods) {
  if (!goods.GoldPass) return goods;
  goods.Coins += WelcomeCoins();
  for (const RewardGameplayBooster& booster : WelcomeGift().GameplayBoosters) {
    if (booster.Type == GameplayBoosterType::Hint) goods.Hints += booster.Quantity;
  }
  return goods;
}

class OnceTest : public testing::TestWithParam<Sale> {
 protected:
  ~OnceTest() override { fs::remove_all(wrecks_); }

  /// What a kill at this moment would leave on the disk.
  fs::path Wreck(const Player& player, const char* name) const {
    // A name serves only once in a test: the copy has no leave to overwrite, so it would throw on
    // files that are there already.
    fs::create_directories(wrecks_);
    Run::Current().Workers().WaitForJobs();  // files come and go while they are written
    fs::copy(player.DataFolder(), wrecks_ / name, fs::copy_options::recursive);
    return wrecks_ / name;
  }

 private:
  // The process id keeps test processes that run side by side out of each other's folders. The
  // destructor removes the folder with all its copies.
  const fs::path wrecks_ = fs::temp_directory_path() / ("quillon-wrecks-" + std::to_string(getpid()));
};

// Takes three copies of the data folder during one purchase: after the confirmation, while the
// result is being announced, and after the store has counted the order complete. A new player then
// starts on each copy and must end with the same goods, whether they were already granted there or
// not.
TEST_P(OnceTest, TheGoodsComeOnceWhateverHappens) {
  const Sale& sale = GetParam();
  Goods before;
  fs::path afterYes, afterGrant, afterSave;
  {
    // The block ends this player before others start on the copies.
    Player player(Shopper(1200));
    AwaitStore(player);
    player.Away(1);
    before = GoodsOf(player);

    Onlooker screen;
    std::vector<std::int32_t> amounts;
    screen.Result = [&](const ShopEvents::PurchaseResult& result) {
      amounts = *result.AmountList;
      afterGrant = Wreck(player, "grant");
    };
    Order(player, sale.Product);
    afterYes = Wreck(player, "yes");
    ASSERT_TRUE(player.Await([] { return TestStoreOfRun().CountOf("complete") == 1; }));
    afterSave = Wreck(player, "save");
    // Puts the store's file from before the completion beside records that already hold the goods.
    // At the next start the store brings the order again, and the game must complete it without
    // granting anything.
    fs::copy_file(afterYes / LocalStore::FileName, afterSave / LocalStore::FileName,
                  fs::copy_options::overwrite_existing);
    EXPECT_EQ(amounts, sale.Amounts);
    EXPECT_EQ(GoodsOf(player, before), AllOf(sale.Gives));
    // The same order delivered again within one run must change nothing either.
    TestStoreOfRun().RepeatLastOrder();
    player.Wait(0.5);
    EXPECT_EQ(GoodsOf(player, before), AllOf(sale.Gives)) << "delivered twice";
  }

  for (const fs::path& wreck : {afterYes, afterGrant, afterSave}) {
    // Only the remote configuration is taken from Shopper(). No coins are given, so that the
    // balance comes from the records in the copy.
    Player player({.Remote = Shopper().Remote, .Data = wreck});
    ASSERT_TRUE(player.Await([] { return TestStoreOfRun().CountOf("complete") == 1; }));
    player.Idle();
    // `before` was counted in the first run, so the difference covers all that the purchase gave
    // in both runs together.
    EXPECT_EQ(GoodsOf(player, before), AllOf(sale.Gives)) << "killed after the " << wreck.filename();
    EXPECT_EQ(player.TextAt("Coins/Counter/Amount"), std::to_string(player.Coins())) << wreck.filename();
  }
}

// Listeners throw on both events, yet the order must be completed, the loading popup closed and
// the goods kept. The screen lives only in the inner block, so the restart and the final count
// take place without it.
TEST_P(OnceTest, AScreenThatFailsCostsNothing) {
  Player player(Shopper(1200));
  AwaitStore(player);
  const Goods before = GoodsOf(player);
  {
    Onlooker screen;
    screen.Change = [] { throw std::runtime_error("out of order"); };
    screen.Result = [](const auto&) { throw std::runtime_error("out of order"); };
    Order(player, GetParam().Product);
    ASSERT_TRUE(player.Await([] { return TestStoreOfRun().CountOf("complete") == 1; }));
  }
  EXPECT_FALSE(player.IsOpen("loading"));
  player.Restart();
  AwaitStore(player);
  EXPECT_EQ(GoodsOf(player, before), AllOf(GetParam().Gives));
}

/// Another program that lets nobody else into the records.
class Lock {
 public:
  explicit Lock(const fs::path& dataFolder) {
    EXPECT_EQ(sqlite3_open((dataFolder / "preferences.db").c_str(), &base_), SQLITE_OK);
    // BEGIN EXCLUSIVE takes the lock at once instead of at the first write. The locking mode is
    // needed as well, since with a write-ahead log the transaction alone would still let readers
    // in. Closing the connection rolls the transaction back and frees the file.
    EXPECT_EQ(sqlite3_exec(base_, "PRAGMA locking_mode = EXCLUSIVE; BEGIN EXCLUSIVE", nullptr, nullptr, nullptr),
              SQLITE_OK);
  }
  // A copy would close the same connection a second time.
  Lock(const Lock&) = delete;
  ~Lock() { sqlite3_close(base_); }

 private:
  sqlite3* base_ = nullptr;
};

// Uses one folder for two starts after the purchase. The first cannot open the records and must
// leave the order pending, because completing it would lose the goods. The second finds the
// records free and must deliver them.
TEST_P(OnceTest, AStartThatCannotReadTheRecordsLeavesTheGoodsToTheNext) {
  Goods before;
  fs::path paid;
  {
    Player player(Shopper(1200));
    AwaitStore(player);
    player.Away(1);
    before = GoodsOf(player);
    Order(player, GetParam().Product);
    paid = Wreck(player, "paid");
  }
  {
    // Declared before the player, so it is destroyed after him and the records stay locked for his
    // whole run.
    const Lock lock(paid);
    Player stranger({.Remote = Shopper().Remote, .Data = paid});
    ASSERT_TRUE(stranger.Await([] { return TestStoreOfRun().CountOf("pending") == 1; }));
    stranger.Wait(1);
    EXPECT_EQ(TestStoreOfRun().CountOf("complete"), 0);
  }
  Player player({.Remote = Shopper().Remote, .Data = paid});
  ASSERT_TRUE(player.Await([] { return TestStoreOfRun().CountOf("complete") == 1; }));
  player.Idle();
  EXPECT_EQ(GoodsOf(player, before), AllOf(GetParam().Gives));
}

// WhatWasShownIsWhatComes takes the first three rows by position, so rows may be added after them
// but not before or between them.
const Sale Sales[] = {
    {"Coins", "com.quillon.game.coins_2", {.Coins = 2750}, {2750, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0}},
    {"Bundle", "com.quillon.game.bundle_1", {.Coins = 5000, .Hints = 4}, {5000, 0, 4, 0, 4, 4, 4, 0, 0, 0, 0, 0, 0, 0}},
    {"Offer", "com.quillon.game.trendy_1", {.Coins = 1200, .Hints = 1}, {1200, 0, 1, 1, 1, 1, 0, 0, 30, 0, 0, 0, 0, 0}},
    {"SuperDeal",
     "bundle_ads_2000_5.99",
     {.Coins = 2000, .NoAds = true},
     {2000, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0}},
    {"NoAds", "remove_ads", {.NoAds = true}},
    {"GoldPass", "com.quillon.game.gold_pass", {.GoldPass = true}, std::vector<std::int32_t>(10)},
    {"PiggyBank", "com.quillon.game.piggy_bank", {.Coins = 1200}, {1200, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0}},
    {"TileSet", "com.quillon.game.tile_set_2", {.TileSets = 1}},
    {"Treasure", Treasure, {.Coins = 900, .Hints = 1}, {900, 0, 0, 0, 1, 1, 0, 0, 0, 0, 0, 0, 0, 0}},
};
// GoogleTest wants unique names of letters, digits and underscores for the cases. The product ids
// contain dots, hence the separate Name.
INSTANTIATE_TEST_SUITE_P(EachClass, OnceTest, testing::ValuesIn(Sales), [](const auto& one) { return one.param.Name; });

// The parameter tells whether the game restarts after the records can be written again, or simply
// runs on.
class FullDisk : public testing::TestWithParam<bool> {};

// Another connection holds the write lock, so the game can grant the coins in memory but cannot
// save them. The player then sees 100 + 1000 = 1100 coins while the store still counts no
// "complete". Once the lock is gone, the order must be completed with the balance still at 1100,
// not 2100.
TEST_P(FullDisk, LeavesAPurchaseWithTheStoreUntilThereIsRoom) {
  Player player(Shopper());
  AwaitStore(player);
  player.Away(1);
  sqlite3* other = nullptr;
  ASSERT_EQ(sqlite3_open((player.DataFolder() / "preferences.db").c_str(), &other), SQLITE_OK);
  // The game may be writing at this moment. With a timeout BEGIN IMMEDIATE waits for its turn, up
  // to a minute, instead of failing at once as busy.
  sqlite3_busy_timeout(other, 60'000);
  ASSERT_EQ(sqlite3_exec(other, "BEGIN IMMEDIATE", nullptr, nullptr, nullptr), SQLITE_OK);

  Order(player, "com.quillon.game.coins_1");
  EXPECT_TRUE(player.Await([&] { return player.Coins() == 1100; }));
  EXPECT_EQ(TestStoreOfRun().CountOf("complete"), 0);
  // Ends the open transaction and with it the write lock, which is the room the game has been
  // waiting for.
  sqlite3_close(other);

  if (GetParam()) player.Restart();
  ASSERT_TRUE(player.Await([] { return TestStoreOfRun().CountOf("complete") == 1; }));
  EXPECT_EQ(player.Coins(), 1100);
  player.ClosePopups();
  // A new order of the same product must not be mistaken for a repetition of the first: 1100 +
  // 1000 = 2100.
  Order(player, "com.quillon.game.coins_1");
  EXPECT_TRUE(player.Await([&] { return player.Coins() == 2100; })) << "it is sold anew";
}

INSTANTIATE_TEST_SUITE_P(UntilARestartOrNot, FullDisk, testing::Bool());

/// Starts with one page of the player's file after the other damaged, every so many.
class DamagedRecords : public testing::Test {
 protected:
  // Buys a bundle and lets the run end, so that the file holds a finished purchase. goods_ is
  // counted from zero, and so are the goods that the tests compare with it.
  DamagedRecords() {
    Player player({.Coins = 50, .Remote = Shopper().Remote, .Data = home_.Path()});
    AwaitStore(player);
    Order(player, "com.quillon.game.bundle_1");
    EXPECT_TRUE(player.Await([] { return TestStoreOfRun().CountOf("complete") == 1; }));
    goods_ = GoodsOf(player);
  }
  // Overwrites one page with zeros, runs the check, and goes on `step` pages further: a step of 4
  // takes pages 0, 4, 8 and so on. Every round starts from the sound content read at the
  // beginning, so damage to this file does not add up. The file must consist of whole pages of
  // 4096 bytes, or the fill would run past the end of the string.
  void ForEachPage(std::size_t step, const std::function<void()>& check) const {
    constexpr std::size_t pageSize = 4096;
    const std::string sound = ReadWholeFile(file_).value();
    for (std::size_t page = 0; page < sound.size(); page += pageSize * step) {
      std::string damaged = sound;
      std::fill_n(damaged.begin() + std::ptrdiff_t(page), pageSize, '\0');
      ASSERT_TRUE(WriteWholeFile(file_, damaged));
      SCOPED_TRACE(page / pageSize);
      check();
    }
  }
  Goods GoodsAtTheNextStart() const {
    Player player({.Remote = Shopper().Remote, .Data = home_.Path()});
    AwaitStore(player);
    player.Wait(1);
    return GoodsOf(player);
  }

  // Must stay before file_, whose initial value is made from it. Members are initialized in the
  // order of their declaration.
  const TemporaryFolder home_;
  const fs::path file_ = home_ / "preferences.db";
  Goods goods_;
};

TEST_F(DamagedRecords, CostNoPurchaseAndDeliverNoneTwice) {
  // The long check damages each page in turn, the short one every fourth.
  ForEachPage(IsLongCheck() ? 1 : 4, [this] { EXPECT_EQ(GoodsAtTheNextStart(), goods_); });
}

// Removes the ".copy" file beside the records, so that the game has only the damaged file to go
// by. A page counts only if its loss takes the player's own record but leaves the wallet's, and
// then the coins must be unchanged.
TEST_F(DamagedRecords, WithoutACopyCostTheWalletOnlyWhatWasOnItsPage) {
  int lonelyWallets = 0;
  ForEachPage(1, [&] {
    fs::remove(file_.string() + ".copy");
    const TemporaryFolder look;
    // Looks into a duplicate, so that opening it with Preferences cannot change the file that the
    // next start is to read.
    fs::copy_file(file_, look / "preferences.db");
    const Preferences rest(look / "preferences.db");
    if (rest.HasKey("UserEntity") || !rest.HasKey("MainCurrencyEntity")) return;
    ++lonelyWallets;
    EXPECT_EQ(GoodsAtTheNextStart().Coins, goods_.Coins) << "though the player's own record is lost";
  });
  // Without this the test would pass even if no page had fitted the condition and nothing had been
  // compared.
  EXPECT_GT(lonelyWallets, 0);
}

/// As if the player had paid, and the game had ended before it heard of that. The next start delivers.
void HavePaid(const fs::path& dataFolder, const std::string& product) {
  // The folder may be one in which no game has run yet. The file is written whole, so orders that
  // were in it are gone, and the new one has the id "paid" every time.
  fs::create_directories((dataFolder / LocalStore::FileName).parent_path());
  ASSERT_TRUE(WriteWholeFile(dataFolder / LocalStore::FileName,
                             R"({"Orders": [{"Id": "paid", "Product": ")" + product + R"("}]})"));
}

// Starts with an order for which today's configuration yields nothing: no season, a pack of 0
// coins, or a list without the product. The order must stay open and leave no purchase on record.
// After a restart with tomorrow's configuration it must be delivered in full.
TEST(StoreTest, WhatTheConfigurationHasNoGoodsForWaitsUntilItHas) {
  // coinPack("another", 50) gives {"ShopCoinPackages": [{"ID": 12, "AndroidPackageID": "another",
  // "CoinAmount": 50}]}.
  auto coinPack = [](const char* product, int coins) {
    return JoinText(R"({"ShopCoinPackages": [{"ID": 12, "AndroidPackageID": ")", product, R"(", "CoinAmount": )", coins,
                    "}]}");
  };
  const std::string coins = "com.quillon.game.coins_2";
  const struct {
    std::string Product, Key, Today, Tomorrow;
    Goods Gives;
  } cases[] = {
      {"com.quillon.game.gold_pass", "ql_season_pass_config", "{}", R"({"IsDefault": true})", {.GoldPass = true}},
      {coins, "ql_shop_config", coinPack(coins.c_str(), 0), coinPack(coins.c_str(), 2750), {.Coins = 2750}},
      {coins, "ql_shop_config", coinPack("another", 50), coinPack(coins.c_str(), 2750), {.Coins = 2750}}};
  for (const auto& [product, key, today, tomorrow, gives] : cases) {
    SCOPED_TRACE(today);
    const TemporaryFolder data;
    HavePaid(data.Path(), product);
    PlayerStart start = Shopper();
    start.Data = data.Path();
    start.Remote.push_back({key, today});
    Player player(start);
    AwaitStore(player);
    player.Wait(1);
    EXPECT_EQ(TestStoreOfRun().CountOf("complete"), 0);
    const Goods before = GoodsOf(player);
    EXPECT_EQ(before.Purchases, 0u);

    player.SetRemote(key, tomorrow);
    player.Restart();
    AwaitStore(player);
    ASSERT_TRUE(player.Await([] { return TestStoreOfRun().CountOf("complete") == 1; }));
    EXPECT_EQ(GoodsOf(player, before), AllOf(gives));
  }
}

TEST(StoreTest, AnOrderOfAnOlderVersionComesWithoutAWordInTheLog) {
  Player player(Shopper());
  AwaitStore(player);
  HavePaid(player.DataFolder(), "com.quillon.game.coins_2");  // which has noted no goods for it
  player.Restart();
  ASSERT_TRUE(player.Await([] { return TestStoreOfRun().CountOf("complete") == 1; }));
  // The 100 coins that Shopper() begins with, and the amount that the catalogue has for the pack.
  EXPECT_EQ(player.Coins(), 100 + 2750);
  EXPECT_EQ(player.Warnings(), std::vector<std::string>());
}

TEST(StoreTest, WhatWasShownIsWhatComes) {
  const Sale* const changed[] = {&Sales[0], &Sales[1], &Sales[2]};
  for (const Sale* sale : changed) {
    SCOPED_TRACE(sale->Product);
    Player player(Shopper());
    AwaitStore(player);
    const Goods before = GoodsOf(player);
    // Holds the answer back long enough for the configuration to change and the game to be killed
    // in between. The order is then delivered under amounts that differ from those it was placed
    // under, and the former ones must win.
    TestStoreOfRun().AnswerSeconds = 60;
    Order(player, sale->Product);
    player.SetRemote("ql_shop_config", R"({
      "ShopCoinPackages": [{"ID": 12, "AndroidPackageID": "com.quillon.game.coins_2"}],
      "ShopBundlePackages": [{"ID": 22, "AndroidPackageID": "com.quillon.game.bundle_1", "CoinAmount": 1}],
      "ShopSpecialPackages": [{"ID": 32, "Tier": 1, "AndroidPackageID": "com.quillon.game.trendy_1", "CoinAmount": 9}]
    })");
    player.Kill();
    ASSERT_TRUE(player.Await([] { return TestStoreOfRun().CountOf("complete") == 1; }));
    EXPECT_EQ(GoodsOf(player, before), sale->Gives);
  }
}

// The pass is marked as paid even while the configuration has no season, but the welcome gift has
// to wait. `coins` is therefore read before the configuration comes back, and the gift is expected
// on top of it.
TEST(StoreTest, AGoldPassComesInARunWithoutSeasonsToo) {
  Player player(Shopper());
  AwaitStore(player);  // home has found the season, and noted it
  HavePaid(player.DataFolder(), "com.quillon.game.gold_pass");
  player.SetRemote("ql_season_pass_config", "{}");
  player.Restart();
  ASSERT_TRUE(player.Await([] { return TestStoreOfRun().CountOf("complete") == 1; }));
  EXPECT_TRUE(GoodsOf(player).GoldPass);
  const std::int32_t coins = player.Coins();
  player.SetRemote("ql_season_pass_config", R"({"IsDefault": true})");
  player.Restart();
  player.AwaitPopup("seasonpass_purchase_success_meta");
  EXPECT_EQ(player.Coins(), coins + WelcomeCoins()) << "as soon as somebody knows what it is";
}

TEST(StoreTest, AGoldPassThatComesAtAStartIsThankedForOnce) {
  for (const char* date : {"2027-01-04T10:00:00Z", "2026-12-27T10:00:00Z"}) {  // during a season, and in the pause
    SCOPED_TRACE(date);
    const TemporaryFolder data;
    HavePaid(data.Path(), "com.quillon.game.gold_pass");
    PlayerStart start = Shopper();
    start.Date = date;
    start.Data = data.Path();
    Player player(start);
    player.AwaitPopup("seasonpass_purchase_success_meta");
    EXPECT_EQ(player.Coins(), 100 + WelcomeCoins());
    EXPECT_EQ(player.CutTexts(), std::vector<std::string>());
    player.Tap("Continue");
    player.Wait(4);
    player.ClosePopups();
    // The thanks and the gift belong to the first start. A further one must show no popup and
    // leave the balance as it was.
    player.Restart();
    AwaitStore(player);
    player.Wait(2);
    EXPECT_EQ(player.Popups(), std::vector<std::string>());
    EXPECT_EQ(player.Coins(), 100 + WelcomeCoins());
  }
}

TEST(StoreTest, ThanksForAGoldPassAreSaidOnceAlsoIfThePowerFailsMeanwhile) {
  const TemporaryFolder data;
  HavePaid(data.Path(), "com.quillon.game.gold_pass");
  PlayerStart start = Shopper();
  start.Data = data.Path();
  Player player(start);
  ASSERT_TRUE(player.Await([&] { return player.IsOpen("seasonpass_purchase_success_meta"); }));
  // Lets the popup stand for a single frame and then kills the game without a tap on it. Having
  // been shown must be enough for the next start not to show it again.
  player.Frame();
  player.Kill();
  player.Idle();
  player.Wait(2);
  EXPECT_EQ(player.Popups(), std::vector<std::string>());
}

TEST(StoreTest, WhoeverHasPaidForAPiggyBankGetsWhatItMustHaveHeld) {
  Player player(Shopper(1200));
  AwaitStore(player);
  HavePaid(player.DataFolder(), "com.quillon.game.piggy_bank");
  // Saving is stopped first, or the running game could write its records back after the wipe. What
  // the bank held is lost with them, and only the store still knows of the order.
  player.Game().SaveManager->StopSaving();
  Run::Current().Preferences().DeleteAll();
  player.Restart();
  ASSERT_TRUE(player.Await([] { return TestStoreOfRun().CountOf("complete") == 1; }));
  EXPECT_EQ(player.Coins(), 2000) << "a new player's, and the least for which a bank is sold";
}

// Unlimited time.

TimedBoosterEntity::TimedBoosterData& ExtraSlot(const Game& game) {
  return *game.TimedBoosterEntity->GetTimedBoosterEntity(TimedBoosterType::UnlimitedPlusOne);
}

// The end of the time lies ten minutes in the past or in the future when 30 more are delivered.
// Time that has run out counts as nothing, so 30 minutes are expected in the first case and 10 +
// 30 = 40 in the second, give or take a minute for the run itself.
TEST(StoreTest, TimeThatIsDeliveredBeforeHomeStandsIsAddedToTheFutureAlone) {
  constexpr std::int64_t minute = 60'000;
  for (const std::int64_t left : {-10 * minute, 10 * minute}) {
    const TemporaryFolder data;
    HavePaid(data.Path(), "com.quillon.game.trendy_1");
    PlayerStart start = Shopper();
    start.Data = data.Path();
    start.Episode = 3;  // whose person takes a while to come
    // Slows the content down, so that the order arrives while the splash screen is still up. The
    // assertion on the screen below makes sure that the delivery really came that early.
    start.Settings = {{"content_bytes_a_second", "10"}};
    start.Arrange = [left](Game& game) {
      ExtraSlot(game).Active = true;
      ExtraSlot(game).EndTimeStampMs = UtilsDate::CurrentMillisecondUtc() + left;
    };
    Player player(start);
    ASSERT_TRUE(player.Await([] { return TestStoreOfRun().CountOf("complete") == 1; }));
    ASSERT_EQ(player.Screen(), "splash");
    player.Idle();
    const std::int64_t now = UtilsDate::CurrentMillisecondUtc(),
                       expected = std::max<std::int64_t>(0, left) + 30 * minute;
    EXPECT_TRUE(ExtraSlot(player.Game()).Active);
    EXPECT_NEAR(double(ExtraSlot(player.Game()).EndTimeStampMs - now), double(expected), double(minute));
  }
}

TEST(StoreTest, TimeForTheExtraSlotWaitsForTheFirstLevelThatHasOne) {
  PlayerStart start = AtQuietHome(12);
  Player player(start);
  AwaitStore(player);
  HavePaid(player.DataFolder(), "com.quillon.game.trendy_1");
  player.Restart();
  AwaitStore(player);
  ASSERT_TRUE(player.Await([] { return TestStoreOfRun().CountOf("complete") == 1; }));
  // After the wins of levels 12 and 13 the 30 minutes, 1'800'000 ms, still wait and the slot is
  // inactive. After that of level 14 the slot is active and nothing waits any more.
  for (const int level : {12, 13, 14}) {
    WinAndComeHome(player);
    EXPECT_EQ(ExtraSlot(player.Game()).Active, level == 14) << level;
    EXPECT_EQ(ExtraSlot(player.Game()).WaitingTimeMs, level == 14 ? 0 : 1'800'000) << level;
  }
}

TEST(StoreTest, APurchaseThatComesBeforeTheRecordsWaitsAndIsNotCalledComplete) {
  Player player(Shopper());
  AwaitStore(player);
  IAPController& purchases = *IAPController::Instance();
  const Product coins{.Id = "com.quillon.game.coins_1", .TransactionId = "early"};
  // Takes the player's record away for a moment, as if it had not been loaded. The purchase must
  // then be answered as pending, and the record is put back before anything else reads it.
  auto user = std::exchange(player.Game().UserEntity, nullptr);
  EXPECT_EQ(purchases.OnPurchased(&coins), PurchaseAnswer::Pending);
  player.Game().UserEntity = user;
  EXPECT_EQ(player.Coins(), 100);

  // Delivers the purchase that has been waiting. The call after it brings the same transaction
  // again, which must be answered as complete without another 1000 coins.
  purchases.Initialize();
  EXPECT_EQ(player.Coins(), 1100);
  EXPECT_EQ(purchases.OnPurchased(&coins), PurchaseAnswer::Complete);
  EXPECT_EQ(player.Coins(), 1100);
}

// Hands the purchase straight to the controller, with no click or sheet before it. The dimmed
// layer behind popups must not be left over, and turning to the shop must still work.
TEST(StoreTest, ATileSetThatIsDeliveredWithoutAClickLeavesNothingInTheWay) {
  Player player(Shopper());
  AwaitStore(player);
  const Product tileSet{.Id = "com.quillon.game.tile_set_1", .TransactionId = "late"};
  EXPECT_EQ(IAPController::Instance()->OnPurchased(&tileSet), PurchaseAnswer::Complete);
  player.Idle();
  EXPECT_EQ(GoodsOf(player).TileSets, 1u);
  EXPECT_FALSE(player.CanTap("Popups/Dim"));
  TurnToShop(player);
}

TEST(StoreTest, WhatIsOwnedComesBackAfterAWipe) {
  Player player(Shopper());
  AwaitStore(player);
  for (const char* product : {"remove_ads", "com.quillon.game.tile_set_1", "com.quillon.game.coins_1"}) {
    Order(player, product);
    player.AwaitPopup("purchase_success");
    player.ClosePopups();
  }
  player.SetRemote("ql_cosmetic_config", R"({"UnlockLevel": 25, "ShopCosmeticPackages": []})");  // nor on sale any more
  // Without this the running game could save its records again after they are deleted.
  player.Game().SaveManager->StopSaving();
  Run::Current().Preferences().DeleteAll();
  player.Restart();
  AwaitStore(player);
  const Goods goods = GoodsOf(player);
  EXPECT_TRUE(goods.NoAds);
  EXPECT_EQ(goods.TileSets, 1u);
  // What the store gives back is not entered as a purchase, although the player owns it again.
  EXPECT_EQ(goods.Purchases, 0u);
}

TEST(StoreTest, RestoringBringsTheSuperDealsCoinsOnceAndNoThanks) {
  Player player(Shopper());
  AwaitStore(player);
  Order(player, "bundle_ads_2000_5.99");
  player.AwaitPopup("purchase_success");
  player.ClosePopups();
  player.Game().SaveManager->StopSaving();
  Run::Current().Preferences().DeleteAll();
  player.Restart();
  AwaitStore(player);
  // Read after the wipe and the restart, so that only coins brought by restoring count.
  const std::int32_t before = player.Coins();

  Run::Current().Platform().Platform = Platform::Ios;
  // Both rounds expect the same sum: the first brings the 2000 coins, and the second must add
  // nothing.
  for (int times = 0; times < 2; ++times) {
    EventBus<ShopEvents::RestorePurchaseClick>::Raise({});
    player.Wait(1);
    EXPECT_EQ(player.Coins(), before + 2000);
    EXPECT_FALSE(player.IsOpen("purchase_success"));
  }
}

TEST(StoreTest, OneThatIsAwayOrFailsSellsNothingAndBlocksNothing) {
  PlayerStart start = Shopper();
  start.Settings = {{"store", "away"}};
  Player player(start);
  player.Idle();
  player.ClosePopups();
  TurnToShop(player);
  TapPrice(player, 21);
  player.Wait(0.2);
  // The space tells the two prices apart: "$ 2.99" is shown while the store is away, "$2.99" once
  // the store has answered.
  EXPECT_TRUE(player.Sees("$ 2.99"));
  EXPECT_TRUE(player.Sees("Not ready yet") || player.Sees("NOT READY YET"));
  EXPECT_EQ(player.Popups(), std::vector<std::string>());

  // From here on the store answers, so prices appear and the sheet opens, but the purchase fails.
  // No popup may stay behind and no coins may come.
  TestStoreOfRun().Behaviour = LocalStore::Mood::Failing;
  AwaitStore(player);
  EXPECT_TRUE(player.Sees("$2.99"));
  TapPrice(player, 21);
  player.Tap("Sheet/Confirm");
  player.Idle();
  EXPECT_EQ(player.Popups(), std::vector<std::string>());
  EXPECT_EQ(player.Coins(), 100);

  // Told that the player has it already, the game believes it.
  TestStoreOfRun().Behaviour = LocalStore::Mood::Owned;
  EventBus<ShopEvents::PurchasePackageClick>::Raise({.RequestedPackageID = "remove_ads"});
  player.Idle();
  EXPECT_TRUE(player.Game().UserEntity->NoAdsPurchased);
  // Owning something by the store's word is not a payment, so the player does not become a payer.
  EXPECT_FALSE(player.Game().ShopEntity->IsPayer());

  player.Restart();
  player.Idle();
  player.ClosePopups();
  TurnToShop(player);
  player.Wait(1);
  EXPECT_TRUE(player.Sees("$2.99")) << "the store's last price, while it is away again";
}

// Confirms a gold pass with a slow answer and tries to buy again in the meantime, first by the
// button and then by raising the click directly, which passes the screen by. Neither may open a
// second order, and the loading popup must stay until the pass has come.
TEST(StoreTest, WhileItWorksNothingElseCanBeBought) {
  Player player(Shopper());
  AwaitStore(player);
  Order(player, "com.quillon.game.coins_1");
  player.AwaitPopup("purchase_success");
  player.ClosePopups();
  player.Tap("SeasonIcon/Inner");
  player.Tap("Gold/Activate");
  player.Tap("SeasonGoldPassOffer/Buy");
  player.Wait(0.5);
  // The earlier coin order is delivered again while the sheet for the pass is open. This must not
  // end the wait for the pass.
  TestStoreOfRun().RepeatLastOrder();
  player.Wait(0.5);
  TestStoreOfRun().AnswerSeconds = 3;
  player.Tap("Sheet/Confirm");
  player.Wait(0.5);
  EXPECT_TRUE(player.IsOpen("loading"));
  EXPECT_FALSE(player.CanTap("SeasonGoldPassOffer/Buy"));
  EventBus<ShopEvents::PurchasePackageClick>::Raise(
      {.RequestedPackageID = "com.quillon.game.coins_1"});  // by a second finger
  player.Wait(0.5);
  EXPECT_NE(player.Screen(), "outside");
  EXPECT_TRUE(player.IsOpen("loading"));
  EXPECT_TRUE(player.Await([&] { return GoodsOf(player).GoldPass; }));
  player.Wait(0.5);
  EXPECT_FALSE(player.IsOpen("loading"));
}

// A buyer to whom everything happens.

constexpr const char* CoinPacks[] = {"com.quillon.game.coins_1", "com.quillon.game.coins_2", "com.quillon.game.coins_3",
                                     "com.quillon.game.coins_4"};

// Looks the amount up in the current catalogue, so it needs a running game, and the product must
// be a coin pack listed there.
std::int32_t CoinsIn(const std::string& product) {
  return ShopData::Current()->GetPackageFromID(product)->As<ShopCoinPackage>()->GetValues().CoinAmount;
}

/// What the store has been paid for.
std::int32_t CoinsPaid(const fs::path& dataFolder) {
  // Counts the ids in the text of the store's file, where a missing file counts as no orders. The
  // quotes are part of the search, so one id cannot match the beginning of a longer one. Two
  // orders of coins_1 and one of coins_2 make 2 * 1000 + 2750 = 4750.
  const std::string ledger = ReadWholeFile(dataFolder / LocalStore::FileName).value_or("");
  std::int32_t coins = 0;
  for (const std::string product : CoinPacks) {
    for (std::size_t at = 0; (at = ledger.find('"' + product + '"', at)) != ledger.npos; ++at)
      coins += CoinsIn(product);
  }
  return coins;
}

// Source of all chance in the last test. Every decision is drawn from one seeded generator, so a
// seed repeats the same series of draws as long as their order in the code is kept.
class Mishaps {
 public:
  explicit Mishaps(std::uint64_t seed) : random_(seed) {}

  // Gives 0 to count - 1; count must be greater than 0.
  int Next(int count) { return int(random_() % std::uint64_t(count)); }

  /// To the file of the records, while the game runs.
  void Befall(const fs::path& file) {
    // Deletes the file, overwrites it with an older backup, moves the backup into its place, or
    // takes a new backup. Until a backup has been taken, the second and third do nothing, and the
    // third uses the backup up.
    switch (Next(4)) {
      case 0:
        fs::remove(file);
        break;
      case 1:
        if (fs::exists(backup_)) fs::copy_file(backup_, file, fs::copy_options::overwrite_existing);
        break;
      case 2:
        if (fs::exists(backup_)) fs::rename(backup_, file);
        break;
      default:
        fs::copy_file(file, backup_, fs::copy_options::overwrite_existing);
    }
  }

 private:
  std::mt19937_64 random_;
  const TemporaryFolder folder_;
  const fs::path backup_ = folder_ / "backup.db";
};

/// One day of his: he buys something, and the game is ended or killed, perhaps in the midst of it.
void BuyAmidMishaps(Mishaps& chance, const PlayerStart& start, const fs::path& killed) {
  // Declared before the player, so that in one case of five the records stay locked until his run
  // is over.
  std::optional<Lock> lock;
  if (chance.Next(5) == 0) lock.emplace(start.Data);
  Player player(start);
  player.Idle();
  player.ClosePopups();
  ASSERT_TRUE(player.Await([] { return IAPController::Instance()->IsInitialized(); }));
  const Product* pack = TestStoreOfRun().Find(CoinPacks[chance.Next(4)]);
  if (pack && !pack->HasReceipt) {
    const bool isDisturbed = chance.Next(2) == 0;
    if (isDisturbed && !lock) chance.Befall(start.Data / "preferences.db");
    Order(player, pack->Id);
    // The copy below is taken 0 to 19 frames after the confirmation, so the kill can fall before,
    // during or after the delivery. On a disturbed day no copy is made, and the next day goes on
    // in the same folder.
    const int frames = chance.Next(20);
    for (int frame = 0; frame < frames; ++frame) player.Frame();
    if (!isDisturbed) fs::copy(start.Data, killed, fs::copy_options::recursive);
  }
  player.Wait(chance.Next(3));
}

TEST(StoreTest, ABuyerHasAllThatHeEverPaidForWhateverHappens) {
  const char* given = std::getenv("QUILLON_SEED");
  // QUILLON_SEED sets the first seed, so that a failed life can be run again, and QUILLON_LONG
  // raises the number of lives from 2 to 50. With a seed of 7 and no long run, the seeds are 7 and
  // 8.
  const std::uint64_t first = given ? std::strtoull(given, nullptr, 10) : 1;
  const std::uint64_t lives = std::getenv("QUILLON_LONG") ? 50 : 2;
  for (std::uint64_t seed = first; seed < first + lives; ++seed) {
    SCOPED_TRACE("QUILLON_SEED=" + std::to_string(seed));
    Mishaps chance(seed);
    const TemporaryFolder folder;
    PlayerStart start = Shopper();
    start.Data = folder / "0";
    {
      // The player lives only for this statement, which sets up folder "0" and ends the run again.
      AwaitStore(*std::make_unique<Player>(start));
    }
    // Later starts must take level and coins from the records. Setting them again would wipe out
    // what had been bought.
    start.Arrange = nullptr;
    start.Level = start.Coins = std::nullopt;
    for (int day = 1; day <= 8; ++day) {
      const fs::path killed = folder / std::to_string(day);
      BuyAmidMishaps(chance, start, killed);
      // After a kill life goes on in the copy, which holds the store's file along with the
      // records. Killed on day 3, the buyer lives in folder "3" until the next kill.
      if (fs::exists(killed)) start.Data = killed;
    }
    Player player(start);
    AwaitStore(player);
    player.Wait(1);
    // Both sides come from the same folder: the balance from the records, and the orders from the
    // store's file beside them.
    EXPECT_EQ(player.Coins(), 100 + CoinsPaid(start.Data));
    // Also catches failed assertions inside BuyAmidMishaps, which leave only that function.
    // Stopping here keeps later lives from burying the seed that failed.
    ASSERT_FALSE(HasFailure());
  }
}

}  // namespace

}  // namespace quillon
