/*
 * Plays journeys through the home screen with a simulated player: coming home from a win, turning
 * pages, opening chests, changing backgrounds and people, the turns of the icons, and buying tile
 * sets. A test describes its start, taps and waits by the names of buttons, and compares what is
 * shown with the game's own records. Where the moment matters, it raises events itself, records
 * them with Heard or reaches a component through Part. The icon tests hang scripted icons into the
 * real grid and watch when each gets its turn.
 */
#include <gtest/gtest.h>

#include "app/CombinedSceneController.h"
#include "app/start/UpdateRequiredPopup.h"
#include "data/Game.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/UserEntity.h"
#include "engine/draw/Screen.h"
#include "engine/draw/View.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "events/FirebaseEvents.h"
#include "events/SDKEvents.h"
#include "framework/core/InputBlock.h"
#include "framework/lists/FAScrollSnapBehaviour.h"
#include "framework/popups/PopupManager.h"
#include "home/BackgroundUI.h"
#include "home/MetaScene.h"
#include "home/episodes/RevealPopup.h"
#include "home/frame/LikeUI.h"
#include "home/frame/MainPage.h"
#include "home/icons/LevelChestIcon.h"
#include "home/tilesets/CosmeticSettingsPopup.h"
#include "playtest/Player.h"
#include "popups/WarningText.h"
#include "rewards/chests/OpeningChest.h"
#include "shop/Shopping.h"
#include "shop/list/ShopUIController.h"
#include "support/Heard.h"
#include "support/Journey.h"
#include "support/QuietHome.h"

namespace quillon {

namespace {

// The result is dereferenced at once, so the part must exist below the combined scene when this is
// called.
template <class T>
T& Part() {
  return *CombinedSceneController::Instance()->Owner().GetInChildren<T>();
}

// Looks at the screen's name alone. Input may still be blocked then and a popup may be about to
// open, which is the very time that some tests want to see.
void AwaitHome(Player& player) {
  ASSERT_TRUE(player.Await([&] { return player.Screen() == "home"; }));
}

TEST(HomeTest, ANewPlayerGoesStraightToTheBoardAndComesHomeWithAWin) {
  Player player;
  player.Win();
  AwaitHome(player);
  ASSERT_TRUE(player.Await([&] { return player.Sees("Level 1"); })) << "the level that was won comes first";
  ComeHome(player);
  EXPECT_EQ(player.TextAt("Play/Content/Label"), "Level 2");
  EXPECT_EQ(player.TextAt("Coins/Counter/Amount"), std::to_string(player.Coins()));
  EXPECT_EQ(player.TextAt("Likes/Amount"), std::to_string(player.Likes()));

  Heard<GameplayEvents::InitializeGameplay> levels;
  player.Tap("Play");
  // A second click that goes straight to the handler, as if two taps had come together. Still just
  // one level may begin.
  Part<Page3MiddleView>().ClickActionPlay();
  player.Idle();
  EXPECT_EQ(player.Screen(), "level");
  EXPECT_EQ(levels.Events.size(), 1);
}

TEST(HomeTest, ALevelThatCantBeLoadedLeavesThePlayerAtHome) {
  Player player({.Level = 3});
  ComeHome(player);
  // Both places that can hold the level are emptied. Only the bundle is put back below, so it must
  // suffice for the second try.
  const auto bundle = std::exchange(*SaveManager::LoadedBundleData, nullptr);
  player.Game().SaveManager->LoadedData.LevelCreateData = nullptr;
  player.Tap("Play");
  player.Idle();
  EXPECT_EQ(player.Screen(), "home");

  *SaveManager::LoadedBundleData = bundle;
  player.Tap("Play");
  player.Idle();
  EXPECT_EQ(player.Screen(), "level");
}

TEST(HomeTest, PagesTurnByTabsAndSwipesButNotOnTheEditScreen) {
  Player player({.Level = 3});
  ComeHome(player);
  player.Tap("VisitTab");
  player.Idle();
  const Ref<Object> shop = Part<ShopUIController>().Content;
  EXPECT_FALSE(shop->IsActive()) << "it takes time while nobody sees it";
  // The pages are numbered from the left: the shop is 0, home is 1 and the visits are 2.
  EXPECT_EQ(FAScrollSnapBehaviour::GetCurrentPage(), 2);
  player.Tap("HomeTab");
  player.Idle();
  player.Drag("Play", {400, 0});
  player.Idle();
  EXPECT_EQ(FAScrollSnapBehaviour::GetCurrentPage(), 1) << "who holds a button doesn't want another page";
  // A drag to the right brings in the page on the left, so this one goes from 1 to 0. The screen's
  // name stays "home" on the shop page.
  player.Drag("View/Pager", {400, 0});
  player.Idle();
  EXPECT_EQ(FAScrollSnapBehaviour::GetCurrentPage(), 0);
  EXPECT_EQ(player.Screen(), "home");
  EXPECT_TRUE(shop->IsActive());

  player.Tap("HomeTab");
  player.Tap("EditIcon/Inner");
  player.Idle();
  EXPECT_FALSE(player.CanTap("Play") || player.CanTap("HomeTab"));
  EXPECT_TRUE(player.CanTap("Stars"));
  // The same drag that turned the page above must do nothing while the edit screen is open.
  player.Drag("View/Pager", {400, 0});
  EXPECT_EQ(FAScrollSnapBehaviour::GetCurrentPage(), 1);
  player.Tap("Back");
  player.Wait(2);
  EXPECT_TRUE(player.CanTap("Play") && player.CanTap("HomeTab") && player.CanTap("Likes"));
}

TEST(HomeTest, ATabThatIsTappedBeforeItsPageIsThereBringsIt) {
  Player player({.Level = 24});
  const auto canGo = [&] { return player.Screen() == "home" && !player.IsBlocked() && player.CanTap("ShopTab"); };
  ASSERT_TRUE(player.Await(canGo));
  // The tap below has to come before the pages are made. If they are there already, the test would
  // prove nothing.
  ASSERT_FALSE(*MetaScene::ArePagesInitialized);
  player.TapNow("ShopTab");
  EXPECT_TRUE(player.Await([&] { return player.CanTap("ShopPage/List") && !player.CanTap("Play"); }, 1));

  player.Restart();
  ASSERT_TRUE(player.Await(canGo));
  player.TapNow("VisitTab");
  player.TapNow("Play");  // he has thought better of it
  player.EnterLevel();
  player.Tap("TopView/Back");
  ComeHome(player);
  // The visit page that was asked for before the level must not turn up afterwards.
  EXPECT_TRUE(player.CanTap("Play"));
}

TEST(HomeTest, TheLevelChestOpensOnceAndBringsABackground) {
  Player player({.Level = 9, .Remote = {OnlyOpens({})}});
  ComeHome(player);
  EXPECT_EQ(player.TextAt("LevelChestIcon/Inner/Count"), "4/5");
  const SpriteRef before = Part<BackgroundUI>().GameplayBackground->Sprite;
  player.EnterLevel();
  player.Win();
  AwaitHome(player);
  EXPECT_TRUE(player.Await([] { return IsShining(*Part<LevelChestIconInner>().ProgressBar); }));
  player.AwaitPopup("chest_anim_popup");
  // The label is read while the popup of the chest is open; the new count, 0 of 10, is due only
  // once the chest has paid.
  EXPECT_EQ(Part<LevelChestIconInner>().ProgressText->Content(), "5/5") << "the next bar shows before this one pays";
  OpenChest(player, "OpeningChest/Continue");
  ComeHome(player);
  EXPECT_EQ(player.TextAt("LevelChestIcon/Inner/Count"), "0/10");
  EXPECT_EQ(player.TextAt("Coins/Counter/Amount"), std::to_string(player.Coins()));

  const BackgroundUI& landscapes = Part<BackgroundUI>();
  bool hasSlid = false;
  player.Tap("Play");
  ASSERT_TRUE(player.Await([&] {
    // The condition runs again and again while the player waits. Without hasSlid it would hold at
    // once, before the slide has begun, and the edges would never be looked at.
    if (landscapes.Backdrop->IsActive()) {
      hasSlid = true;
      const auto screen = landscapes.Place().WorldCorners();
      const Transform &old = landscapes.BackgroundChangeSequenceImage->Place(),
                      &fresh = landscapes.GameplayBackground->Place();
      // The old picture must reach the right edge of the screen and the new one the left edge for
      // as long as the backdrop is active; 0.01 allows for rounding.
      EXPECT_GE(old.WorldCorners()[2].x, screen[2].x - 0.01f) << "an edge crosses the screen";
      EXPECT_LE(fresh.WorldCorners()[0].x, screen[0].x + 0.01f);
    }
    return hasSlid && !landscapes.Backdrop->IsActive();
  }));
  player.EnterLevel();
  EXPECT_NE(landscapes.GameplayBackground->Sprite, before);
  // After the slide the new picture lies at its resting place again, with no offset or extra size
  // left over.
  EXPECT_EQ(landscapes.GameplayBackground->Place().AnchoredPosition().x, 0);
  EXPECT_EQ(landscapes.GameplayBackground->Place().SizeDelta(), Vec2());
}

TEST(HomeTest, TheChestsAtHomeTellHowTheyOpen) {
  Player player({.Level = 9, .Remote = {OnlyOpens({})}});
  ComeHome(player);
  player.Tap("LevelChestIcon/Inner");
  EXPECT_TRUE(player.Await([&] { return player.Sees("Every win brings\nthe next chest closer."); }, 1));
  player.Idle();
  EXPECT_EQ(player.Screen(), "home");
  player.Back();
  player.AwaitPopup("meta_quit");
  player.Tap("MetaQuitPopup/Close");  // it lies in front of the bubble
  player.Idle();
  // Tapped anew to bring the bubble back, this time to follow its own button into the level.
  player.Tap("LevelChestIcon/Inner");
  player.Tap("LevelChestIcon/Tooltip/Go");
  EXPECT_TRUE(player.Await([&] { return player.Screen() == "level"; }, 3));
  player.Idle();
  player.Tap("TopView/Back");
  ComeHome(player);
  EXPECT_FALSE(player.Sees("Every win brings\nthe next chest closer."));

  player.Tap("EditIcon/Inner");
  player.Tap("Progress/Prize");
  EXPECT_TRUE(player.Await([&] { return player.Sees("Finish all tasks\nto open this chest!"); }, 1));
}

TEST(HomeTest, AChestOpensWhenTheIconsHaveTakenWhatTheWinBrought) {
  Player player({.Level = 29});
  ComeHome(player);
  player.EnterLevel();
  player.Win();
  // The icon is read as soon as the popup is open, with no further waiting, since its number has
  // to be right by then and not some time later.
  ASSERT_TRUE(player.Await([&] { return player.IsOpen("chest_anim_popup"); }));
  const std::int32_t saved = player.Game().RewardMechanicEntity->PiggyBank.CurrentPiggyPoint;
  // With nothing saved, a label that had never been updated could pass as well.
  ASSERT_GT(saved, 0);
  EXPECT_EQ(player.TextAt("PiggyBankIcon/Inner/Plate/Label"), std::to_string(saved));
}

TEST(HomeTest, AfterARestartTheBarOfTheLevelChestIsThatOfTheNextOne) {
  Player player({.Level = 99});
  WinALevel(player);
  player.Restart();  // before he has seen home; the chest is booked with the win
  player.ClosePopups();
  // The chest is already booked, so the bar belongs to the next one and starts at 0 of 20 instead
  // of showing the old one full.
  EXPECT_EQ(player.TextAt("LevelChestIcon/Inner/Count"), "0/20");
  WinAndComeHome(player);
  EXPECT_EQ(player.TextAt("LevelChestIcon/Inner/Count"), "1/20");
}

TEST(HomeTest, AWaitingChestStaysInItsLightWhenTheWindowChangesItsShape) {
  Player player({.Level = 9});
  player.EnterLevel();
  player.Win();
  player.AwaitPopup("chest_anim_popup");
  player.Idle();
  const OpeningChest& stage = *World::Find<OpeningChest>();
  // The horizontal distance between the chest and the middle of its light, measured afresh at each
  // call because a resize moves both.
  const auto besideTheLight = [&] {
    return (stage.EpisodeChest->Place().Position() - stage.centerAnchorObject->Place().Position()).x;
  };
  EXPECT_NEAR(besideTheLight(), 0, 0.01);
  player.Resize({1600, 900});
  player.Wait(0.1);
  EXPECT_NEAR(besideTheLight(), 0, 0.01);
  player.Tap("OpeningChest/Background");
  // This time the shape changes after the chest has been tapped, so the place must hold during
  // what follows the tap too.
  player.Resize({720, 1280});
  player.Wait(0.5);
  EXPECT_NEAR(besideTheLight(), 0, 0.01);
  player.Tap("OpeningChest/Continue");
  ComeHome(player);
  EXPECT_EQ(player.Popups(), std::vector<std::string>());
}

TEST(HomeTest, TheBoardsOwnLandscapeFadesInFrontOfAHomeThatIsWhole) {
  Player player({.Level = 11, .Arrange = [](Game& game) { game.UserEntity->UnlockBackground(1); }});
  player.EnterLevel();
  const Ref<BackgroundUI> background = Part<BackgroundUI>();
  const Ref<Image> landscape = background->GameplayBackground;
  const SpriteRef seen = landscape->Sprite;
  auto isInFront = [&] { return landscape->Owner().Get<Canvas>()->OverridesSorting; };
  EXPECT_FALSE(isInFront()) << "it hides the tiles";

  player.Tap("TopView/Back");
  // At less than 0.6 the fade is well under way but not over, so the checks below see both the
  // landscape and the home behind it.
  ASSERT_TRUE(player.Await([&] { return landscape->Tint.a < 0.6f; }));
  EXPECT_EQ(landscape->Sprite, seen);
  EXPECT_TRUE(isInFront());
  EXPECT_EQ(background->MetaForeground->Alpha, 1) << "the person's parts show through each other";
  ComeHome(player);
  EXPECT_FALSE(landscape->IsActive());
}

TEST(HomeTest, LikesCountUpForAllWhoWaitAndNeverDown) {
  Player player({.Level = 3});
  ComeHome(player);
  int callbacks = 0;
  // The second amount arrives 0.3 seconds after the first, while the likes are still counting.
  // Neither callback may come before the count is through, and then both must.
  for (std::int32_t more : {25, 13}) {
    player.Game().MainCurrencyEntity->Likes += more;
    EventBus<CommonEvents::AnimateLikeCount>::Raise({.Callback = [&] { ++callbacks; }});
    player.Wait(0.3);
    EXPECT_EQ(callbacks, 0);
  }
  player.Wait(1.5);
  EXPECT_EQ(callbacks, 2);
  const std::string shown = std::to_string(player.Likes());
  EXPECT_EQ(player.TextAt("Likes/Amount"), shown);

  player.Game().MainCurrencyEntity->Likes -= 5;
  EventBus<CommonEvents::AnimateLikeCount>::Raise({.Callback = [&] { ++callbacks; }});
  // The callback has come during the raise itself: with fewer likes than shown there is nothing to
  // count, and the label keeps its higher number.
  EXPECT_EQ(callbacks, 3);
  EXPECT_EQ(player.TextAt("Likes/Amount"), shown);

  // Neither a make-over nor a reveal waits for likes that don't come.
  EventBus<MetaEvents::ApplyEditSettings>::Raise({.Type = MetaEditType::Main, .Home = true, .AnimEnd = true});
  *RevealPopup::IsAnimating = true;
  // The flag was set by hand, as if a reveal were running. Closing it has to clear the flag and
  // free input, although no new likes will arrive to end a count.
  EventBus<MetaEvents::RevealClosed>::Raise({});
  player.Wait(3);
  EXPECT_FALSE(player.IsBlocked() || *RevealPopup::IsAnimating || *LikeUI::IsAnimating);
}

TEST(HomeTest, AShowThatInterruptsAHideLeavesEverythingInPlace) {
  Player player({.Level = 7});
  ComeHome(player);
  const std::vector<std::string> buttons = player.Buttons(), texts = player.Texts();
  std::string arrived;
  EventBus<MetaEvents::SetUIElementTransition>::Raise({.Callback = [&] { arrived += "shown "; }});
  EventBus<MetaEvents::SetUIElementTransition>::Raise({.Hide = true, .Callback = [&] { arrived += "hidden "; }});
  player.Wait(3);
  // Both were raised in the same frame, the show first. The hide still finishes before the show,
  // so that everything is visible in the end.
  EXPECT_EQ(arrived, "hidden shown ");
  EXPECT_EQ(player.Buttons(), buttons);
  EXPECT_EQ(player.Texts(), texts);
}

// The parameter is the size of the window: upright, very wide and very narrow, since the cloth has
// to reach the sides in each.
class Curtain : public testing::TestWithParam<Vec2> {};
INSTANTIATE_TEST_SUITE_P(InWindows, Curtain, testing::Values(Vec2{720, 1280}, Vec2{1600, 500}, Vec2{300, 1200}));

TEST_P(Curtain, HidesTheChangeOfPeople) {
  Player player({.Level = 3, .Size = GetParam()});
  ComeHome(player);
  Heard<MetaEvents::CharacterReInitialized> changes;
  Heard<SDKEvents::ShowInterstitial> ads;
  const Ref<SkeletonView> curtain = Part<MetaScene>().CurtainAnim;
  EventBus<MetaEvents::ReInitializeCharacter>::Raise({.Level = 1, .UseCurtain = true, .PreventInterstitial = true});
  player.Wait(1);
  // The curtain is moving, but the person must not change while there is still something to see.
  EXPECT_TRUE(curtain->IsActive() && changes.Events.empty());
  ASSERT_TRUE(player.Await([&] { return curtain->Track().IsComplete(); }, 2));
  Bitmap picture(int(GetParam().x), int(GetParam().y));
  Screen().Draw(TargetOf(picture));
  // Samples the second column from either side at a sixth and five sixths of the height. In a
  // window of 720 x 1280 these are columns 1 and 718 and rows 213 and 1066.
  for (int x : {1, picture.Width() - 2}) {
    for (int y : {picture.Height() / 6, picture.Height() * 5 / 6}) {
      // Red lies in bits 16 to 23 and green in bits 8 to 15. Cloth counts as red by more than half
      // again as much as green: with green at 100, red must exceed 150. White fails, as 255 is
      // less than 382.
      const std::uint32_t pixel = picture.Row(y)[x], red = pixel >> 16 & 255, green = pixel >> 8 & 255;
      EXPECT_GT(red, 3 * green / 2) << "no cloth at " << x << ", " << y;
    }
  }
  player.Wait(2);
  EXPECT_FALSE(curtain->IsActive());
  EXPECT_EQ(changes.Events.size(), 1);
  EXPECT_TRUE(ads.Events.empty());
}

// Icons.

class PlainIconInner : public BaseHomeIconInner {
 public:
  // The inner object hangs in the icon's own, so the name is that of the outer object.
  void SetName() override { IconName = Owner().Parent()->Name(); }
};

// An icon that gives a prepared answer at its turn and keeps a record of the turns it got, so that
// a test can check their order, number and contents.
class ScriptedIcon : public BaseHomeIconOuter {
 public:
  std::optional<IconInitResponse> Answer;  ///< none: it fails
  std::vector<IconTurn> Turns;

  Task<IconInitResponse> InitAction(IconTurn turn) override {
    InitActionInvoked = true;
    Turns.push_back(turn);
    // Without an answer value() throws, which makes this icon the broken one.
    co_return Answer.value();
  }
  // Left empty so that page events don't touch the record of turns.
  void OnEvent(MetaEvents::MetaPageEnabled) override {}
};

Ref<ScriptedIcon> AddIcon(std::int32_t initOrder, std::optional<IconInitResponse> answer) {
  Object& object = Object::Make("Scripted", &Part<Page3IconGridManager>().Owner());
  // The object stays inactive until the inner part, the order and the answer are set. Otherwise
  // the icon could be enabled half finished and be sorted in by the wrong order.
  object.SetActive(false);
  ScriptedIcon& icon = object.Add<ScriptedIcon>();
  icon.InnerParent = Object::Make("Inner", &object).Add<PlainIconInner>();
  icon.InitOrder = initOrder;
  icon.Answer = answer;
  object.SetActive(true);
  return icon;
}

TEST(HomeIconsTest, TakeTheirTurnsAndPlacesInOrder) {
  using enum IconInitResponse;
  Player player({.Level = 3});
  ComeHome(player);
  // Created out of order on purpose: by InitOrder first comes at -3, then pausing at -2 and last
  // at -1.
  const auto last = AddIcon(-1, Continue), first = AddIcon(-3, ContinueTokenAnimated), pausing = AddIcon(-2, Pause);
  player.Frame();
  EXPECT_EQ(last->Owner().Parent()->Name(), "3");
  // A disabled icon gives up its place and the others move up, yet it still gets its turn below.
  first->Disable();
  EXPECT_EQ(last->Owner().Parent()->Name(), "2");

  Heard<MetaEvents::CheckBoosterUnlocks> ends;
  EventBus<CoreEvents::InputStateChange>::Raise({.Block = true});
  EventBus<MetaEvents::ContinueHomeIconInitSequence>::Raise({});
  player.Wait(2);
  // The first icon finds no tokens in flight. It answers that it has sent some, which the next one
  // is told. That one pauses, so last gets no turn and input stays blocked.
  EXPECT_FALSE(first->Turns.at(0).OtherTokensAnimated);
  EXPECT_TRUE(pausing->Turns.at(0).OtherTokensAnimated);
  EXPECT_TRUE(last->Turns.empty());
  EXPECT_TRUE(player.IsBlocked());

  EventBus<MetaEvents::ContinueHomeIconInitSequence>::Raise({.TokenAnimated = true});
  // Tokens were reported, so input is held back for about a second: still blocked after 0.9
  // seconds, free after 1.1.
  player.Wait(0.9);
  EXPECT_TRUE(player.IsBlocked()) << "tokens still fly";
  player.Wait(0.2);
  EXPECT_FALSE(player.IsBlocked());
  player.Wait(0.6);
  EXPECT_EQ(ends.Events.size(), 1);
  // The sequence was raised twice, but the second time it went on behind the pause and gave nobody
  // another turn.
  for (const auto& icon : {first, pausing, last}) EXPECT_EQ(icon->Turns.size(), 1);
}

TEST(HomeIconsTest, HaveTheirTurnsBeforeTheNextLevelHoweverSoonThePlayButtonIsTapped) {
  // The tap on Play comes once during the pause and once after the sequence has gone on. Both
  // times the chest of the win must open before the next level does.
  for (const bool isTappedInThePause : {true, false}) {
    SCOPED_TRACE(isTappedInThePause);
    Player player({.Level = 9});
    ComeHome(player);
    const auto pausing = AddIcon(-1, IconInitResponse::Pause);
    player.EnterLevel();
    player.Win();
    ASSERT_TRUE(player.Await([&] { return !pausing->Turns.empty(); }));
    GiveInputBack(InputBlock::Prioritized);  // as the screen does that presents a reward in the pause
    if (isTappedInThePause) player.Tap("Play");
    player.Wait(1);
    EventBus<MetaEvents::ContinueHomeIconInitSequence>::Raise({});
    if (!isTappedInThePause) player.Tap("Play");
    player.AwaitPopup("chest_anim_popup");
    EXPECT_EQ(player.Screen(), "home");
    OpenChest(player, "OpeningChest/Continue");
    player.EnterLevel();
  }
}

TEST(HomeIconsTest, ABrokenOneHoldsNobodyUp) {
  Player player({.Level = 3});
  ComeHome(player);
  AddIcon(-2, std::nullopt);
  const auto next = AddIcon(-1, IconInitResponse::Continue);
  player.Frame();
  // Begins to listen only now, so that the one error counted below is that of the broken icon.
  LogCapture log;
  EventBus<MetaEvents::ContinueHomeIconInitSequence>::Raise({});
  // The next icon has had its turn by the time the raise returns; no frame is needed in between.
  EXPECT_EQ(next->Turns.size(), 1);
  EXPECT_EQ(log.Errors().size(), 1);
}

TEST(HomeIconsTest, AnAdAfterAWinPaysOnce) {
  Player player({.Level = 13});
  ComeHome(player);
  EXPECT_FALSE(player.CanTap("RewardedVideoIcon/Inner"));
  player.EnterLevel();
  player.Win();
  AwaitHome(player);
  ComeHome(player);
  const std::int32_t coins = player.Coins();
  player.Wait(12);  // until the ad is loaded
  player.Tap("RewardedVideoIcon/Inner");
  player.Tap("Done");
  player.Idle();
  // One payment of 60. The icon must be gone afterwards, so that the same win can't pay again.
  EXPECT_EQ(player.Coins(), coins + 60);
  EXPECT_EQ(player.TextAt("Coins/Counter/Amount"), std::to_string(coins + 60));
  EXPECT_FALSE(player.CanTap("RewardedVideoIcon/Inner"));
}

TEST(HomeIconsTest, NoAdIsOfferedBesideALevelChest) {
  Player player({.Level = 19});
  ComeHome(player);
  player.EnterLevel();
  player.Win();
  AwaitHome(player);
  // The win of level 19 brings a chest. That is the difference from the test above, where an
  // ordinary win offers the ad.
  player.AwaitPopup("chest_anim_popup");
  OpenChest(player, "OpeningChest/Continue");
  ComeHome(player);
  EXPECT_FALSE(player.CanTap("RewardedVideoIcon/Inner"));
  EXPECT_FALSE(player.Sees("+60"));
}

// Sets of faces.

TEST(TileSetsTest, TheirButtonWaitsForItsLevelAndForAllOfThem) {
  // Level 24 is too early for the button. Level 26 is not, as the tests below show, but there the
  // content of one set fails to load.
  for (const PlayerStart& start :
       {PlayerStart{.Level = 24}, {.Level = 26, .Settings = {{"content_failing", "tile_sets_2"}}}}) {
    Player player(start);
    ComeHome(player);
    EXPECT_FALSE(player.CanTap("TileSets/Button")) << *start.Level;
  }
}

TEST(SiblingGame, HasItsWords) {
  PlayerStart start = AtQuietHome(26);
  // The earlier arrangement is captured before the assignment replaces it, and runs first, so the
  // quiet home is kept and only the package name is added.
  start.Arrange = [quiet = start.Arrange](Game& game) {
    quiet(game);
    MainAssetHolder::GetMainAssetHolder()->PackageName = "com.brastow.game";
  };
  Player player(start);
  ComeHome(player);
  player.Tap("TileSets/Button");
  player.AwaitPopup("cosmetic_settings");
  EXPECT_TRUE(player.Sees("Classic") && player.Sees("Seaside") && player.Sees("Picnic") && player.Sees("Toy Box"));
  player.ClosePopups();
  TurnToShop(player);
  player.Idle();
  EXPECT_TRUE(player.Sees("Welcome Bundle") && player.Sees("Once only"));

  PopupManager::Instance()->Show<UpdateRequiredPopup>({}, /*isForceUpdate=*/false, "1");
  player.Wait(1);
  EXPECT_TRUE(player.Sees("This version fixes problems"));
}

TEST(TileSetsTest, WhatIsOwnedCanBeChosenWhateverIsSold) {
  // Seaside is owned. It is taken off sale, then all are, and then the sale begins at a later level.
  const std::string toybox = R"({"ID": 43, "TileSetIndex": 3, "CosmeticCurrencyCost": 120, "PriceCent": 399})";
  struct Sale {
    std::string Config;
    bool IsToyboxSold;
  };
  const Sale sales[] = {{R"({"UnlockLevel": 25, "ShopCosmeticPackages": [)" + toybox + "]}", true},
                        {R"({"UnlockLevel": 25, "ShopCosmeticPackages": []})", false},
                        {R"({"UnlockLevel": 40, "ShopCosmeticPackages": [)" + toybox + "]}", false}};
  for (const auto& [config, isToyboxSold] : sales) {
    SCOPED_TRACE(config);
    PlayerStart start = AtQuietHome(26);
    start.Remote.emplace_back("ql_cosmetic_config", config);
    start.Arrange = [quiet = start.Arrange](Game& game) {
      quiet(game);
      // The player owns the sets with the indices 0 and 1, the second of which is Seaside.
      game.UserEntity->CosmeticSettingsEntity->AvailableTileSets = {0, 1};
    };
    Player player(start);
    ComeHome(player);
    player.Tap("TileSets/Button");
    player.AwaitPopup("cosmetic_settings");
    player.Tap("Popups/Dim");  // what gems are
    EXPECT_EQ(player.Sees("Toy Box"), isToyboxSold);
    // Seaside stands in row 3 while the Toy Box is sold and in row 2 when it is not.
    player.Tap(isToyboxSold ? "TileSetRow#3/Card/Choose" : "TileSetRow#2/Card/Choose");
    player.Idle();
    EXPECT_EQ(player.Game().TileData->SetName, "Seaside");
  }
}

TEST(TileSetsTest, TwoTapsPayOnce) {
  Player player({.Level = 26, .Arrange = [](Game& game) { game.MainCurrencyEntity->CosmeticCurrency = 130; }});
  ComeHome(player);
  player.Tap("TileSets/Button");
  player.Idle();
  // Calls the purchase directly, twice without a frame between. The price is 60 and 130 gems would
  // cover it twice, leaving 10, so it isn't a lack of gems that keeps the balance at 70.
  for (int tap = 0; tap < 2; ++tap) Part<CosmeticSettingsPopup>().BuyTileSet(1);
  player.Idle();
  EXPECT_EQ(player.Game().MainCurrencyEntity->CosmeticCurrency, 70);
}

TEST(TileSetsTest, OneIsBoughtForMoneyAndCostsNoGems) {
  Player player(AtQuietHome(26));
  AwaitStore(player);
  player.Tap("TileSets/Button");
  player.AwaitPopup("cosmetic_settings");
  player.Tap("Popups/Dim");  // what gems are
  player.Tap("TileSetRow#4/Card/Buy/Money");
  PayAndGoOn(player);
  // The set's name in the data is "Toybox", while the player reads "Toy Box".
  EXPECT_EQ(player.Game().TileData->SetName, "Toybox");
  EXPECT_EQ(player.Game().MainCurrencyEntity->CosmeticCurrency, 0);
  EXPECT_TRUE(player.CanTap("TileSetRow#4/Card/Choose"));
}

TEST(TileSetsTest, APriceThatCannotBePaidWithoutANetworkSaysSoInLettersThatCanBeRead) {
  Player player(AtQuietHome(26));
  AwaitStore(player);
  player.Tap("TileSets/Button");
  player.AwaitPopup("cosmetic_settings");
  player.Tap("Popups/Dim");  // what gems are
  // Cut off only after the store has loaded, so the price in money is there to be tapped.
  player.SetNetwork(false);
  player.Tap("TileSetRow#2/Card/Buy/Money");
  player.Wait(0.1);
  std::vector<WarningText*> warnings;
  Part<CosmeticSettingsPopup>().Owner().GetAllInChildren(warnings);
  // The popup holds several warnings or just one, most likely hidden; those whose container is
  // inactive don't count, and exactly one must be left.
  std::erase_if(warnings, [](const WarningText* warning) { return !warning->WarningContainer->IsActive(); });
  ASSERT_EQ(warnings.size(), 1u);
  const auto corners = warnings[0]->Text->Place().WorldCorners();
  // The text must span more than a fifth of the visible width, or it would be too small to read.
  EXPECT_GT(corners[2].x - corners[0].x, 0.2f * View::Visible().width);
  const auto message = warnings[0]->WarningContainer->Place().WorldCorners();
  EXPECT_LT(message[2].x, warnings[0]->Owner().Parent()->Place().WorldCorners()[2].x) << "it leaves the tile set's row";
}

TEST(TileSetsTest, OneIsBoughtWithGemsChosenAndKept) {
  Player player({.Level = 26, .Arrange = [](Game& game) { game.MainCurrencyEntity->CosmeticCurrency = 130; }});
  ComeHome(player);
  Heard<FirebaseEvents::CosmeticCurrencySpend> spent;
  auto gems = [&] { return player.Game().MainCurrencyEntity->CosmeticCurrency; };
  player.Tap("TileSets/Button");
  player.AwaitPopup("cosmetic_settings");
  player.Tap("Popups/Dim");  // what gems are
  player.Tap("TileSetRow#2/Card/Buy/Gems");
  player.Idle();
  EXPECT_EQ(gems(), 70);
  EXPECT_EQ(player.Game().TileData->SetName, "Seaside");
  ASSERT_EQ(spent.Events.size(), 1);
  EXPECT_EQ(spent.Events[0].Trigger, "tile_set_1");

  // The 70 gems that are left don't reach for this set, so the popup opens in place of a purchase.
  player.Tap("TileSetRow#4/Card/Buy/Gems");
  player.AwaitPopup("not_enough_cosmetic_currency");
  player.Tap("Ok");
  // Changes to another set and back, which must work without paying again: the gems are still 70
  // after the restart.
  player.Tap("TileSetRow#1/Card/Choose");
  player.Idle();
  EXPECT_EQ(player.Game().TileData->SetName, "Classic");
  player.Tap("TileSetRow#2/Card/Choose");
  player.Idle();

  player.Restart();
  ComeHome(player);
  EXPECT_EQ(gems(), 70);
  EXPECT_EQ(player.Game().TileData->SetName, "Seaside");
}

}  // namespace

}  // namespace quillon
