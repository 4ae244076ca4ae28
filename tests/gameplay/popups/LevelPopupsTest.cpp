/*
 * Plays through what opens over a level: loss, settings, win, gift, quitting, a new obstacle, the
 * timed start and the win streak. Tests with the fixture open a board, touch buttons by name and
 * follow the outcome through popups, coins, events and visits home, with Play passing the time
 * that animations take. Some of them build a popup straight from its layout and initialize it by
 * hand. Tests without the fixture run a game through a player that taps and waits.
 */
#include "config/models/shop/VeskRewardedConfig.h"
#include "data/assets/ObstacleData.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/TutorialEntity.h"
#include "engine/draw/SpriteRenderer.h"
#include "events/FirebaseEvents.h"
#include "features/chests/StreakChestDisplay.h"
#include "features/streak/StreakData.h"
#include "gameplay/board/GameplayCollectionArea.h"
#include "gameplay/popups/AttachedWinStreakPopup.h"
#include "gameplay/popups/GameplaySettingsPopup.h"
#include "gameplay/popups/LevelFailDescriptions.h"
#include "gameplay/popups/LevelFailPopup.h"
#include "gameplay/popups/LevelQuitPopup.h"
#include "gameplay/popups/LevelWinPopupV2.h"
#include "gameplay/popups/ObstacleUnlockPopup.h"
#include "gameplay/popups/TimedLevelPopup.h"
#include "gameplay/scene/FingerTest.h"
#include "playtest/Player.h"
#include "popups/CombinedPopupManager.h"

namespace quillon {
namespace {

/// What opens over a level.
class LevelPopupsTest : public FingerTest {
 protected:
  /// Lies in the open, so that seven different tiles fill the tray.
  void OpenLevel() {
    Places places;
    // Rows of eight, two steps apart so that none covers another: tile 9 lies at {2, 2}. The 27
    // tiles are three for each of nine faces.
    for (int i = 0; i < 27; i++) places.push_back({i % 8 * 2, i / 8 * 2});
    Open(Make({places}, 9));
  }
  void Lose() {
    auto isInTray = [this](const Ref<TileItem>& tile) {
      return std::ranges::any_of(Scene().HeldTiles(), [&](auto& held) { return held->ItemId() == tile->ItemId(); });
    };
    // Each round takes a tile whose face isn't in the tray yet, so no three of a kind can clear
    // and the tray fills. This needs a board with more different faces than the tray has room for,
    // or the search would find no tile to tap.
    while (!Scene().LevelPreFail()) {
      Tap(**std::ranges::find_if_not(Scene().TilesInPlay(), isInTray));
      Settle();
    }
    // Gives the popup time to open before a test looks for it.
    Play(1);
  }
  /// Following it when it isn't open fails the test.
  template <class T>
  Ref<T> Find() const {
    return PopupManager::Instance()->FindPopup<T>();
  }
  int Coins() const { return Player->MainCurrencyEntity->Coins; }
};

TEST_F(LevelPopupsTest, ALostLevelGoesOnForCoins) {
  // Adding the difference brings the purse to exactly 10000, whatever it held before.
  Player->MainCurrencyEntity->ChangeCoin(10000 - Coins(), {});
  OpenLevel();
  int coins = 10000;
  for (int price : {600, 800, 1000}) {
    Lose();
    const Ref<LevelFailPopup> popup = Find<LevelFailPopup>();
    ASSERT_TRUE(popup);
    EXPECT_EQ(popup->PriceText->Content(), std::to_string(price));
    Touch(*popup, "PlayOnCoin");
    Play(3);
    EXPECT_FALSE(PopupManager::IsAnyPopupActive());
    // The expectation also carries the sum to the next round: 10000 becomes 9400, then 8600, then
    // 7600.
    EXPECT_EQ(Coins(), coins -= price);
    // Playing on puts five of the seven held tiles back on the board, which leaves room to lose
    // again in the next round.
    EXPECT_EQ(Scene().HeldTiles().size(), 2u);
    EXPECT_TRUE(MorvelBase::IsInputActive());
  }
  // The fourth loss still opens the popup, but without the button that takes coins.
  Lose();
  EXPECT_FALSE(Find<LevelFailPopup>()->PlayOnButtonCoin->IsActive()) << "three times a level are enough";
}

TEST(LevelFail, TheFullTrayShinesBeforeItIsDimmed) {
  quillon::Player player({.Level = 12});
  player.EnterLevel();
  player.Lose();
  ASSERT_TRUE(player.Await([&] { return player.IsOpen("level_fail"); }, 2));
  const Object& dim = *Ref(PopupManager::Instance()->FindPopup<LevelFailPopup>())->Dim;
  const SpriteRenderer& halo = *GameplayScene::Instance()->TileCollectionArea->Halo;
  // Checked in the moment the popup opens: the halo is lit and the dimming still waits. A second
  // later it must be the other way round.
  EXPECT_TRUE(halo.Tint.a > 0.2f && !dim.IsActive());
  player.Wait(1);
  EXPECT_TRUE(halo.Tint.a == 0 && dim.IsActive());
}

TEST_F(LevelPopupsTest, ALostLevelCanBeTriedAgainOrLeft) {
  OpenLevel();
  Heard<FirebaseEvents::LevelFail> fails;
  Lose();
  Touch(*Find<LevelFailPopup>(), "Replay");
  // The replay begins the level anew, so the full board of 27 tiles and an empty tray have to be
  // back once it has started.
  WaitForStart();
  EXPECT_EQ(Scene().TilesInPlay().size(), 27u);
  EXPECT_TRUE(Scene().HeldTiles().empty());
  // One event for each loss, whichever button ends it: one after the replay, two after going home.
  EXPECT_EQ(fails.Events.size(), 1u);
  EXPECT_EQ(Home.Visits, 0);

  Lose();
  Touch(*Find<LevelFailPopup>(), "Home");
  Play(3);
  EXPECT_EQ(Home.Visits, 1);
  EXPECT_EQ(fails.Events.size(), 2u);
}

TEST_F(LevelPopupsTest, CoinsBoughtForTheLevelAreSpentOnIt) {
  // Empties the purse, so that the price can't be paid and the button has to lead elsewhere.
  Player->MainCurrencyEntity->ChangeCoin(-Coins(), {});
  OpenLevel();
  Lose();
  const Ref<LevelFailPopup> popup = Find<LevelFailPopup>();
  Touch(*popup, "PlayOnCoin");  // leads to the shop
  Play(0.5);
  // The popup must outlive the visit to the shop, because it still has to hear how the purchase
  // ends.
  ASSERT_TRUE(popup);

  EventBus<ShopEvents::PurchaseResult>::Raise({.IsSuccess = false});
  EXPECT_TRUE(popup->Owner().IsActive()) << "no message tells of a failure, so nothing would bring it back";
  // The coins arrive before the event that tells of them, since playing on is paid out of the
  // purse.
  Player->MainCurrencyEntity->ChangeCoin(1000, {});
  EventBus<ShopEvents::PurchaseResult>::Raise({.IsSuccess = true, .ShowResultPopup = true});
  // A success with a result popup hides this one. The level goes on only when that result is
  // clicked away, which the next event stands for.
  EXPECT_FALSE(popup->Owner().IsActive());
  EventBus<CommonEvents::PurchaseSuccessContinueClicked>::Raise({});
  Play(3);
  EXPECT_FALSE(popup);
  // The 1000 bought, less 600, the price of the first time in a level.
  EXPECT_EQ(Coins(), 400);
  EXPECT_EQ(Scene().HeldTiles().size(), 2u);
}

/// The ad is offered in place of the price, as long as there is a network.
TEST_F(LevelPopupsTest, AnAdCanPay) {
  VeskRewardedConfig::GetRewardedConfig()->LevelFailOffer = {.IsEnabled = true, .ShowLimitPerLevel = 1};
  OpenLevel();
  Lose();
  const Ref<LevelFailPopup> popup = Find<LevelFailPopup>();
  EXPECT_TRUE(popup->PlayOnButtonRV->IsActive());
  EXPECT_FALSE(popup->PlayOnButtonCoin->IsActive());
  Touch(*popup, "PlayOnAd");  // there is none yet
  EXPECT_EQ(popup->WarningText->Text->Content(), "Not ready yet");
  Game.Platform().IsNetworkReachable = false;
  // One frame is enough: the open popup notices the lost network by itself and offers the price
  // again.
  Frame();
  EXPECT_FALSE(popup->PlayOnButtonRV->IsActive());
  EXPECT_TRUE(popup->PlayOnButtonCoin->IsActive());
}

TEST_F(LevelPopupsTest, SettingsUnfoldAndLeadHome) {
  OpenLevel();
  const Object& gear = *Scene().Owner().FindChild("View/Top/TopView/Settings/Button");
  Touch(gear);
  const Ref<GameplaySettingsPopup> popup = Find<GameplaySettingsPopup>();
  ASSERT_TRUE(popup);
  const SettingsEntity& settings = Player->UserEntity->SettingsEntity;
  Touch(*popup, "Sounds");
  // Touches are ignored while the popup is still unfolding, so the red line must not have changed.
  EXPECT_FALSE(popup->SfxRedLine->IsActive()) << "it hasn't arrived yet";
  Play(1);
  Touch(*popup, "Vibration");
  // Compared with the stored setting instead of a fixed value, so it holds whichever way the
  // switch stood before.
  EXPECT_EQ(popup->HapticsRedLine->IsActive(), settings.IsVibrationDisabled);

  Touch(gear);  // closes it again
  Play(1);
  EXPECT_FALSE(PopupManager::IsAnyPopupActive());
  // The popup opens on a wide screen, which is then turned upright while it is open. Its buttons
  // have to follow the gear to the new place, or they would hang beside it.
  View::SetScreen({1600, 900});
  Play(0.4);
  Touch(gear);
  Play(1);
  View::SetScreen({720, 1280});
  Play(0.4);
  const Transform& options = Find<GameplaySettingsPopup>()->ButtonsParent->Place();
  EXPECT_FLOAT_EQ(options.Position().x, gear.Place().Position().x);
  Touch(*Find<GameplaySettingsPopup>(), "Leave");
  Play(4);
  EXPECT_EQ(Home.Visits, 1);
}

/// Nothing opens these yet.
TEST_F(LevelPopupsTest, AWinIsCelebrated) {
  WatchesInput = false;  // there is no next level that would give it back
  OpenLevel();
  auto level = std::make_shared<Level>(*GameSceneController::CurrentLevelData->get());
  level->LevelData->Type = LevelData::LevelType::Hard;
  level->LevelData->EndType = LevelData::LevelEndType::Continue;
  Player->UserEntity->Level = Player->GameData->LuckyChartStartLevel;
  Heard<GameplayEvents::NextLevel> next;
  for (const char* layout : {"LevelWinPopup", "LevelWinPopupV2"}) {
    // Both layouts can be asked for LevelWinPopup, because the second version derives from it.
    auto& popup = *Instantiate(*Layouts::Find(layout), &PopupManager::Instance()->Owner()).Get<LevelWinPopup>();
    popup.Initialize(level);
    Play(1);
    // The way on stays hidden while the celebration runs: not there after one second, there after
    // seven.
    EXPECT_FALSE(popup.ContinueButton->Owner().IsActive());
    Play(6);
    ASSERT_TRUE(popup.ContinueButton->Owner().IsActive());
    // The cast gives null for the first layout, so coins and the offer are checked for the second
    // alone.
    if (auto* second = dynamic_cast<LevelWinPopupV2*>(&popup)) {
      EXPECT_EQ(second->CoinText->Content(), "60");
      EXPECT_TRUE(second->RewardedButton->Owner().IsActive()) << "each hard level offers to double its coins";
      const int coins = Coins();
      // The popup asked for no ad here, so the end of one must not pay anything out.
      EventBus<SDKEvents::RewardedAdDismissed>::Raise({});  // somebody else's ad
      EXPECT_EQ(Coins(), coins);
    }
    popup.ContinueClick();
    popup.Owner().Destroy();
    Frame();
  }
  // One event for each of the two popups.
  EXPECT_EQ(next.Events.size(), 2u);
}

TEST(LevelGift, ComesOnceWhenTheBoardHasBeenSeenAndItsCoinsFly) {
  quillon::Player player({.Level = 24, .Coins = 1000});
  player.Idle();
  player.ClosePopups();
  player.Tap("Play");
  ASSERT_TRUE(player.Await([] { return *GameplayScene::IsStarted; }));
  player.Wait(0.5);
  // Half a second into the level it is still too early for the gift, which lets the board be seen
  // first.
  EXPECT_FALSE(player.IsOpen("level_gift"));
  player.AwaitPopup("level_gift");
  player.Tap("Claim");
  player.Wait(0.5);
  // The purse gets its 100 coins at once, while the counter stays at 1000 until the flying coins
  // have landed. Idle waits for that.
  EXPECT_EQ(player.Coins(), 1100);
  EXPECT_EQ(player.TextAt("TopView/Coins/Counter/Amount"), "1000");
  player.Idle();
  EXPECT_EQ(player.TextAt("TopView/Coins/Counter/Amount"), "1100");

  // The claim has to be remembered both within a running game and across a restart, so the level
  // is entered again each way.
  for (const bool isNewStart : {false, true}) {
    isNewStart ? player.Restart() : player.Tap("TopView/Back");
    player.EnterLevel();
    // Long enough for a gift to show itself: the next test finds one two seconds after the start.
    // A shorter wait would prove nothing.
    player.Wait(3);
    EXPECT_FALSE(player.IsOpen("level_gift")) << (isNewStart ? "after a restart" : "after a visit at home");
  }
  EXPECT_EQ(player.Coins(), 1100);
}

TEST(LevelGift, WithoutCoinsIsPassedOverWithAWarning) {
  // A gift of boosters alone has no coins to show, so it can't be opened.
  const std::string hints = R"({"Level": 24, "Reward": {"GameplayBoosters": [{"Type": "Hint", "Quantity": 2}]}})";
  // The currency with quantity 0 is skipped and the 70 behind it is what the player sees.
  const std::string coins = R"({"Level": 24, "Reward": {"Currencies": [{"Quantity": 0}, {"Quantity": 70}]}})";
  // Both gifts name level 24. Alone, the first leaves the level without a gift; with the second
  // behind it, the search goes on and that one opens. The warning about the first comes either
  // way.
  for (const bool hasAnother : {false, true}) {
    const std::string gifts = R"({"GiftList": [)" + hints + (hasAnother ? "," + coins : "") + "]}";
    quillon::Player player({.Level = 24, .Remote = {{"ql_level_gift_config", gifts}}});
    player.Idle();
    player.ClosePopups();
    player.Tap("Play");
    ASSERT_TRUE(player.Await([] { return *GameplayScene::IsStarted; }));
    player.Wait(2);
    EXPECT_EQ(player.IsOpen("level_gift"), hasAnother);
    EXPECT_EQ(player.Sees("70"), hasAnother);
    EXPECT_TRUE(std::ranges::any_of(player.Warnings(), [](const std::string& warning) {
      return warning.find("gift for level 24") != std::string::npos;
    }));
  }
}

TEST(LevelWinPopup, LeadsHome) {
  Player player({.Level = 20});
  player.EnterLevel();
  PopupManager::Instance()->Show<LevelWinPopup>({}, *GameSceneController::CurrentLevelData);
  player.Tap("LevelWinPopup/Continue");
  ASSERT_TRUE(player.Await([&] { return player.Screen() == "home"; }));
  // Lets everything come to rest first, so that a popup or a block left over from the level would
  // be noticed at home.
  player.Idle();
  EXPECT_FALSE(player.IsOpen("level_win"));
  EXPECT_FALSE(player.IsBlocked());
}

TEST(LevelWinPopupV2, AnAdDoublesTheCoinsOnce) {
  Player player({.Level = 20});
  player.EnterLevel();
  player.Wait(12);  // the ad is loaded
  auto level = std::make_shared<LevelCreateData>(**GameSceneController::CurrentLevelData);
  level->LevelData->Type = LevelData::LevelType::Hard;
  level->LevelData->EndType = LevelData::LevelEndType::Continue;
  // Lifts the level to where the lucky chart starts, if that is above 20, and never lowers it
  // below 20.
  player.Game().UserEntity->Level = std::max(20, player.Game().GameData->LuckyChartStartLevel);
  // Taken before the popup opens, so the sum below covers all that popup and ad pay out together.
  const std::int32_t coins = player.Coins();
  PopupManager::Instance()->Show<LevelWinPopupV2>({}, level);
  player.Tap("Double");
  player.Tap("TestAd/Done");
  player.Wait(2);
  // The purse has grown by 60, while the label shows the doubled amount of 120.
  EXPECT_EQ(player.Coins(), coins + 60);
  EXPECT_EQ(player.TextAt("LevelWinPopupV2/Coins/Amount"), "120");
  // Once used, the offer can't be taken again.
  EXPECT_FALSE(player.CanTap("Double"));
}

TEST_F(LevelPopupsTest, WhoIsAskedBeforeLeavingCanStay) {
  OpenLevel();
  Heard<GameplayEvents::LevelQuitDismissed> stays;
  CombinedPopupManager::GetInstance()->OpenLevelQuitPopup(1, false, Scene());
  Play(1);
  // Going back from the question means staying in the level, which has to be told exactly once.
  Find<LevelQuitPopup>()->BackButtonAction();
  Play(1);
  EXPECT_EQ(stays.Events.size(), 1u);
}

TEST_F(LevelPopupsTest, LeavingTellsWhatIsLost) {
  struct Case {
    int Stars;
    bool SpentLife;
    const char* Words;
  };
  // Star and life are lost independently, so the words join up: neither gives a plain question,
  // one star and several stars are worded differently, and with both the life goes on a second
  // line. Each picture shows just when its loss is named.
  for (const Case& one : {Case{0, false, "Are you sure?"},
                          {0, true, "You'll lose a life."},
                          {1, false, "You'll lose a star."},
                          {2, true, "You'll lose this level's stars\nand a life."}}) {
    auto& popup = *Instantiate(*Layouts::Find("LevelQuitPopup")).Get<LevelQuitPopup>();
    popup.Initialize(one.Stars, one.SpentLife, {});
    EXPECT_EQ(popup.DescriptionText->Content(), one.Words);
    EXPECT_EQ(popup.LifeImage->IsActive(), one.SpentLife);
    EXPECT_EQ(popup.StarImage->IsActive(), one.Stars > 0);
  }
}

TEST_F(LevelPopupsTest, AnObstacleIsIntroducedOnce) {
  auto& popup = *Instantiate(*Layouts::Find("ObstacleUnlockPopup")).Get<ObstacleUnlockPopup>();
  popup.Initialize(Assets::Find<ObstacleData>("SeeThroughTileX2"));
  // The name is built from what the player gets to see, ice, and not from the name of the asset.
  EXPECT_EQ(popup.GetName(), "obstacle_unlock_ice");
  EXPECT_EQ(popup.NameText->Content(), "Ice");
  popup.Owner().Destroy();
  // Lets the destruction go through, so the record is read when the popup is gone and must have
  // outlasted it.
  Frame();
  EXPECT_TRUE(Player->TutorialEntity->Introduced(TileType::SeeThroughTileX2));
}

TEST_F(LevelPopupsTest, TheClockOutlivesItsPopup) {
  WatchesInput = false;  // the level that begins gives it back
  Heard<GameplayEvents::GameplayClockAnimation> flights;
  auto& popup = *Instantiate(*Layouts::Find("TimedLevelPopup")).Get<TimedLevelPopup>();
  popup.Initialize(90);
  // 90 seconds are one minute and thirty.
  EXPECT_EQ(popup.Countdown->Content(), "01:30");
  const Ref<Object> clock = popup.ClockImage;
  // A copy taken before the popup closes, to compare with where the clock stands afterwards.
  const Vec3 place = clock->Place().Position();
  popup.BackButtonAction();
  Play(0.1);
  popup.Owner().Destroy();
  Frame();
  ASSERT_EQ(flights.Events.size(), 1u);
  // Destroying a popup takes its children along, so the clock lives on only if it was moved out
  // first. It must also keep its place on the screen, since its flight begins there.
  ASSERT_TRUE(clock);
  EXPECT_NEAR(clock->Place().Position().x, place.x, 1e-3);
}

TEST_F(LevelPopupsTest, PagesTellWhatALossCosts) {
  auto& book = *Instantiate(*Layouts::Find("LevelFailDescriptions")).Get<LevelFailDescriptionController>();
  book.Initialize(2);
  ASSERT_EQ(book.Pages.size(), 2u);
  // The cast to a reference throws if the first page is of another type, so it also checks the
  // order of the pages.
  auto& tray = dynamic_cast<LevelFailOutOfSpaceController&>(*book.Pages[0]);
  auto tile = std::make_shared<HeldTileItem>();
  // Seven tiles do without the first slot; the eighth brings it out.
  tray.Initialize({7, tile});
  EXPECT_FALSE(tray.Slots[0]->IsActive());
  tray.Initialize({8, tile});
  EXPECT_TRUE(tray.Slots[0]->IsActive());

  auto& loss = dynamic_cast<LevelFailLifePopup&>(*book.Pages[1]);
  // True as long as there was a page to turn to. On the last page the same call gives false, which
  // the end of the test checks.
  EXPECT_TRUE(book.NextPage());
  Play(1);
  // The page turned away has to be hidden once the turning is over.
  EXPECT_FALSE(tray.Owner().IsActive());
  loss.Initialize(1, true);
  EXPECT_EQ(loss.DescriptionText->Content(), "You'll lose a star\nand a life.");
  EXPECT_EQ(book.TitleText->Content(), "Are you sure?");
  EXPECT_FALSE(book.NextPage());
}

TEST_F(LevelPopupsTest, TheLadderShowsWhereThePlayerStands) {
  auto& ladder = *Instantiate(*Layouts::Find("WinStreak")).Get<AttachedWinStreakPopup>();
  const std::vector<StreakCheckpoint> chests = {{.Step = 9}};
  ladder.Enable();
  // The ladder ends at 10 and the player stands at 7. The one chest lies at step 9.
  ladder.SetStreakLadderUI(10, 7, chests);
  // Six slots count up to 10, so slot 0 shows 5 and slot 5 shows 10. Steps up to the player's 7
  // are green, which are the slots 0 to 2.
  for (std::size_t i = 0; i < 6; i++) {
    const auto& slot = ladder.Slots[i];
    const std::int32_t value = 5 + std::int32_t(i);  // the highest comes last
    EXPECT_EQ(slot.Value->Content(), std::to_string(value));
    EXPECT_EQ(slot.InnerFrame->Sprite == ladder.GreenFrame, value <= 7) << value;
    EXPECT_EQ(slot.ChestPlatform->IsActive(), value == 9) << value;
  }
  // Slot 2 is step 7, as 5 + 2 = 7.
  EXPECT_EQ(ladder.PlayerMarkerImage->Place().Position(), ladder.Slots[2].OuterFrame->Place().Position());
  // Takes the index of the slot, not the step: slot 4 is step 9, where the chest lies.
  ladder.ChestClick(4);
  EXPECT_TRUE(ladder.Slots[4].Reward->Owner().IsActive());
}

}  // namespace
}  // namespace quillon
