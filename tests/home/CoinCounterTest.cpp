/*
 * Checks that the coin counter at home ends up at the player's real balance, whether the coins
 * come for a name, from a deal bought in a level or flying out of the shop. ShownCoins reads the
 * label itself, and the tests compare it with the balance in the records. Where a wrong count
 * could stay hidden until later, ExpectTruthAfterTheNextWin spends everything, wins a level and
 * watches the label frame by frame.
 */
#include "app/CombinedSceneController.h"
#include "data/records/CurrencyEntity.h"
#include "events/kinds/SpecialOfferType.h"
#include "home/frame/MetaTopView.h"
#include "popups/CombinedPopupManager.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/flights/AnimatedRewardBooster.h"
#include "shop/ShopIcon.h"
#include "shop/Shopping.h"
#include "support/Journey.h"

namespace quillon {
namespace {

RewardAnimationController& Rewards() { return *Game::Instance()->RewardAnimationController; }

/// At home, also while a level is played.
std::int32_t ShownCoins() {
  const Object& home = CombinedSceneController::Instance()->MetaScene->Owner();
  // The label must hold a bare number: stoi throws if no digits lead the text and stops at a
  // separator, so "1,200" would be read as 1.
  return std::stoi(home.GetInChildren<MetaTopView>()->ShopCoin->Get<ShopIcon>()->CoinCount->Content());
}

/// He spends all that he has, and no counter may take back afterwards what he was given before.
void ExpectTruthAfterTheNextWin(Player& player) {
  player.ClosePopups();
  player.Wait(3);
  // Another popup may have opened during the wait.
  player.ClosePopups();
  EXPECT_EQ(ShownCoins(), player.Coins());
  EXPECT_FALSE(Rewards().IsWaitingAnimation());
  player.Game().MainCurrencyEntity->ChangeCoin(-player.Coins(), {});
  player.EnterLevel();
  player.Win();
  // Both begin at 0, the balance after the spending. A counter that still took back 100 coins
  // would show -100 and pull lowest down; one that counted coins twice would push highest above
  // the balance.
  std::int32_t lowest = 0, highest = 0;
  for (int frames = 0; frames < 500; frames++, player.Frame()) {
    lowest = std::min(lowest, ShownCoins());
    highest = std::max(highest, ShownCoins());
  }
  player.ClosePopups();
  EXPECT_EQ(lowest, 0);
  EXPECT_EQ(highest, player.Coins());
  EXPECT_EQ(ShownCoins(), player.Coins());
}

class CoinCounter : public testing::TestWithParam<std::vector<std::string>> {};

TEST_P(CoinCounter, GetsTheCoinsForANameWhereverItIsChosen) {
  PlayerStart start = AtQuietHome(22);
  start.Date = "2027-01-07T10:00:00Z";  // a Thursday, on which all events run
  // With nothing at the start, a balance of exactly 100 means that the name has paid, and paid
  // once.
  start.Coins = 0;
  Player player(start);
  ComeHome(player);
  for (const std::string& button : GetParam()) player.Tap(button);
  player.AwaitPopup("change_name");
  player.Tap("Save");
  ASSERT_TRUE(player.Await([&] { return player.Coins() == 100; }));
  player.Wait(2);
  ExpectTruthAfterTheNextWin(player);
}

// Each list is a path of buttons, tapped in order, whose last one brings up the question for the
// name.
INSTANTIATE_TEST_SUITE_P(Ways, CoinCounter,
                         testing::Values(std::vector<std::string>{"FireworkRainIcon/Inner", "Start"},
                                         std::vector<std::string>{"Profile/Avatar"},
                                         std::vector<std::string>{"LeaderboardIcon/Inner"},
                                         std::vector<std::string>{"ShopTab", "Settings/Button", "Player/Profile"},
                                         std::vector<std::string>{"VisitTab", "Settings/Button", "Player/Profile"}));

TEST(CoinCounterOnTheEditScreen, GetsTheCoinsOfAPlayerInAHurry) {
  Player player(AtQuietHome(22));
  ComeHome(player);
  player.Tap("Profile/Avatar");
  player.AwaitPopup("change_name");
  player.Tap("Save");
  // The tap must come as soon as input is free, while the coins are still on their way.
  ASSERT_TRUE(player.Await([&] { return player.CanTap("EditIcon/Inner") && !player.IsBlocked(); }));
  player.TapNow("EditIcon/Inner");
  player.Wait(0.5);
  ASSERT_EQ(player.Screen(), "edit");
  // Had the coins landed already, the rest would prove nothing about leaving home too early.
  ASSERT_TRUE(Rewards().IsWaitingAnimation());
  player.Wait(5);
  EXPECT_EQ(ShownCoins(), player.Coins());
}

TEST(CoinCounterInALevel, HasSeenTheCoinsOfADealThatWasBoughtThere) {
  PlayerStart start = Shopper();
  Player player(start);
  AwaitStore(player);
  player.EnterLevel();
  CombinedPopupManager::GetInstance()->OpenSpecialOfferPopup(SpecialOfferType::SuperDeal, nullptr,
                                                             /*isUserClick=*/false);
  player.Tap("Content/Buy");
  PayAndGoOn(player);
  EXPECT_EQ(player.Coins(), 2100);
  EXPECT_TRUE(player.Sees("2100"));
  ExpectTruthAfterTheNextWin(player);
}

TEST(FlyingRewards, KeepEverythingWaitingUntilTheLastHasLanded) {
  Player player(Shopper());
  AwaitStore(player);
  TurnToShop(player);
  TapPrice(player, 21);  // coins, and then boosters
  player.Tap("Sheet/Confirm");
  player.AwaitPopup("purchase_success");
  player.Tap("Continue");
  const auto isInTheAir = [] { return World::Find<AnimatedRewardBooster>() != nullptr; };
  ASSERT_TRUE(player.Await(isInTheAir));
  // Ends when the last flying booster is gone. Every frame until then must count as animating and
  // leave the popup's background out of reach.
  while (isInTheAir()) {
    ASSERT_TRUE(Rewards().IsAnimating());
    ASSERT_FALSE(player.CanTap("Popups/Dim"));
    player.Frame();
  }
  // Compared right after the landing, with no time for the counter to catch up.
  EXPECT_EQ(ShownCoins(), player.Coins());
  player.Idle();
  EXPECT_TRUE(player.CanTap("Play"));
}

}  // namespace
}  // namespace quillon
