#include <gtest/gtest.h>
#include <sqlite3.h>

#include "config/models/events/VeskEndlessConfig.h"
#include "data/records/BoosterEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/shop/SeasonPassEntity.h"
#include "data/records/shop/ShopEntity.h"
#include "engine/Run.h"
#include "engine/system/Preferences.h"
#include "features/treasure/EndlessOffers.h"
#include "shop/Shopping.h"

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
  std::size_t Purchases = 1;

  bool operator==(const Goods&) const = default;
  friend void PrintTo(const Goods& goods, std::ostream* out) {
    *out << "coins " << goods.Coins << ", hints " << goods.Hints << ", no ads " << goods.NoAds << ", pass "
         << goods.GoldPass << ", tile sets " << goods.TileSets << ", purchases " << goods.Purchases;
  }
};

Goods GoodsOf(const Player& player, const Goods& before = {}) {
  const GameController& game = player.Game();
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
  std::function<void(const ShopEvents::PurchaseResult&)> Result = [](const auto&) {};
  std::function<void()> Change = [] {};

  Onlooker() { EventBus<>::Register(*this); }
  void OnEvent(ShopEvents::PurchaseResult e) override { Result(e); }
  void OnEvent(CommonEvents::BoosterUpdated) override { Change(); }
};

constexpr const char* Treasure = "com.quillon.game.endless_1";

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
  Goods Gives;
  std::vector<std::int32_t> Amounts = std::vector<std::int32_t>(14);
};
void PrintTo(const Sale& sale, std::ostream* out) { *out << sale.Product; }

class OnceTest : public testing::TestWithParam<Sale> {
 protected:
  ~OnceTest() override { fs::remove_all(wrecks_); }

  /// What a kill at this moment would leave on the disk.
  fs::path Wreck(const Player& player, const char* name) const {
    fs::create_directories(wrecks_);
    fs::copy(player.DataFolder(), wrecks_ / name, fs::copy_options::recursive);
    return wrecks_ / name;
  }

 private:
  const fs::path wrecks_ = fs::temp_directory_path() / ("quillon-wrecks-" + std::to_string(getpid()));
};

TEST_P(OnceTest, TheGoodsComeOnceWhateverHappens) {
  const Sale& sale = GetParam();
  Goods before;
  fs::path afterYes, afterGrant, afterSave;
  {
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
    fs::copy_file(afterYes / LocalStore::FileName, afterSave / LocalStore::FileName,
                  fs::copy_options::overwrite_existing);
    EXPECT_EQ(amounts, sale.Amounts);
    EXPECT_EQ(GoodsOf(player, before), sale.Gives);

    player.Wait(0.5);  // the season's track opens, and hands over the welcome gift of a gold pass
    const Goods once = GoodsOf(player, before);
    TestStoreOfRun().RepeatLastOrder();
    player.Wait(0.5);
    EXPECT_EQ(GoodsOf(player, before), once) << "delivered twice";
  }

  for (const fs::path& wreck : {afterYes, afterGrant, afterSave}) {
    Player player({.Remote = Shopper().Remote, .Data = wreck});
    ASSERT_TRUE(player.Await([] { return TestStoreOfRun().CountOf("complete") == 1; }));
    player.Idle();
    EXPECT_EQ(GoodsOf(player, before), sale.Gives) << "killed after the " << wreck.filename();
    EXPECT_EQ(player.TextAt("Coins/Counter/Amount"), std::to_string(player.Coins())) << wreck.filename();
  }
}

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
  EXPECT_EQ(GoodsOf(player, before), GetParam().Gives);
}

const Sale Sales[] = {
    {"Coins", "com.quillon.game.coins_2", {.Coins = 2750}, {2750, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0}},
    {"Bundle", "com.quillon.game.bundle_1", {.Coins = 5000, .Hints = 4}, {5000, 0, 4, 0, 4, 4, 0, 0, 0, 0, 0, 0, 0, 0}},
    {"Offer", "com.quillon.game.trendy_1", {.Coins = 1200, .Hints = 1}, {1200, 0, 1, 1, 1, 1, 0, 0, 30, 0, 0, 0, 0, 0}},
    {"SuperDeal",
     "bundle_ads_2000_5.99",
     {.Coins = 2000, .NoAds = true},
     {2000, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0}},
    {"NoAds", "remove_ads", {.NoAds = true}},
    {"GoldPass", "com.quillon.game.gold_pass", {.GoldPass = true}, std::vector<std::int32_t>(10)},
    {"PiggyBank", "com.quillon.game.piggy_bank", {.Coins = 1200}},
    {"TileSet", "com.quillon.game.tile_set_2", {.TileSets = 1}},
    {"Treasure", Treasure, {.Coins = 900, .Hints = 1}},
};
INSTANTIATE_TEST_SUITE_P(EachClass, OnceTest, testing::ValuesIn(Sales), [](const auto& one) { return one.param.Name; });

TEST(StoreTest, APurchaseThatTheDiskRefusesStaysWithTheStore) {
  Player player(Shopper());
  AwaitStore(player);
  player.Away(1);
  sqlite3* other = nullptr;
  ASSERT_EQ(sqlite3_open((player.DataFolder() / "preferences.db").c_str(), &other), SQLITE_OK);
  sqlite3_busy_timeout(other, 60'000);
  ASSERT_EQ(sqlite3_exec(other, "BEGIN IMMEDIATE", nullptr, nullptr, nullptr), SQLITE_OK);

  Order(player, "com.quillon.game.coins_1");
  EXPECT_TRUE(player.Await([&] { return player.Coins() == 1100; }));
  EXPECT_EQ(TestStoreOfRun().CountOf("complete"), 0);
  sqlite3_close(other);

  player.Restart();
  ASSERT_TRUE(player.Await([] { return TestStoreOfRun().CountOf("complete") == 1; }));
  EXPECT_EQ(player.Coins(), 1100);
}

TEST(StoreTest, APurchaseThatComesBeforeTheRecordsWaitsAndIsNotCalledComplete) {
  Player player(Shopper());
  AwaitStore(player);
  IAPController& purchases = *IAPController::Instance();
  const Product coins{.Id = "com.quillon.game.coins_1", .TransactionId = "early"};
  auto user = std::exchange(player.Game().UserEntity, nullptr);
  EXPECT_EQ(purchases.OnPurchased(&coins), PurchaseAnswer::Pending);
  player.Game().UserEntity = user;
  EXPECT_EQ(player.Coins(), 100);

  purchases.Initialize();
  EXPECT_EQ(player.Coins(), 1100);
  EXPECT_EQ(purchases.OnPurchased(&coins), PurchaseAnswer::Complete);
  EXPECT_EQ(player.Coins(), 1100);
}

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
  player.Game().SaveManager->StopSaving();
  Run::Current().Preferences().DeleteAll();
  player.Restart();
  AwaitStore(player);
  const Goods goods = GoodsOf(player);
  EXPECT_TRUE(goods.NoAds);
  EXPECT_EQ(goods.TileSets, 1u);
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
  const std::int32_t before = player.Coins();

  Run::Current().Platform().Platform = Platform::Ios;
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
  EXPECT_TRUE(player.Sees("$ 2.99"));
  EXPECT_TRUE(player.Sees("Not ready yet") || player.Sees("NOT READY YET"));
  EXPECT_EQ(player.Popups(), std::vector<std::string>());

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
  EXPECT_FALSE(player.Game().ShopEntity->IsPayer());

  player.Restart();
  player.Idle();
  player.ClosePopups();
  TurnToShop(player);
  player.Wait(1);
  EXPECT_TRUE(player.Sees("$2.99")) << "the store's last price, while it is away again";
}

}  // namespace

}  // namespace quillon
