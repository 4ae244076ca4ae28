/*
 * Drives the popups around a level's start through a simulated player and compares what is on the
 * screen with the saved data. The fixture gives each test a home screen at level 60, with popups
 * closed and no coins. A test then sets stock, lives or coins directly, opens a popup and taps its
 * widgets by name. Popups need time to react, so waiting or idling has to come between a tap and
 * the checks that depend on it.
 */
#include <gtest/gtest.h>

#include "config/models/VeskGeneralEconomyConfig.h"
#include "data/Game.h"
#include "data/assets/BoosterController.h"
#include "data/assets/BoosterData.h"
#include "data/assets/GameData.h"
#include "data/persistence/SaveManager.h"
#include "data/records/BoosterEntity.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/TimedBoosterEntity.h"
#include "data/records/TutorialEntity.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "engine/scene/World.h"
#include "framework/widgets/CurvedText.h"
#include "gameplay/boosters/PreBooster.h"
#include "gameplay/start/BoosterUnlockPopup.h"
#include "gameplay/start/LevelStartPopup.h"
#include "gameplay/start/LifePopup.h"
#include "playtest/Player.h"
#include "popups/CombinedPopupManager.h"
#include "popups/widgets/AnimatedRibbon.h"
#include "popups/widgets/AutoHidingContent.h"
#include "services/MediationSDKController.h"
#include "support/Heard.h"
#include "support/QuietHome.h"

namespace quillon {
namespace {

using Lines = std::vector<std::string>;

CombinedPopupManager& Popups() { return *CombinedPopupManager::GetInstance(); }

class LevelPopups : public testing::Test {
 protected:
  // The player is built by its member initializer before this body runs, so the popups closed here
  // are those that came up with the home screen.
  LevelPopups() {
    player.ClosePopups();
    player.Game().MainCurrencyEntity->Coins = 0;
  }
  std::vector<PreBoosterType>& Chosen() { return player.Game().SaveManager->LoadedData.ActivePreBoosterTypes; }
  BoosterEntity& Stock() { return *player.Game().BoosterEntity; }
  /// As the shop does it.
  void BuyCoins(std::int32_t coins) {
    while (player.IsOpen("shop")) Popups().ActivePopups().back()->ClosePopupClick(true);
    // The coins are in the wallet before the result is announced, so whatever resumes on that
    // event can already pay.
    player.Game().MainCurrencyEntity->ChangeCoin(coins, {});
    EventBus<ShopEvents::PurchaseResult>::Raise({.IsSuccess = true, .ShowResultPopup = true});
    player.Tap("PurchaseSuccessPopup/Content/Continue");
    player.Wait(0.5);
  }
  Player player{AtQuietHome(60)};
};

TEST_F(LevelPopups, ALevelStartsAgainOrEndsAtHome) {
  player.EnterLevel();
  // Listening starts after the level was entered, so that only restarts asked for by the popup are
  // counted.
  Heard<GameplayEvents::RestartLevel> restarts;
  Popups().ShowLevelStartPopup(true, false, true);
  player.AwaitPopup("level_restart");
  player.Wait(0.5);
  EXPECT_TRUE(player.Sees("Try again") && player.Sees("Level 60"));
  player.Tap("LevelStartPopup/Content/Play");
  player.Idle();
  EXPECT_EQ(restarts.Events.size(), 1u);

  // The same popup again, but closing it gives the level up and leads home.
  Popups().ShowLevelStartPopup(true, false, true);
  player.Tap("Close");
  ASSERT_TRUE(player.Await([&] { return player.Screen() == "home"; }));
  player.ClosePopups();
  EXPECT_TRUE(player.CanTap("Play"));
}

TEST_F(LevelPopups, BoostersAreChosenBoughtAndTakenIntoTheLevel) {
  const auto economy = VeskGeneralEconomyConfig::GetConfig();
  // Any unlock level up to the fixture's 60 would do; 10 makes sure that no booster is locked.
  for (VeskPreBoosterItemModel& booster : economy->BoosterConfig.PreBoosterModels) booster.UnlockLevel = 10;
  // One Vacuum and no Joker: the first can be chosen at once, the second has to be bought when it
  // is tapped.
  Stock().PreBoosterEntities = {{PreBoosterType::Vacuum, 1}};
  player.Game().MainCurrencyEntity->Coins = 5000;
  Popups().ShowLevelStartPopup(false, false, false);
  player.Tap("Vacuum");
  EXPECT_EQ(Chosen(), std::vector{PreBoosterType::Vacuum});
  player.Tap("Vacuum");
  EXPECT_TRUE(Chosen().empty());

  player.Tap("Joker");
  player.AwaitPopup("pre_booster_purchase_Joker");
  player.Tap("Buy");
  EXPECT_LT(player.Coins(), 5000);
  EXPECT_EQ(Chosen(), std::vector{PreBoosterType::Joker});

  // An active time makes Vacuum chosen without a tap. It ends 1500 ms from now, so one frame is
  // still within it and the wait of 3 seconds is past it; only the Joker that was paid for stays.
  player.Game().TimedBoosterEntity->GetTimedBoosterEntity(PreBoosterType::Vacuum)->Active = true;
  player.Game().TimedBoosterEntity->GetTimedBoosterEntity(PreBoosterType::Vacuum)->EndTimeStampMs =
      std::int64_t(Game::CurrentTime()) + 1500;
  player.Frame();
  EXPECT_EQ(Chosen().size(), 2u) << "for as long as it is unlimited";
  player.Wait(3);
  EXPECT_EQ(Chosen(), std::vector{PreBoosterType::Joker});

  player.Tap("LevelStartPopup/Content/Play");
  EXPECT_TRUE(player.Await([&] { return player.Screen() == "level" && !player.IsBlocked(); }));
}

TEST_F(LevelPopups, CoinsBoughtForABoosterBuyItButOthersDoNot) {
  player.EnterLevel();
  const auto hints = [&] { return Stock().GetGameplayBoosterCount(GameplayBoosterType::Hint); };
  // Adding the negative of the count brings the stock to exactly zero, whatever the save began
  // with.
  Stock().ChangeGameplayBooster(GameplayBoosterType::Hint, -hints(), {});
  Popups().OpenGameplayBoosterPopup(GameplayBoosterType::Hint);
  // Going to the shop by the coin counter is no order for the booster: the coins arrive and the
  // hints stay at zero.
  player.Tap("BoosterPurchasePopup/Coins");
  BuyCoins(5000);
  EXPECT_EQ(hints(), 0);

  // Without coins Buy leads to the shop as well, but now the booster is remembered and paid for as
  // soon as the coins are there, without a second tap on Buy.
  player.Game().MainCurrencyEntity->Coins = 0;
  player.Tap("Buy");
  BuyCoins(5000);
  EXPECT_GT(hints(), 0);
  EXPECT_LT(player.Coins(), 5000);
  EXPECT_EQ(player.Popups(), Lines());
}

TEST_F(LevelPopups, ALostLevelGoesOnWithCoinsThatWereBoughtForIt) {
  player.EnterLevel();
  player.Lose();
  // The wallet is empty, so this tap opens the shop. The purchase then pays for playing on by
  // itself, which is why no popup is left at the end.
  player.Tap("PlayOnCoin");
  BuyCoins(5000);
  player.Idle();
  EXPECT_EQ(player.Popups(), Lines());
  EXPECT_LT(player.Coins(), 5000);
}

TEST_F(LevelPopups, LivesAreFilledUpOnceForCoinsOrForAnAd) {
  CurrencyEntity& wallet = *player.Game().MainCurrencyEntity;
  const GameData& data = *player.Game().GameData;
  // The coins have to cover LifePrice, or Refill could not be paid from the wallet.
  wallet.Lives = 2, wallet.Coins = 1000;
  Popups().Show<LifePopup>({}, false);
  player.Wait(0.5);
  EXPECT_FALSE(player.CanTap("Watch"));
  player.Tap("Refill");
  EXPECT_EQ(wallet.Lives, data.MaxLives);
  EXPECT_EQ(wallet.Coins, 1000 - data.LifePrice);
  EXPECT_EQ(player.Popups(), Lines());

  wallet.Lives = 0;
  Popups().Show<LifePopup>({}, false);
  // An ad takes time to load, and a tap before it is ready would start nothing.
  const auto watch = [&] {
    ASSERT_TRUE(player.Await([] { return MediationSDKController::Instance()->IsRewardedAdReady(); }));
    player.Tap("Watch");
  };
  watch();
  // Closing the ad early gives no lives and leaves the popup open, so the second round can tap
  // Watch in the same popup.
  player.Tap("TestAd/Close");
  player.Idle();
  EXPECT_EQ(wallet.Lives, 0) << "the ad was cut short";
  watch();
  player.Tap("TestAd/Done");
  player.Idle();
  EXPECT_EQ(wallet.Lives, data.MaxLives);
  EXPECT_EQ(player.Popups(), Lines());
}

TEST_F(LevelPopups, ANewBoosterIsClaimedWithTheTimeThatWaitedForIt) {
  auto& unlimited = *player.Game().TimedBoosterEntity->GetTimedBoosterEntity(PreBoosterType::Joker);
  // One minute, which is held back until the booster is claimed and starts to run with the claim.
  unlimited.WaitingTimeMs = 60'000;
  Popups().Show<BoosterUnlockPopup>({}, player.Game().BoosterController->GetBoosterData(PreBoosterType::Joker));
  player.AwaitPopup("booster_unlock_joker");
  player.Tap("Claim");
  player.Idle();
  EXPECT_TRUE(player.Game().TutorialEntity->Introduced(PreBoosterType::Joker));
  EXPECT_TRUE(unlimited.Active);
}

TEST_F(LevelPopups, TheLadderShowsTheWayToTheNextCheckpoint) {
  // The checkpoints lie at steps 3 and 7; the reward of the second is 150 minutes, shown as 2 * 60
  // + 30.
  const auto data = std::make_shared<LadderOfFameData>(
      LadderOfFameData{.DurationSeconds = 3600,
                       .Checkpoints = {{.Step = 3},
                                       {.Step = 7,
                                        .RewardType = RewardType::TIMED_BOOSTER,
                                        .TimedBoosterRewards = {{TimedBoosterType::UnlimitedLife, 150}}}}});
  const auto climbed = std::make_shared<LadderOfFameEntity>(LadderOfFameEntity{.Active = true, .CurrentLadderStep = 7});
  auto& ladder = Instantiate(*Layouts::Find<LevelStartLadderPopup>("LadderPanel"), &Popups().Owner());
  // Step 7 is the last checkpoint, so there is nothing left to climb to and the panel declines.
  EXPECT_FALSE(ladder.ShowLadder(climbed, data)) << "at the top";
  // The data is shared with the panel, so changing it here is enough. From step 4 the next
  // checkpoint is 7, which makes four diamonds, and the star marks the one that is lit for the
  // current step.
  climbed->CurrentLadderStep = 4;
  ASSERT_TRUE(ladder.ShowLadder(climbed, data));
  std::string steps;
  for (const Object* step : ladder.DiamondLayout->Children()) {
    const auto& diamond = *step->Get<LevelStartLadderDiamond>();
    steps += diamond.StepText->Content() + (diamond.Diamond->IsActive() ? "*" : "");
  }
  EXPECT_EQ(steps, "4*567");
  EXPECT_EQ(ladder.LifeDuration->Content(), "2h 30m");
}

TEST_F(LevelPopups, StripsLieInTheOrderOfTheirPriorities) {
  auto& view = Instantiate(*Layouts::Find<SubOfferView>("SubOffers"), &Popups().Owner());
  auto& strip = Object::MakeTemplate("Strip").Add<BaseSubOffer>();
  strip.Place().AddRect();
  strip.UIContainer = Object::Make("Shown", &strip.Owner());
  std::string filled;
  // The strips are added out of order on purpose; they have to be filled by rising priority, not
  // in the order of adding.
  for (const std::int32_t priority : {3, 1, 2}) {
    strip.Priority = priority;
    view.AddSubOffer(strip, [&](BaseSubOffer& one) { filled += std::to_string(one.Priority); });
  }
  // The template goes before Initialize, so from here on the view must not depend on it.
  Object::FreeTemplate(strip.Owner());
  view.Initialize();
  EXPECT_EQ(filled, "123");
  EXPECT_EQ(view.ScrollContent->Children()[0]->Get<BaseSubOffer>()->Priority, 1);
  // Three strips make pages 0 to 2, so the third call has nowhere to go and must stay on the last
  // page instead of starting over.
  view.NextPage(), view.NextPage(), view.NextPage();
  EXPECT_EQ(view.HorizontalPager->Page(), 2);
  EXPECT_EQ(view.DotsForScrollableArea[2]->Place().Size().x, 32);
  // The first child is looked up anew each time: a disabled strip has to leave the content at
  // once, so that the second round meets another one and a single strip remains.
  for (int i = 0; i < 2; ++i) view.ScrollContent->Children()[0]->Get<BaseSubOffer>()->Disable(true);
  EXPECT_FALSE(view.DotsForScrollableArea[0]->IsActive()) << "one strip needs no dots";
}

TEST_F(LevelPopups, APageIsOnlyThereWhileItCanBeSeen) {
  // The pages are searched again at each call, and a missing page counts as not shown.
  const auto isFriendShown = [] {
    for (const AutoHidingContent* page : World::FindAll<AutoHidingContent>()) {
      if (page->Index == 2) return page->Content->Children()[0]->IsActive();
    }
    return false;
  };
  player.Wait(3);
  player.Tap("VisitTab");
  player.Idle();
  EXPECT_TRUE(isFriendShown());
  player.Tap("HomeTab");
  player.Idle();
  EXPECT_FALSE(isFriendShown());
}

}  // namespace
}  // namespace quillon
