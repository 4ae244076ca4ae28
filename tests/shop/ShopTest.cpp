/*
 * Checks the shop from single rules up to whole purchases, by calling the calculations directly
 * and by steering a simulated player through the game. A PlayerStart sets the date, level, remote
 * values and piggy bank coins, and a Player runs a game from it. The journeys then share a path:
 * wait for the store, open the shop as a page or as a popup, tap a price, answer the payment
 * sheet, and compare coins, popups and visible texts. The 100 in many sums is the balance that
 * Shopper() starts with. The tests also reach into the running game through singletons such as
 * PopupManager and GameplayScene, so those calls come after a Player has been made.
 */
#include <gtest/gtest.h>

#include "app/content/ContentDownloader.h"
#include "config/models/VeskAutoPopupConfig.h"
#include "data/assets/TileData.h"
#include "data/records/BoosterEntity.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "data/records/shop/SeasonPassEntity.h"
#include "data/records/shop/ShopEntity.h"
#include "engine/Run.h"
#include "engine/core/json/Json.h"
#include "engine/system/web/ContentPacks.h"
#include "framework/popups/PopupManager.h"
#include "framework/widgets/MorvelProgressBar.h"
#include "gameplay/scene/GameplayScene.h"
#include "playtest/Sight.h"
#include "popups/AutoPopupManager.h"
#include "popups/CombinedPopupManager.h"
#include "popups/WarningText.h"
#include "services/SDKController.h"
#include "services/StandIns.h"
#include "shop/Shopping.h"
#include "shop/list/Assortment.h"
#include "shop/offers/OfferRules.h"
#include "shop/piggy/PiggyBankIcon.h"
#include "shop/piggy/PiggyBankPopup.h"
#include "support/Journey.h"

namespace quillon {

namespace {

using Ids = std::vector<std::int32_t>;

// A window lasts 100 seconds and is followed by a pause of 200, so starts lie 300 seconds apart.
// At 1099 the first window still runs; at 1100 it is over, and the answer is already the coming
// one at 1300. The schedule is in seconds, while OfferWindowAt takes and returns milliseconds.
TEST(OfferRulesTest, WindowsComeBackAndOneWithoutAPeriodEnds) {
  VeskShopSpecialItemModel schedule;
  schedule.StartEpochSeconds = 1000, schedule.DurationSeconds = 100, schedule.IntervalSeconds = 200;
  // The last pair lies beyond the range of a signed 32-bit number: 3,000,001,050 - 1000 is
  // 10,000,000 periods of 300 and 50 seconds more, so the start is 3,000,001,000. Arithmetic in 32
  // bits would fail here.
  for (auto [now, start] : {std::pair<std::int64_t, std::int64_t>{0, 1000},
                            {1099, 1000},
                            {1100, 1300},
                            {1399, 1300},
                            {3'000'001'050, 3'000'001'000}})
    EXPECT_EQ(OfferWindowAt(schedule, double(now) * 1000).Start, start * 1000) << now;

  // With duration and pause both zero there is no period to divide by. The moment asked about,
  // 5000 seconds, lies after the start at 1000 and must not fall into any window.
  schedule.DurationSeconds = schedule.IntervalSeconds = 0;
  EXPECT_FALSE(OfferWindowAt(schedule, 5e6).Holds(5e6));
}

// The bar has two straight parts that meet at 64 percent, where the least amount is reached. With
// 500 and 1000 as limits, 250 coins give 64 * 250 / 500 = 32, and 750 give 64 + 36 * 250 / 500 =
// 82. Above the upper limit the value stays at 100.
TEST(PiggyBankTest, TheBarHasItsMarkAtTheLeastAndTokensRoundToEven) {
  for (auto [coins, percent] : {std::pair{0, 0}, {250, 32}, {500, 64}, {750, 82}, {1000, 100}, {1500, 100}})
    EXPECT_EQ(PiggyBankPopup::CalculateSliderValue(coins, 500, 1000), percent) << coins;
  // With both limits at zero neither part of the bar has a length, and the result must be a full
  // bar instead of a division by zero.
  EXPECT_EQ(PiggyBankPopup::CalculateSliderValue(10, 0, 0), 100);
  // Both quotients lie halfway between whole numbers: 25 / 10 = 2.5 goes down to 2 and 35 / 10 =
  // 3.5 goes up to 4. Rounding halves upwards would give 3 in the first case.
  EXPECT_EQ(PiggyBankIconInner::CalculateCoinIncreaseWithToken(25, 10), 2);
  EXPECT_EQ(PiggyBankIconInner::CalculateCoinIncreaseWithToken(35, 10), 4);
}

TEST(AssortmentTest, EachCustomerSeesHisOwn) {
  Player player(Shopper());
  player.Idle();
  // Reduces the assortment to its package IDs in display order, so that one comparison covers both
  // which packages are shown and how they are sorted.
  auto shown = [](const VeskShopConfig* config, const Customer& customer) {
    Ids ids;
    for (const ShopItem& item : Assortment(*ShopData::Current(), config, customer)) ids.push_back(item.Package->ID);
    return ids;
  };
  const ShopEntity nothing, noAds{.PurchasedItemEntities = {{.ID = 1}}}, coins{.PurchasedItemEntities = {{.ID = 11}}};
  const Customer lucky{.Purchases = nothing,
                       .CanBuyGoldPass = true,
                       .CanOpenPiggyBank = true,
                       .RunningOffers = {ShopData::Current()->FirstOfferOf(SpecialOfferType::TrendyBundle)}};

  // Without a config, package 3 stands near the top; the current config of the next line moves it
  // behind 1. Everything else keeps its place, so the two lines together pin down what the config
  // changes.
  EXPECT_EQ(shown(nullptr, lucky), (Ids{2, 32, 3, 21, 22, 23, 24, 1, 11, 12, 13, 14}));
  EXPECT_EQ(shown(CurrentShopConfig(), lucky), (Ids{2, 32, 21, 22, 23, 24, 1, 3, 11, 12, 13, 14}));
  // This customer has bought 11 and may have neither gold pass, piggy bank nor offer, so 2, 3 and
  // 32 are missing. After that purchase 21 and 1 are gone too and the other bundles run downwards
  // from 24, but 11 itself can be bought again.
  EXPECT_EQ(shown(nullptr, {.Purchases = coins}), (Ids{24, 23, 22, 11, 12, 13, 14}));
  EXPECT_EQ(shown(CurrentShopConfig(), {.Purchases = noAds, .IsInPopup = true, .OwnsNoAds = true}),
            (Ids{21, 22, 23, 24, 11, 12, 13, 14}));
  // With 6000 coins missing, the list leaves out 21, 22, 11 and 12, which the first list shows,
  // and keeps the rest in ascending order.
  EXPECT_EQ(shown(nullptr, {.Purchases = nothing, .CoinsMissing = 6000}), (Ids{23, 24, 1, 13, 14}));
}

TEST(ShopJourney, SlipsInRemoteValuesLeaveTheRestOfTheShopWorking) {
  PlayerStart start = Shopper();
  // Each record carries a different slip: an unknown ID, a negative coin amount, an ID listed
  // twice, another product's store name, no store name, and a package in the wrong list. Only the
  // first record of 12 is usable, which is why its price and coins are the ones checked below.
  start.Remote.push_back({"ql_shop_config", R"({"ShopUnlockLevel": 2,
    "ShopCoinPackages": [
      {"ID": 99, "PriceCent": 1, "AndroidPackageID": "unknown", "CoinAmount": 5},
      {"ID": 11, "PriceCent": 199, "AndroidPackageID": "debts", "CoinAmount": -5},
      {"ID": 12, "PriceCent": 350, "AndroidPackageID": "renamed", "CoinAmount": 777},
      {"ID": 13, "PriceCent": 999, "AndroidPackageID": "remove_ads", "CoinAmount": 5},
      {"ID": 12, "PriceCent": 150, "AndroidPackageID": "cheaper", "CoinAmount": 777},
      {"ID": 14, "PriceCent": 999, "CoinAmount": 5}],
    "ShopBundlePackages": [{"ID": 2, "PriceCent": 99, "AndroidPackageID": "gold_pass"}],
    "ShopSpecialPackages": [{"ID": 32, "Tier": 1, "AndroidPackageID": "timeless", "CoinAmount": 5}]})"});
  Player player(start);
  AwaitStore(player);
  EXPECT_FALSE(player.CanTap("TrendyBundleIcon/Inner"));
  // The first record of 12 gives it the store name "renamed", so its former name must no longer
  // lead to a package.
  EXPECT_EQ(ShopData::Current()->GetPackageFromID("com.quillon.game.coins_2"), nullptr);
  for (const char* slip : {"ShopData.json has no package 99", "package 12 is listed twice, and the first record holds",
                           "the record of package 2 is ignored: it is in the wrong list, or its Tier is wrong"}) {
    // Counts instead of searching, so that a warning repeated at every reading of the config fails
    // as well.
    EXPECT_EQ(std::ranges::count(player.Warnings(), JoinText("ql_shop_config: ", slip)), 1) << slip;
  }

  TurnToShop(player);
  TapPrice(player, 12);
  player.Wait(0.2);
  for (const char* row : {"Package11/Card/Buy", "Package13/Card/Buy", "Package14/Card/Buy"})
    EXPECT_FALSE(player.CanTap(row));
  EXPECT_EQ(player.TextAt("Product/Price"), "$3.50");
  PayAndGoOn(player);
  // 100 at the start and 777 from the record of 12, paid at 350 cents, shown as $3.50.
  EXPECT_EQ(player.Coins(), 877);
}

TEST(ShopJourney, WhatHasLostItsPriceIsNotOffered) {
  PlayerStart start = Shopper(/*piggyCoins=*/1200);
  // The prices fail in different ways: a text, a fraction, a negative number and a record whose
  // key is Price instead of PriceCent. Such a package must disappear rather than be sold at a
  // rounded, zero or built-in price.
  start.Remote.push_back({"ql_shop_config", R"({"ShopUnlockLevel": 2,
    "ShopBasePackages": [{"ID": 3, "PriceCent": "$1.99", "AndroidPackageID": "piggy"}],
    "ShopCoinPackages": [{"ID": 11, "PriceCent": 1.99, "AndroidPackageID": "coins_1", "CoinAmount": 1000},
                         {"ID": 12, "PriceCent": -499, "AndroidPackageID": "coins_2", "CoinAmount": 2750}],
    "ShopSpecialPackages": [{"ID": 31, "Tier": 1, "Price": 599, "AndroidPackageID": "deal", "CoinAmount": 2000}]})"});
  // A tile set has two prices that are judged apart. 41 has a broken money price but costs 60
  // gems, and 42 has a broken gem price but costs 299 cents, so each row must keep exactly one of
  // its two buttons.
  start.Remote.push_back({"ql_cosmetic_config", R"({"UnlockLevel": 25, "ShopCosmeticPackages": [
    {"ID": 41, "TileSetIndex": 1, "CosmeticCurrencyCost": 60, "PriceCent": 1.99, "AndroidPackageID": "tiles_1"},
    {"ID": 42, "TileSetIndex": 2, "CosmeticCurrencyCost": -9, "PriceCent": 299, "AndroidPackageID": "tiles_2"},
    {"ID": 49, "TileSetIndex": 9, "CosmeticCurrencyCost": 60}]})"});  // for a later version of the game
  Player player(start);
  AwaitStore(player);
  EXPECT_FALSE(player.CanTap("PiggyBankIcon/Inner"));
  player.Tap("TileSets/Button");
  player.Wait(2);
  player.Tap("Popups/Dim");  // its tooltip
  player.Idle();
  EXPECT_TRUE(player.CanTap("TileSetRow#2/Card/Buy/Gems"));
  EXPECT_FALSE(player.CanTap("TileSetRow#2/Card/Buy/Money"));
  EXPECT_TRUE(player.CanTap("TileSetRow#3/Card/Buy/Money"));
  EXPECT_FALSE(player.CanTap("TileSetRow#3/Card/Buy/Gems"));
  player.ClosePopups();

  TurnToShop(player);
  TapPrice(player, 13);  // it stands below all others
  player.Tap("Sheet/Cancel");
  player.Idle();
  for (const char* row : {"Package3/Card/Buy", "Package11/Card/Buy", "Package12/Card/Buy"})
    EXPECT_FALSE(player.CanTap(row)) << row;
}

TEST(ShopJourney, ThePageAndThePopupSellAndAnalyticsHears) {
  // Buys once on the page and once in the popup within the same run, so that the second purchase
  // also shows whether the first left anything behind, such as an open popup or a row already
  // sold.
  Player player(Shopper());
  AwaitStore(player);
  TurnToShop(player);
  TapPrice(player, 21);
  PayAndGoOn(player);
  // 100 at the start and 1500 from package 21. The text of the counter is read, not the saved
  // balance, so a counter that isn't refreshed fails here.
  EXPECT_EQ(player.TextAt("Coins/Counter/Amount"), "1600");
  EXPECT_TRUE(player.CanTap("Play"));

  std::vector<std::string> reports;
  for (const JsonValue& event : CallsOf(AnalyticsService(), "event")) {
    // Events are picked by the price in their serialized form, whatever field holds it. Exactly
    // one may carry it, since a second would count the sale twice.
    if (ToJson(event).find("$2.99") != std::string::npos) reports.push_back(ToJson(event));
  }
  ASSERT_EQ(reports.size(), 1u);
  EXPECT_NE(reports[0].find("com.quillon.game.bundle_first"), std::string::npos) << reports[0];
  EXPECT_EQ(AttributionService().CountOf("purchase"), 1);

  player.Tap("Counter/More");
  player.Wait(1);
  EXPECT_FALSE(player.Sees("Welcome Bundle"));
  EXPECT_EQ(player.CutTexts(), Lines());
  TapPrice(player, 1);
  PayAndGoOn(player);
  EXPECT_TRUE(player.Game().UserEntity->NoAdsPurchased);
  EXPECT_EQ(player.Popups(), Lines());
  EXPECT_EQ(player.Warnings(), Lines());
}

TEST(ShopJourney, WhoHasLostCanCancelOrBuyTheCoinsToPlayOn) {
  Player player(Shopper());
  player.EnterLevel();
  player.Lose();
  player.Tap("PlayOnCoin");
  TapPrice(player, 11);
  player.Tap("Sheet/Cancel");
  // Closing the shop can bring up a "rewarded" popup before the lost level shows again. It is left
  // with Back when it appears, so the helper ends at "level_fail" in both cases.
  auto leaveShop = [&player] {
    player.AwaitPopup("shop");
    player.Tap("Bar/Close");
    player.Idle();
    if (player.IsOpen("rewarded")) player.Back();
    player.AwaitPopup("level_fail");
  };
  leaveShop();
  EXPECT_EQ(player.Coins(), 100);

  // The shop is first opened from the coin bar and left again, so the later purchase through
  // PlayOnCoin must follow its own purpose and not that of the earlier visit.
  player.Tap("LevelFailPopup/Bar/Coins");
  leaveShop();
  player.Tap("PlayOnCoin");
  TapPrice(player, 11);
  PayAndGoOn(player);
  // The shop was opened to pay for playing on, so the 1000 coins bought are followed at once by
  // the 600 that it costs, leaving 500, and the level continues without another tap.
  EXPECT_EQ(player.Coins(), 100 + 1000 - 600);
  EXPECT_EQ(player.Popups(), Lines());
  EXPECT_EQ(player.Screen(), "level");
}

// The counterpart of the test before it: here the shop is opened from the coin bar, so the
// purchase must not spend anything on playing on. All 1100 coins remain and the popup of the lost
// level stays open. A cancelled payment in between must not change that purpose.
TEST(ShopJourney, CoinsBoughtForTheirOwnSakeLeaveALostLevelToThePlayer) {
  Player player(Shopper());
  player.EnterLevel();
  player.Lose();
  player.Tap("LevelFailPopup/Bar/Coins");
  TapPrice(player, 11);
  player.Tap("Sheet/Cancel");
  player.AwaitPopup("shop");
  TapPrice(player, 11);
  PayAndGoOn(player);
  EXPECT_EQ(player.Coins(), 100 + 1000);
  EXPECT_TRUE(player.IsOpen("level_fail"));
}

TEST(ShopJourney, TheGoldPassRowOverALostLevelLeadsToItsOfferAndBack) {
  Player player(Shopper());
  AwaitStore(player);
  player.EnterLevel();
  player.Lose();
  player.Tap("PlayOnCoin");
  TapPrice(player, 2);
  player.Wait(1);
  // The offer now covers the shop, so the row beneath it must not take a second tap. Back then
  // closes just the offer, which the next tap on the same row relies on.
  EXPECT_FALSE(player.CanTap("Package2/Card/Buy"));
  player.Back();

  TapPrice(player, 2);
  player.Tap("SeasonGoldPassOffer/Buy");
  player.Tap("Sheet/Cancel");
  player.Tap("SeasonGoldPassOffer/Buy");
  player.Tap("Sheet/Confirm");
  player.AwaitPopup("seasonpass_purchase_success_gameplay");
  EXPECT_EQ(player.CutTexts(), Lines());
  player.Tap("SeasonPassPurchaseSuccessPopup/Continue");
  player.Idle();
  // Only the lost level may remain open: the gold pass doesn't pay for playing on, so the shop and
  // the offer close but the player still has to choose.
  EXPECT_EQ(player.Popups(), Lines{"level_fail"});
  EXPECT_TRUE(player.CanTap("PlayOnCoin"));
  EXPECT_EQ(player.TextAt("LevelFailPopup/Bar/Coins/Amount"), std::to_string(100 + WelcomeCoins()));
  EXPECT_EQ(player.Coins(), 100 + WelcomeCoins()) << "its welcome gift, here and now";

  player.Tap("LevelFailPopup/Frame/Close");
  player.Idle();
  player.ClosePopups();
  // Opening the season at home is a second occasion on which the welcome coins could be paid out,
  // so the balance is compared again after it has had time to do so.
  player.Tap("SeasonIcon/Inner");
  player.Wait(4);
  EXPECT_EQ(player.Coins(), 100 + WelcomeCoins()) << "and only there";
}

TEST(ShopJourney, TimeForTheExtraSlotOpensItInTheLevelInWhichItIsBought) {
  Player player(Shopper());
  AwaitStore(player);
  player.EnterLevel();
  const BoosterEntity& stock = *player.Game().BoosterEntity;
  // The count is copied before the purchase, while stock refers to the live entity. The slot must
  // open by the time bought, so the number of single boosters has to be the same afterwards.
  const std::int32_t slots = stock.GetGameplayBoosterCount(GameplayBoosterType::PlusOne);
  player.Tap("Coins/Counter/More");
  TapPrice(player, 32);
  PayAndGoOn(player);
  player.Wait(0.5);
  EXPECT_TRUE(GameplayScene::Instance()->IsPlusOneActive());
  EXPECT_EQ(stock.GetGameplayBoosterCount(GameplayBoosterType::PlusOne), slots);
}

TEST(ShopJourney, TimeForTheExtraSlotMakesRoomInATrayThatIsFull) {
  Player player(Shopper());
  AwaitStore(player);
  player.EnterLevel();
  player.Lose();
  player.Tap("PlayOnCoin");
  TapPrice(player, 32);
  PayAndGoOn(player);
  EXPECT_EQ(player.Popups(), Lines());
  EXPECT_TRUE(GameplayScene::Instance()->IsPlusOneActive());
  // The bundle's 1200 coins are added, but the 600 for playing on are not taken although
  // PlayOnCoin opened the shop, because the extra slot already makes room in the tray.
  EXPECT_EQ(player.Coins(), 100 + 1200) << "nothing is left to pay for";
  const std::size_t tiles = GameplayScene::Instance()->TilesInPlay().size();
  player.Tap("Boosters/Undo/Button");
  player.Idle();
  // Undo must still have the last move to take back: one tile returns from the tray to the board,
  // so the count in play rises by one.
  EXPECT_EQ(GameplayScene::Instance()->TilesInPlay().size(), tiles + 1);
}

TEST(ShopJourney, ABundleTellsWhichOfItsBoostersMustWaitForWhichLevel) {
  Player player(AtQuietHome(6));
  AwaitStore(player);
  TurnToShop(player);
  player.Wait(1);
  // The player is at level 6, so a lock for level 4 is no longer shown, while those for 7 and 14
  // are. One win brings him to 7, after which that lock has to go too.
  const std::string boosters = "Package21/Card/Panel/Boosters/";
  EXPECT_FALSE(player.Sees("Level 4"));
  EXPECT_EQ(player.TextAt(boosters + "Second/Lock/Level"), "Level 7");
  EXPECT_EQ(player.TextAt(boosters + "Fourth/Lock/Level"), "Level 14");
  EXPECT_EQ(player.CutTexts(), Lines());
  player.Tap("HomeTab");
  WinAndComeHome(player);
  TurnToShop(player);
  player.Wait(1.5);
  EXPECT_FALSE(player.Sees("Level 7"));
}

TEST(ShopJourney, CoinsBoughtOverAnotherPopupReachTheCounter) {
  Player player(Shopper());
  AwaitStore(player);
  player.Back();
  player.AwaitPopup("meta_quit");
  CombinedPopupManager::GetInstance()->ShowShopPopup(/*isMeta=*/true);  // as a second finger can
  TapPrice(player, 11);
  player.Tap("Sheet/Confirm");
  player.Tap("Content/Continue");
  player.ClosePopups();
  player.Wait(3);
  // Comes first because the comparison below would also hold if no coins had arrived and both
  // sides were still 100.
  EXPECT_GT(player.Coins(), 100);
  EXPECT_EQ(player.TextAt("Coins/Counter/Amount"), std::to_string(player.Coins()));
}

TEST(ShopJourney, AnOfferBringsItsNextTierInItsNextWindow) {
  Player player(Shopper());
  // Each round checks one tier's price in the popup and on the page, buys it, and lets a week pass
  // to reach the offer's next window. Once a tier is bought the icon must go until then. After the
  // third there is no further tier, so the icon stays away.
  for (const char* price : {"$1.99", "$4.99", "$9.99"}) {
    AwaitStore(player);
    player.Tap("TrendyBundleIcon/Inner");
    player.AwaitPopup("special_offer");
    EXPECT_EQ(player.TextAt("Content/Buy/Content/Label"), price);
    player.Tap("Close");
    TurnToShop(player);
    player.Wait(1);
    EXPECT_EQ(player.TextAt("Package32/Card/Buy/Content/Label"), price) << "on the page too";
    player.Tap("HomeTab");
    player.Tap("TrendyBundleIcon/Inner");
    player.Tap("Content/Buy");
    PayAndGoOn(player);
    EXPECT_FALSE(player.CanTap("TrendyBundleIcon/Inner"));
    player.Away(7 * Player::Day);
    player.ClosePopups();
  }
  player.Idle();
  EXPECT_FALSE(player.CanTap("TrendyBundleIcon/Inner"));
  // The tiers bring 1200, 3300 and 7000 coins, 11,600 in all with the 100 at the start, so each
  // has been delivered once.
  EXPECT_EQ(player.Coins(), 100 + 1200 + 3300 + 7000);
}

TEST(ShopJourney, ATierThatIsDeliveredAfterItsWindowLeavesTheNextOnSale) {
  PlayerStart start = Shopper();
  start.Date = "2027-01-06T23:59:30Z";
  Player player(start);
  AwaitStore(player);
  // The clock stands 30 seconds before midnight and the store takes 40 to answer, so the tap falls
  // on 6 January and the delivery on the 7th. The wait below allows 60 seconds because it has to
  // outlast that answer.
  TestStoreOfRun().AnswerSeconds = 40;
  player.Tap("TrendyBundleIcon/Inner");
  player.Tap("Content/Buy");
  player.Tap("Sheet/Confirm");
  ASSERT_TRUE(player.Await([&] { return player.IsOpen("purchase_success"); }, 60));
  player.Tap("Continue");
  player.Away(5 * Player::Day);
  AwaitStore(player);
  player.Tap("TrendyBundleIcon/Inner");
  player.AwaitPopup("special_offer");
  // The late delivery must count for the tier that was bought. If it were booked on the next one,
  // the price of $4.99 would be skipped.
  EXPECT_EQ(player.TextAt("Content/Buy/Content/Label"), "$4.99");
}

TEST(ShopJourney, ThePageFollowsTheOffersWhileThePlayerStaysAtHome) {
  Player player(Shopper());
  AwaitStore(player);
  TurnToShop(player);
  player.Wait(1);
  EXPECT_TRUE(player.Sees("Trendy Bundle"));
  // The player stays on the shop page while four days pass, so the rows have to change without the
  // page being opened anew.
  player.Away(4 * Player::Day);
  player.Wait(3);
  EXPECT_FALSE(player.Sees("Trendy Bundle"));
  EXPECT_TRUE(player.Sees("Makeover Bundle"));
}

TEST(ShopJourney, ABundleOfLivesIsSoldAndItsBuyerCanBeSparedTheOffers) {
  PlayerStart start = Shopper();
  // The bundle gives 50 coins and unlimited lives for 7,200,000 ms, which the card shows as 2h.
  // The same values also hide the Trendy and Makeover offers from buyers, but an offer already
  // running stays until its window ends.
  start.Remote.push_back({"ql_shop_config", R"({"IsNewLogic": true, "HideTrendyMakeoverFromPurchasers": true,
    "ShopBundlePackages": [ {"ID": 22, "PriceCent": 999, "Priority": 200, "AndroidPackageID": "lives", "CoinAmount": 50, "BundleBoosterItemsExtra":
      [{"IsTimedBooster": true, "TimedBoosterType": "UnlimitedLife", "DurationMs": 7200000}]}]})"});
  Player player(start);
  AwaitStore(player);
  TurnToShop(player);
  player.Wait(1);
  EXPECT_EQ(player.TextAt("Package22/Card/Panel/Lives/Time"), "2h");
  TapPrice(player, 22);
  PayAndGoOn(player);
  EXPECT_EQ(player.Coins(), 150);
  EXPECT_TRUE(player.CanTap("TrendyBundleIcon/Inner")) << "until its window ends";

  player.Restart(7 * Player::Day);
  AwaitStore(player);
  EXPECT_FALSE(player.CanTap("TrendyBundleIcon/Inner"));
  TurnToShop(player);
  player.Wait(1);
  EXPECT_FALSE(player.Sees("Trendy Bundle"));
}

TEST(ShopJourney, NoPriceCanBeTappedBetweenTheYesAndTheThanks) {
  Player player(Shopper());
  AwaitStore(player);
  player.Tap("Counter/More");
  TapPrice(player, 21);
  player.Tap("Sheet/Confirm");
  // Looks at the tappable buttons before each of 90 frames, since a price that is open for a
  // single frame between two popups would be enough for a second purchase.
  for (int frame = 0; frame < 90; ++frame, player.Frame()) {
    for (const std::string& button : player.Buttons()) ASSERT_FALSE(button.ends_with("/Buy")) << button << frame;
  }
  EXPECT_EQ(player.Popups(), Lines{"purchase_success"});
}

TEST(ShopJourney, ThePiggyBankIsFilledAndBought) {
  PlayerStart start = Shopper(990);
  start.Level = 21;
  // Assigning replaces the whole list of remote values instead of adding to it, so this rule for
  // the piggy bank is the only one set here.
  start.Remote = {OnlyOpens({FeatureID::PiggyBank}, AutoPopupOpenRule::OpenAfterSelfToken)};
  Player player(start);
  AwaitStore(player);
  player.Tap("PiggyBankIcon/Inner");
  player.Tap("Content/Buy");
  player.Wait(1.2);
  EXPECT_TRUE(player.Sees("SAVE A LITTLE MORE FIRST"));
  // The last active popup is the one on top. The cast to a reference throws if that isn't the
  // piggy bank, so a wrong popup can't pass unnoticed.
  const auto& popup = dynamic_cast<const PiggyBankPopup&>(*PopupManager::Instance()->ActivePopups().back());
  const float messageTop = popup.WarningText->WarningContainer->Place().WorldCorners()[2].y;
  EXPECT_LT(messageTop, popup.ProgressBar->Place().WorldCorners()[0].y) << "it hides how much is missing";

  player.EnterLevel();
  player.Win();
  ASSERT_TRUE(player.Await(
      [&] {
        // The condition acts as well as asks: other popups that follow a win are left with Back,
        // but only while input isn't blocked, until the piggy bank opens by itself.
        if (!player.Popups().empty() && !player.IsOpen("piggy_bank") && !player.IsBlocked()) player.Back();
        return player.IsOpen("piggy_bank");
      },
      60));
  // Read after the win, so that coins earned by the level itself don't enter the sum. The 990
  // saved coins have grown by 25 to 1015, which is now enough to buy.
  const std::int32_t before = player.Coins();
  player.Tap("Content/Buy");
  PayAndGoOn(player);
  player.ClosePopups();
  EXPECT_EQ(player.Coins(), before + 1015);
  EXPECT_EQ(player.TextAt("Coins/Counter/Amount"), std::to_string(before + 1015));
  EXPECT_EQ(player.TextAt("PiggyBankIcon/Inner/Plate/Label"), "0");
}

/// Home is come to again and again, as long as it takes.
static bool Comes(Player& player, std::string_view popup, int visits) {
  // Each visit leaves up to six popups with Back. Once "meta_quit" appears there was nothing else
  // to close, so the visit ends, and entering and leaving a level makes the next one. On success
  // the popup is left open for the caller to close.
  for (; visits > 0; visits--) {
    for (int others = 0; others < 6; others++) {
      player.Idle();
      player.Wait(2);
      if (player.IsOpen(popup)) return true;
      player.Back();
      if (player.IsOpen("meta_quit")) break;
    }
    player.ClosePopups();
    player.EnterLevel();
    player.Tap("TopView/Back");
  }
  return false;
}

TEST(ShopJourney, AFullPiggyBankSpeaksUpOnceADay) {
  PlayerStart start = Shopper(5000);
  start.Remote.clear();
  start.Date = "2027-01-10T10:00:00Z";  // a Sunday, on which no event has tokens to fly
  Player player(start);
  EXPECT_TRUE(Comes(player, "piggy_bank", 3));
  player.ClosePopups();
  // Three more visits on the same day must not bring the popup again, though the bank is still
  // full. After a day away it may come once more.
  EXPECT_FALSE(Comes(player, "piggy_bank", 3));
  player.Away(Player::Day);
  EXPECT_TRUE(Comes(player, "piggy_bank", 3));
}

TEST(ShopJourney, ThePiggyBankKeepsWhatIsInIt) {
  PlayerStart start = Shopper();
  start.Level = 18;
  Player player(start);
  // Goes through player.Game() at each call, so it also reads the right state after the restart
  // below.
  const auto coins = [&] { return player.Game().RewardMechanicEntity->PiggyBank.CurrentPiggyPoint; };
  WinAndComeHome(player);
  ASSERT_EQ(coins(), 250);
  // The new limit of 100 lies below the 250 already saved. A restart must not cut the bank down to
  // it, and a further win must neither add coins nor cut it.
  player.SetRemote("ql_piggy_bank", R"({"UnlockLevel": 18, "MaxValue": 100, "CoinRewardConsecutive": [25]})");
  player.Restart();
  ComeHome(player);
  EXPECT_EQ(coins(), 250);
  WinAndComeHome(player);
  EXPECT_EQ(coins(), 250) << "a lower limit takes nothing out";
}

TEST(ShopJourney, TheCoinsOfEveryWinFlyTheWholeWayIntoThePiggyBank) {
  Player player(Shopper());
  AwaitStore(player);
  const Ref<PiggyBankIconInner> bank = World::FindAll<PiggyBankIconInner>().at(0);
  const PiggyBankEntity& saved = Game::Instance()->RewardMechanicEntity->PiggyBank;
  // The last of the token images stands for the whole flight. It must be hidden before a win,
  // appear at its starting place and vanish at the bank.
  const Ref<Image> coin = bank->Tokens.back();
  const Vec2 start = coin->Place().AnchoredPosition();
  auto isSeen = [&] { return coin->Owner().IsActive() && coin->Tint.a > 0; };

  // The second round matters because the same image is used again: if it weren't put back after
  // the first flight, it would start from the bank.
  for (int win = 0; win < 2; win++) {
    ASSERT_FALSE(isSeen());
    player.EnterLevel();
    player.Win();
    ASSERT_TRUE(player.Await(isSeen));
    EXPECT_EQ(coin->Place().AnchoredPosition(), start);
    ASSERT_TRUE(player.Await([&] { return !isSeen(); }));
    EXPECT_LT((coin->Place().Position() - bank->Place().Position()).Length(), 0.01f);
    EXPECT_EQ(bank->CoinCount->Content(), std::to_string(saved.CurrentPiggyPoint));
    player.ClosePopups();
  }
}

TEST(ShopJourney, TheFirstAdBringsTheSuperDealAndAWordAboutTheShop) {
  PlayerStart start = Shopper();
  start.Remote.push_back({"ql_interstitial_config", R"({"IgnoreFirstSession": false,
    "InterstitialModels": [{"Type": "LevelPass", "UnlockLevel": 1, "TriggerCaps": [1], "SharedCapTypes": ["LevelPass"]}]})"});
  Player player(start);
  AwaitStore(player);
  EXPECT_FALSE(player.CanTap("SuperDealIcon/Inner"));
  player.EnterLevel();
  player.Wait(25);  // an ad is loaded
  player.Win();
  // Taps Continue whenever it can be tapped, until the screen is "outside", where the ad is closed
  // with Done.
  ASSERT_TRUE(player.Await([&] {
    if (player.CanTap("Continue")) player.TapNow("Continue");
    return player.Screen() == "outside";
  }));
  player.Tap("Done");
  player.Idle();
  player.ClosePopups();
  // Taken after the win and its popups, so the difference is the deal's 2000 coins alone.
  const std::int32_t before = player.Coins();

  player.Tap("SuperDealIcon/Inner");
  player.Tap("Content/Buy");
  PayAndGoOn(player);
  EXPECT_EQ(player.Coins(), before + 2000);
  EXPECT_FALSE(player.CanTap("SuperDealIcon/Inner"));

  player.Tap("Play");
  ASSERT_TRUE(player.Await([&] { return player.Sees("The shop is open"); }));
  player.Tap("Counter/More");
  player.AwaitPopup("shop");
  EXPECT_FALSE(player.Sees("The shop is open"));
}

TEST(ShopJourney, AnOfferComesByItselfAfterAWin) {
  PlayerStart start = Shopper();
  start.Remote.clear();
  Player player(start);
  player.Idle();
  player.Restart();  // it waits for the second session
  player.EnterLevel();
  player.Win();
  EXPECT_TRUE(player.Await(
      [&] {
        if (!player.Popups().empty() && !player.IsOpen("special_offer") && !player.IsBlocked()) player.Back();
        return player.IsOpen("special_offer");
      },
      60));
}

TEST(ShopJourney, TheSuperDealWaitsForItsTurnAfterCertainAds) {
  PlayerStart start = Shopper();
  start.Remote.clear();
  Player player(start);
  player.Idle();
  player.ClosePopups();
  SDKController::Instance()->AnalyticsEntity->SeenFirstAd = true;
  // The deal is due when the number of ads is a multiple of 5, so 5 and 15 bring it and 4 and 6
  // don't. It comes only on the first visit home with that number; the second visit finds the
  // count unchanged and must stay quiet.
  for (const std::int32_t ads : {4, 5, 6, 15}) {
    SCOPED_TRACE(ads);
    SDKController::Instance()->InterstitialCount = ads;
    for (const bool isFirstVisit : {true, false}) {
      player.EnterLevel();
      player.Tap("TopView/Back");
      player.Idle();
      player.Wait(2);
      // Other offers use the same popup, so the text 2000 tells the super deal from them.
      EXPECT_EQ(player.IsOpen("special_offer") && player.Sees("2000"), isFirstVisit && ads % 5 == 0);
      player.ClosePopups();
    }
  }
}

TEST(LifeOfferTest, IsSoldOnceInAWindow) {
  Player player(Shopper());
  AwaitStore(player);
  player.Game().MainCurrencyEntity->Lives = 0;
  PopupManager::Instance()->ShowSample("LifePopup");
  player.Tap("LifeRefillOffer/Card/Buy");
  PayAndGoOn(player);
  player.ClosePopups();
  // The offer adds 1200 coins and the refill costs 120 of them, which leaves 1180.
  EXPECT_EQ(player.Coins(), 100 + 1200 - 120) << "the lives are refilled from it";

  player.Game().MainCurrencyEntity->Lives = 0;
  PopupManager::Instance()->ShowSample("LifePopup");
  player.Idle();
  EXPECT_FALSE(player.CanTap("LifeRefillOffer/Card/Buy"));
}

TEST(ShopJourney, ThePiggyBanksRowGoesWithItsCoins) {
  Player player(Shopper(1200));
  AwaitStore(player);
  TurnToShop(player);
  TapPrice(player, 3);
  PayAndGoOn(player);
  // The 1200 coins from the bank join the 100 at the start.
  EXPECT_EQ(player.TextAt("Coins/Counter/Amount"), "1300");
  TurnToShop(player);
  player.Wait(1);
  // Shows that the page has its rows, without which the missing piggy bank below would prove
  // nothing.
  EXPECT_TRUE(player.CanTap("Package11/Card/Buy"));
  EXPECT_FALSE(player.Sees("Piggy Bank"));
}

TEST(ShopJourney, ATileSetIsBoughtForMoney) {
  Player player(Shopper());
  AwaitStore(player);
  player.Tap("TileSets/Button");
  player.Wait(2);
  player.Tap("Popups/Dim");  // its tooltip
  player.Idle();
  // Kept in a variable because the search returns an iterator into it, which is still used after
  // the search.
  const Lines buttons = player.Buttons();
  const auto price = std::ranges::find_if(buttons, [](const std::string& path) { return path.ends_with("Buy/Money"); });
  ASSERT_NE(price, buttons.end());
  player.Tap(*price);
  PayAndGoOn(player);
  // Buying a tile set also selects it, without a visit to the settings.
  EXPECT_EQ(player.Game().UserEntity->CosmeticSettingsEntity->SelectedTileSet, 1);
}

PlayerStart PlaysWithSeaside() {
  PlayerStart start = Shopper();
  // The capture copies Shopper's own arrangement before the assignment replaces it, so the new one
  // can run it first. Calling start.Arrange by name inside would lead back to itself. The
  // assignment below then sets the whole cosmetic entity, so fields not named there fall back to
  // their defaults.
  start.Arrange = [quiet = start.Arrange](Game& game) {
    quiet(game);
    *game.UserEntity->CosmeticSettingsEntity = {.AvailableTileSets = {0, 1}, .SelectedTileSet = 1};
  };
  return start;
}

bool IsSeasideOnTheBoard(Player& player) {
  player.EnterLevel();
  const std::string face = Sight::Tiles().front().Face;
  const auto seaside = ContentDownloader::Instance()->GetTileSetContent(1);
  // Content that isn't there yet counts as no. The closing quote makes the name match in full:
  // without it a face "a1" would also be found in "a10".
  return seaside && ToJson(*seaside).find("face/" + face + '"') != std::string::npos;
}

TEST(ShopJourney, AChosenTileSetIsPlayedWithAlsoIfItsPackComesLate) {
  {
    // The braces end this player before the second starts. Here the pack arrives slowly, at 1000
    // bytes per second, but within the minute before the level is entered.
    Player player(PlaysWithSeaside());
    Run::Current().ContentPacks().BytesPerSecond = 1000;
    player.Wait(60);
    EXPECT_TRUE(IsSeasideOnTheBoard(player));
  }
  // Not at the start, and it isn't sold any more, so that nothing else asks for it.
  PlayerStart start = PlaysWithSeaside();
  start.Remote.emplace_back("ql_cosmetic_config", R"({"UnlockLevel": 25, "ShopCosmeticPackages": []})");
  Player player(start);
  auto& faults = Run::Current().ContentPacks().Faults;
  // The fault is set before the first level and cleared after it. That level must still be
  // playable with other tiles, and the chosen set has to be fetched again by the next one.
  faults["tile_sets_1"] = ContentPacks::Fault::Fails;
  EXPECT_FALSE(IsSeasideOnTheBoard(player));
  faults.clear();
  WinAndComeHome(player);
  EXPECT_TRUE(IsSeasideOnTheBoard(player));
}

TEST(ShopJourney, ATileSetThatIsDeliveredAfterItsSaleHasEndedCanBeChosen) {
  Player player(Shopper());
  AwaitStore(player);
  TestStoreOfRun().AnswerSeconds = 60;
  // Asks for the purchase by event instead of by a tap. The answer takes 60 seconds, so the sale
  // ends and the game is killed while the payment is still open.
  EventBus<ShopEvents::PurchasePackageClick>::Raise({.RequestedPackageID = "com.quillon.game.tile_set_1"});
  player.Tap("Sheet/Confirm");
  player.SetRemote("ql_cosmetic_config", R"({"UnlockLevel": 90, "ShopCosmeticPackages": []})");
  player.Kill();
  // Delivery must be completed once after the restart, although the tile set is no longer in the
  // config. It then has to be listed in the settings because the player owns it.
  ASSERT_TRUE(player.Await([] { return TestStoreOfRun().CountOf("complete") == 1; }));
  player.ClosePopups();
  player.Tap("TileSets/Button");
  player.AwaitPopup("cosmetic_settings");
  player.Idle();
  EXPECT_TRUE(player.Sees("Seaside"));
}

}  // namespace

}  // namespace quillon
