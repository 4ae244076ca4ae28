/*
 * Plays the tutorials as a player meets them: the first lesson with its pointing hand, the
 * tooltips that introduce a feature, and the separate kinds of tutorial step. Most tests start a
 * Player at a chosen level, wait until a tooltip stands, act on it, and then read the controller's
 * active step and the record of what was seen. A recurring concern is what remains afterwards: a
 * tutorial that ends, is dropped or is overtaken must leave input free and nothing lying over the
 * screen. The helpers at the top wait for a tooltip and check its place and how it treats the back
 * key.
 */
#include <gtest/gtest.h>

#include "config/RemoteValues.h"
#include "config/models/VeskTutorialConfig.h"
#include "data/Game.h"
#include "data/records/TutorialEntity.h"
#include "engine/draw/View.h"
#include "engine/ui/Canvas.h"
#include "events/FirebaseEvents.h"
#include "events/SDKEvents.h"
#include "gameplay/scene/GameplayScene.h"
#include "home/MetaScene.h"
#include "home/frame/HomeTabs.h"
#include "home/icons/TokenIcon.h"
#include "playtest/Player.h"
#include "popups/CombinedPopupManager.h"
#include "popups/tutorial/FeatureTutorialHandler.h"
#include "popups/tutorial/TooltipPlace.h"
#include "popups/tutorial/TutorialController.h"
#include "popups/tutorial/TutorialHelper.h"
#include "support/Heard.h"
#include "support/QuietHome.h"

namespace quillon {
namespace {

using Lines = std::vector<std::string>;

// Dereferences the instance, so it needs a home or level that already runs. AwaitTooltip tests the
// pointer first for that reason.
TutorialController& Tutorial() { return *TutorialController::Instance(); }
bool HasSeen(FeatureID feature, TutorialTriggerAction trigger = TutorialTriggerAction::Seen) {
  return TutorialController::IsFeatureTutorialSeen(std::int32_t(feature), trigger);
}
// Gives the tooltip 0.4 seconds more after it has appeared, so that callers measure it at rest.
// The comma turns that wait into true, and it is skipped if the tooltip never came.
bool AwaitTooltip(Player& player) {
  return player.Await([] { return TutorialController::Instance() && Tutorial().TooltipParent->IsActive(); }, 20) &&
         (player.Wait(0.4), true);
}
Rect OnScreen(const Transform& place) {
  // Corners 0 and 2 lie opposite each other, which is enough to span the rectangle on the screen.
  const auto corners = place.WorldCorners();
  return Rect::FromCorners(View::ToScreen(corners[0].Flat()), View::ToScreen(corners[2].Flat()));
}

/// In a wide window, a long one, and the usual one, which stays.
void ExpectTooltipBesideItsSubject(Player& player) {
  // The last size is the one that fixed points such as {360, 1000} in the tests are meant for, so
  // the order matters to whoever taps afterwards.
  for (const Vec2 size : {Vec2{1600, 900}, Vec2{1080, 2400}, Vec2{720, 1280}}) {
    SCOPED_TRACE(JoinText(Tutorial().TooltipText->Content(), " at ", size.x));
    player.Resize(size);
    player.Wait(0.3);
    const Canvas* lifted = TutorialHelper::LiftedCanvas();
    ASSERT_TRUE(lifted && lifted->IsActive());
    // The lifted canvas holds what the tooltip explains. Its width has to be plausible, more than
    // 20 pixels and less than half the screen, so that neither an empty nor a full-screen canvas
    // passes for a subject.
    const Rect screen{0, 0, size.x, size.y}, subject = OnScreen(lifted->Place());
    const Rect bubble = OnScreen(Tutorial().TooltipBubble->Place());
    EXPECT_TRUE(!Tutorial().TooltipText->Content().empty() && player.Sees(Tutorial().TooltipText->Content()));
    EXPECT_TRUE(screen.Contains(bubble.Low()) && screen.Contains(bubble.High()));
    EXPECT_TRUE(subject.width > 20 && subject.width < size.x / 2 && screen.Contains(subject.Center()));
    EXPECT_FALSE(bubble.Overlaps(subject));
    // The tail may miss its subject by a fortieth of the window's height: 32 pixels at 720 by
    // 1280, 22.5 at 1600 by 900.
    const Vec2 reach{size.y / 40, size.y / 40};
    const Vec2 tail = View::ToScreen(Tutorial().TooltipTail->Place().Position().Flat());
    EXPECT_TRUE(Rect::FromCorners(subject.Low() - reach, subject.High() + reach).Contains(tail));
  }
}

// On the bare home screen the back key asks whether to quit. Under a tooltip it must neither open
// nor close a popup, nor take the tooltip away.
void ExpectBackKeyToRest(Player& player) {
  const Lines popups = player.Popups();
  player.Back();
  player.Idle();
  EXPECT_EQ(player.Popups(), popups);
  EXPECT_TRUE(Tutorial().TooltipParent->IsActive());
}

// Opens the first lesson up to the point where the hand shows. A failed ASSERT leaves only this
// function, so the calling test goes on even then.
void ReachHand(Player& player) {
  player.AwaitPopup("GameplayIntro");
  player.Tap("GameplayTutorialPopup/Content/Play");
  player.Wait(0.3);
  ASSERT_TRUE(Tutorial().TutorialHand->IsActive());
}

TEST(FirstLesson, EndsWithTheTileThatTheHandPointsAtAndNeverComesAgain) {
  Player player;
  player.AwaitPopup("GameplayIntro");
  player.Back();
  // A point at the left edge, halfway down the window, and so beside the popup's content.
  player.TapAt({20, 640});
  player.Wait(0.5);
  EXPECT_EQ(player.Popups(), Lines{"GameplayIntro"}) << "only its button closes it";
  ReachHand(player);
  player.Resize({1600, 900});
  player.Wait(0.5);

  Heard<GameplayEvents::TileCollected> tiles;
  Heard<FirebaseEvents::TutorialFinished> finished;
  // The hand's place is read after the resize, so this also proves that it still points at its
  // tile in a wide window.
  player.TapAt(View::ToScreen(Tutorial().TutorialHand->Place().Position().Flat()));
  player.Idle();
  // Exactly one tile is collected and it makes a match, so the tap on the board is neither lost
  // nor counted twice.
  ASSERT_EQ(tiles.Events.size(), 1u);
  EXPECT_TRUE(tiles.Events[0].Match);
  ASSERT_EQ(finished.Events.size(), 1u);
  EXPECT_EQ(finished.Events[0].Trigger, TutorialFinishTrigger::TILE_TAP);
  EXPECT_FALSE(Tutorial().TutorialHand->IsActive());

  // The finished lesson has to outlast a restart: the player lands in the level with no intro
  // popup in front of him.
  player.Restart();
  player.Idle();
  EXPECT_EQ(player.Screen(), "level");
  EXPECT_EQ(player.Popups(), Lines());
}

TEST(FirstLesson, CanBeLeftHalfWayAndComesAgain) {
  Player player;
  ReachHand(player);
  player.Tap("Settings/Button");
  player.AwaitPopup("gameplay_settings");
  player.Wait(0.5);
  player.TapAt({20, 640});
  ASSERT_TRUE(player.Await([&] { return player.Popups().empty(); }, 3)) << "the lesson keeps no popup open";

  player.Tap("Back");
  ASSERT_TRUE(player.Await([&] { return player.Screen() == "home"; }));
  player.ClosePopups();
  // Leaving the level ends the step and hides the hand. Otherwise the lesson would hang over the
  // home screen and keep the back key from its work, which the next lines try.
  EXPECT_FALSE(Tutorial().ActiveStep || Tutorial().TutorialHand->IsActive());
  player.Back();
  player.AwaitPopup("meta_quit");
  player.TapAt({20, 640});
  player.Idle();
  EXPECT_EQ(player.Popups(), Lines());

  player.Restart();
  ReachHand(player);
  // With two tiles held, the third completes the match and all three leave the tray. Had the
  // lesson kept its progress from before the restart, the hand could point at the wrong tile.
  player.TapAt(View::ToScreen(Tutorial().TutorialHand->Place().Position().Flat()));
  player.Wait(2);
  EXPECT_TRUE(GameplayScene::Instance()->HeldTiles().empty()) << "it points at the third of three";
}

TEST(FeatureTooltips, EachFeatureSaysOnceWhatItIs) {
  // On a Thursday all events run.
  Player player({.Level = 60, .Stars = 1, .Date = "2027-01-07T10:00:00Z", .Remote = {OnlyOpens({})}});
  std::set<std::string> said;
  // Eleven rounds through a level and back give each tooltip a visit of its own. The step between
  // rounds also runs after a continue, so a visit without a tooltip still leads on to the next.
  for (int visit = 0; visit < 11; ++visit, player.EnterLevel(), player.Tap("TopView/Back")) {
    // Closes with the back key whatever popups came up, one by one, until the screen is bare,
    // because a popup in front would keep the tooltip away.
    for (player.Idle(), player.Wait(3); !player.Popups().empty(); player.Idle()) player.Back(), player.Wait(0.3);
    if (!Tutorial().ActiveStep) continue;
    const std::string words = Tutorial().TooltipText->Content();
    // Inserting into the set fails on a text that was shown before, which is how a tooltip that
    // comes twice is caught.
    EXPECT_TRUE(said.insert(words).second) << words;
    ExpectTooltipBesideItsSubject(player);
    player.TapAt({360, 1000});
    player.Idle();
    EXPECT_FALSE(Tutorial().ActiveStep || player.CanTap("Popups/Dim")) << words;
    EXPECT_TRUE(player.CanTap("Play")) << words;
  }
  const auto config = Remote<VeskFeatureTutorialConfig>();
  // Compares with the configuration and not with a fixed number. A feature added there needs a
  // visit of its own, so the eleven rounds may then have to grow.
  EXPECT_EQ(said.size(), config->FeatureTutorialModels.size());
  for (const FeatureTutorialModel& feature : config->FeatureTutorialModels)
    EXPECT_TRUE(HasSeen(feature.ID)) << EnumName(feature.ID);
}

TEST(FeatureTooltips, ThatFollowAPopupLetNoOtherOpenBeneathThem) {
  Player player({.Level = 26, .Remote = {OnlyOpens({FeatureID::RateUsPopup})}});
  player.EnterLevel();
  player.Win();
  player.AwaitPopup("rate_us");
  player.Tap("Later");
  ASSERT_TRUE(AwaitTooltip(player));
  // With the rating popup just closed, a back key that got through would bring up another popup
  // under the tooltip.
  ExpectBackKeyToRest(player);
}

TEST(FeatureTooltips, TakeThePlaceOfABubbleThatThePlayerHasOpened) {
  Player player({.Level = 24, .Date = "2027-01-08T10:00:00Z", .Remote = {OnlyOpens({})}});
  ASSERT_TRUE(player.Await([&] { return player.CanTap("Counters/Likes"); }));
  player.TapNow("Counters/Likes");
  player.Wait(0.2);
  const std::string likes = "collect likes!";
  ASSERT_TRUE(player.Sees(likes));
  ASSERT_TRUE(AwaitTooltip(player));
  player.Wait(0.5);
  // Both bubbles explain something, so the one the player opened has to be gone once the tooltip
  // stands.
  EXPECT_FALSE(player.Sees(likes));
}

TEST(FeatureTooltips, TheLeaderboardExplainsItsLikes) {
  Player player(AtQuietHome(60));
  player.ClosePopups();
  player.Tap("LeaderboardIcon/Inner");
  player.Tap("Save");  // his name comes first
  ASSERT_TRUE(AwaitTooltip(player));
  ExpectTooltipBesideItsSubject(player);
  ExpectBackKeyToRest(player);
  // The like button is the lit subject, and a tap on it ends the step. What gets recorded is the
  // Clicked trigger, separate from the Seen trigger of the tooltip on the home screen.
  player.Tap("Score/Like");
  player.Idle();
  EXPECT_FALSE(Tutorial().ActiveStep) << "a tap on what is lit leads on";
  EXPECT_TRUE(HasSeen(FeatureID::Leaderboard, TutorialTriggerAction::Clicked));
  player.ClosePopups();
  EXPECT_TRUE(player.CanTap("Play"));
}

TEST(FeatureTooltips, TheShopOfALevelIntroducesItselfAfterTheFirstAdButNotOverAPopup) {
  Player player(AtQuietHome(21));
  player.EnterLevel();
  player.Wait(32);  // no ad comes sooner
  EventBus<SDKEvents::ShowInterstitial>::Raise({.TriggerType = InterstitialTriggerType::Test});
  player.Tap("Done");
  // The step already runs before its tooltip is visible, and the popup below uses that gap. The
  // step has to be dropped without leaving input blocked, and it comes again when the level is
  // next entered.
  ASSERT_TRUE(player.Await([] { return Tutorial().IsRunning(TutorialStep::ShopInLevel); }));
  CombinedPopupManager::GetInstance()->OpenNewLevelPopup();  // slips in before it shows
  player.Wait(1);
  EXPECT_FALSE(Tutorial().ActiveStep || player.IsBlocked());
  player.Tap("Okay");
  player.Tap("TopView/Back");
  player.ClosePopups();
  player.Tap("Play");
  ASSERT_TRUE(AwaitTooltip(player));
  ExpectTooltipBesideItsSubject(player);

  Heard<FirebaseEvents::TutorialFinished> finished;
  // Tapping the lit subject does two things at once: it opens the shop and finishes the tutorial,
  // with a feature tap as the trigger.
  player.TapAt(View::ToScreen(TutorialHelper::LiftedCanvas()->Place().WorldCenter()));
  player.AwaitPopup("shop");
  ASSERT_EQ(finished.Events.size(), 1u);
  EXPECT_EQ(finished.Events[0].Trigger, TutorialFinishTrigger::FEATURE_TAP);
  player.ClosePopups();
  // A win and another level prove that the introduction isn't repeated once it was finished.
  player.Win();
  player.EnterLevel();
  player.Wait(1);
  EXPECT_FALSE(Tutorial().ActiveStep);
}

/// He has a star, and doesn't know yet what for.
PlayerStart NewToMakeOvers() {
  PlayerStart start = AtQuietHome(3, FeatureID::MetaEdit);
  start.Stars = 1;
  return start;
}

TEST(FeatureTooltips, InviteNobodyToSpendStarsThatHeLacks) {
  Player player(AtQuietHome(4, FeatureID::MetaEdit));
  // He starts without a star, so the tooltip stays away and, just as important, isn't marked as
  // seen. The win changes that, and it comes.
  player.Idle();
  player.Wait(3);
  EXPECT_FALSE(Tutorial().ActiveStep || HasSeen(FeatureID::MetaEdit));
  player.EnterLevel();
  player.Win();
  EXPECT_TRUE(AwaitTooltip(player));
}

TEST(FeatureTooltips, EndWithATapOnTheirIconWhichStillWorks) {
  Player player(NewToMakeOvers());
  ASSERT_TRUE(AwaitTooltip(player));
  player.Tap("EditIcon/Inner");
  player.Idle();
  EXPECT_TRUE(HasSeen(FeatureID::MetaEdit));
  EXPECT_EQ(player.Screen(), "edit");
  EXPECT_FALSE(Tutorial().TooltipParent->IsActive());
}

TEST(FeatureTooltips, AreNotForAPlayerWhoHasOpenedTheFeatureBefore) {
  Player player(NewToMakeOvers());
  ASSERT_TRUE(AwaitTooltip(player));
  // Dropping takes the tooltip away without recording it, as the next line makes sure. What is
  // seen at the end can therefore only come from the tap on the icon.
  Tutorial().DropTooltip();  // it would come another time
  ASSERT_FALSE(HasSeen(FeatureID::MetaEdit));
  player.Tap("EditIcon/Inner");
  player.Idle();
  EXPECT_TRUE(HasSeen(FeatureID::MetaEdit));
}

TEST(FeatureTooltips, WaitForTheirPageToBeInFrontAndAtRest) {
  Player player(NewToMakeOvers());
  // Asks for three things because a page can be in place while input is still shut, or free while
  // something lies over the button.
  const auto isFree = [&] { return player.Screen() == "home" && !player.IsBlocked() && player.CanTap("Play"); };
  ASSERT_TRUE(player.Await(isFree));
  player.TapNow("Play");  // before it has come
  player.EnterLevel();
  player.Tap("TopView/Back");
  ASSERT_TRUE(player.Await([&] { return isFree() && *MetaScene::ArePagesInitialized; }));
  // Changes the page while the tooltip is due. For as long as another tab is in front it may
  // neither show, nor lay its dim over the page, nor count as seen.
  player.TapNow("ShopTab");
  player.Wait(5);
  EXPECT_FALSE(Tutorial().ActiveStep || player.CanTap("Popups/Dim") || HasSeen(FeatureID::MetaEdit));
  player.Tap("VisitTab");
  player.Wait(5);
  EXPECT_FALSE(Tutorial().ActiveStep);
  player.Tap("HomeTab");
  ASSERT_TRUE(AwaitTooltip(player));
  ExpectTooltipBesideItsSubject(player);
}

TEST(FeatureTooltips, LeaveAPlayerAloneWhoHasJustTappedATab) {
  int dueAt = 0;
  // Counts the frames from the start until the step begins. The bound makes the test fail, and not
  // run on for good, if it never does.
  for (Player player(NewToMakeOvers()); !TutorialController::Instance() || !Tutorial().ActiveStep; dueAt++) {
    ASSERT_LT(dueAt, 600);
    player.Frame();
  }
  for (int before = 1; before <= 6; before++) {
    Player player(NewToMakeOvers());
    // Starts again and stops a few frames short of that moment: with the step due at frame 300 and
    // before at 2, frames 2 to 299 are played, which is 298. This needs two runs from the same
    // start to go alike frame by frame.
    for (int frame = before; frame < dueAt; frame++) player.Frame();
    player.TapNow("ShopTab");
    player.Wait(2);
    // Either outcome is fine, the tap losing and the main page staying, or the tap winning and no
    // tooltip coming. A tooltip over another page is not.
    EXPECT_TRUE(HomeTabs::IsMainPageInFront() || !Tutorial().ActiveStep) << before << " frames before it";
  }
}

TEST(FeatureTooltips, ComeWithTheWinThatUnlocksTheirFeature) {
  // The first pair is spelled out because it fixes the element type for the one after it.
  for (const auto& [level, feature] : {std::pair(15, FeatureID::Streak), {21, FeatureID::FireworkRain}}) {
    SCOPED_TRACE(EnumName(feature));
    PlayerStart start = AtQuietHome(level, feature);
    start.Date = "2027-01-07T10:00:00Z";  // a Thursday, when both run
    Player player(start);
    player.EnterLevel();
    player.Win();
    EXPECT_TRUE(AwaitTooltip(player));
  }
}

TEST(FeatureTooltips, LetTheCoinsFlyIntoThePiggyBankFirst) {
  PlayerStart start = AtQuietHome(21, FeatureID::FireworkRain);
  start.Date = "2027-01-07T10:00:00Z";
  Player player(start);
  player.EnterLevel();
  player.Win();
  // Waits for the flight to begin. Without this the loop below might not run even once and would
  // prove nothing.
  ASSERT_TRUE(player.Await(TokenIconInner::AreTokensFlying, 20));
  while (TokenIconInner::AreTokensFlying()) {
    // Looks at each frame of the flight, since a step that began just briefly would slip past a
    // longer wait.
    ASSERT_FALSE(Tutorial().ActiveStep);
    player.Frame();
  }
  EXPECT_TRUE(AwaitTooltip(player));
}

TEST(FeatureTooltips, WaitNoLongerThanUntilThePlayerIsBackFromTheEditScreen) {
  Player player(AtQuietHome(9, FeatureID::DailyGift));
  ASSERT_TRUE(player.Await([&] { return player.CanTap("EditIcon/Inner") && !player.IsBlocked(); }));
  player.TapNow("EditIcon/Inner");  // before it has come
  // The tooltip falls due while the edit screen is open. It must not be lost by that, but has to
  // come on the return.
  player.Wait(5);
  player.Tap("BackPlace/Back");
  ASSERT_TRUE(AwaitTooltip(player));
  ExpectTooltipBesideItsSubject(player);
}

TEST(FeatureTooltips, GoWithAnIconWhoseEventEnds) {
  Player player(AtQuietHome(16, FeatureID::Streak));
  ASSERT_TRUE(AwaitTooltip(player));
  player.Away(5 * Player::Day);  // into the weekend, which has no streak
  player.Wait(3);
  // First makes sure that the icon has really gone, then that its tooltip went with it and nothing
  // covers the play button.
  ASSERT_FALSE(player.CanTap("StreakIcon/Inner"));
  EXPECT_FALSE(Tutorial().ActiveStep);
  EXPECT_TRUE(player.CanTap("Play"));
}

TEST(FeatureTooltips, GoOnInsideThePopupAndGoWithIt) {
  Player player(AtQuietHome(60));
  player.ClosePopups();
  player.Tap("TileSets/Button");
  ASSERT_TRUE(AwaitTooltip(player));
  ExpectBackKeyToRest(player);
  // Closes the popup from code, because the back key rests while the tooltip stands, as was just
  // checked.
  PopupManager::Instance()->ActivePopups().back()->ClosePopupClick(true);
  player.Idle();
  EXPECT_EQ(player.Popups(), Lines());
  EXPECT_FALSE(Tutorial().TooltipParent->IsActive() ||
               HasSeen(FeatureID::CosmeticCurrency, TutorialTriggerAction::Clicked));

  // The tutorial wasn't recorded when its popup was closed, so opening the popup again has to
  // bring it back.
  player.Tap("TileSets/Button");
  ASSERT_TRUE(AwaitTooltip(player));
  ExpectTooltipBesideItsSubject(player);
  player.Tap("Content/Gems");
  player.Idle();
  EXPECT_FALSE(Tutorial().ActiveStep) << "a tap on what is lit leads on";
  EXPECT_TRUE(HasSeen(FeatureID::CosmeticCurrency, TutorialTriggerAction::Clicked));
  // The tap on the lit gems ends the tutorial but leaves the popup around it open.
  EXPECT_EQ(player.Popups(), Lines{"cosmetic_settings"});
  player.Tap("Close");
  player.Idle();
  EXPECT_TRUE(player.CanTap("Play"));
}

TEST(FeatureTooltips, GoWithTheirPopupEvenIfAnotherFingerWasOnTheRanks) {
  PlayerStart start = AtQuietHome(60);
  // Puts a further step behind the arrangement that AtQuietHome made. The capture copies the old
  // function before the assignment replaces it, so quiet calls the former one and not itself.
  start.Arrange = [quiet = start.Arrange](Game& game) {
    quiet(game);
    game.TutorialEntity->AddFeatureTutorial(std::int32_t(FeatureID::Leaderboard), TutorialStep::FeatureClicked);
  };
  Player player(start);
  player.ClosePopups();
  ASSERT_TRUE(player.Await([&] { return player.CanTap("LeaderboardIcon/Inner"); }));
  // Two taps follow each other without a wait, as from two fingers. The tile sets win, and their
  // tooltip must depend on their own popup alone.
  player.TapNow("LeaderboardIcon/Inner");
  player.TapNow("TileSets/Button");
  ASSERT_TRUE(AwaitTooltip(player));
  EXPECT_EQ(player.Popups(), Lines{"cosmetic_settings"});
  player.ClosePopups();
  player.Wait(1);
  EXPECT_FALSE(Tutorial().TooltipParent->IsActive());
  // The ranks lost the race earlier, and they must still open now: no half-begun request may stay
  // behind.
  player.Tap("LeaderboardIcon/Inner");
  player.Wait(0.5);
  EXPECT_TRUE(player.IsOpen("leaderboard_popup"));
}

TEST(FeatureTooltips, ThatComeTooLateAreDroppedAndLeaveInputFree) {
  Player player(AtQuietHome(60));
  player.ClosePopups();
  *MetaScene::CurrentState = MetaState::Intro;  // as right after a level
  // The popup opens while the home screen is still in its intro, so its tooltip can't start. When
  // the state changes half a second later the moment is past: the tooltip is dropped, the block is
  // lifted, and the popup stays.
  player.Tap("TileSets/Button");
  player.Wait(0.5);
  *MetaScene::CurrentState = MetaState::Pending;
  player.Wait(0.5);
  EXPECT_FALSE(player.IsBlocked() || Tutorial().ActiveStep);
  EXPECT_EQ(player.Popups(), Lines{"cosmetic_settings"});
}

TEST(FeatureTooltips, GiveWayToAPopupThatIsQuicker) {
  Player player(NewToMakeOvers());
  ASSERT_TRUE(AwaitTooltip(player));
  Tutorial().DropTooltip();
  *MetaScene::CurrentState = MetaState::Intro;  // as right after a level
  Tutorial().StartFeatureTriggerStep(std::int32_t(FeatureID::MetaEdit), TutorialTriggerAction::Seen, Direction::Up);
  // The waiting step shuts input at once, before there is anything to see. That is why giving up
  // has to open it again when the sample popup gets in first.
  ASSERT_TRUE(player.IsBlocked());
  PopupManager::Instance()->ShowSample("StarPopup");
  *MetaScene::CurrentState = MetaState::Pending;
  player.Wait(1);
  EXPECT_FALSE(player.IsBlocked() || Tutorial().ActiveStep || HasSeen(FeatureID::MetaEdit));
  player.ClosePopups();
  EXPECT_TRUE(player.CanTap("Play"));
}

TEST(TutorialSteps, OfEveryKindShowThemselvesAndLeaveNothingBehind) {
  using Kind = TutorialController::StepKind;
  Player player(AtQuietHome(3));
  player.ClosePopups();
  const auto start = [&](Kind kind) {
    // The same step number serves for each kind, so its completion is wiped before every start.
    // The kind is set before StartStep, which reads it from there.
    player.Game().TutorialEntity->RemoveCompletedTutorialStep(100);
    Tutorial().StepKinds[100] = kind;
    Tutorial().GetStepData(100)->Force = false;
    Tutorial().StartStep(100);
  };
  start(Kind::Dialogue);
  player.Wait(1.35);
  // Comes while the text is still being written out. The first tap fills in the rest, and the
  // second one completes the step.
  Tutorial().ProcessBackgroundClick();
  EXPECT_TRUE(Tutorial().ActiveStep && player.Sees("three matching tiles"))
      << "the first tap only shows all of the text";
  Tutorial().ProcessBackgroundClick();
  EXPECT_TRUE(TutorialController::IsStepCompleted(100));

  start(Kind::DialogueArrow);
  Tutorial().SetArrowTarget({0, 2});
  player.Wait(3);
  EXPECT_TRUE(Tutorial().TutorialArrow->IsActive() && player.Sees("three matching tiles"));
  // The dialogue box has to keep clear of the point that the arrow shows, or it would cover what
  // it talks about.
  EXPECT_FALSE(OnScreen(Tutorial().DialogueTextParent->Place()).Contains(View::ToScreen({0, 2})));
  Tutorial().ProcessBackgroundClick();
  EXPECT_TRUE(TutorialController::IsStepCompleted(100));

  start(Kind::TextBoxHand);
  Tutorial().SetHandTargets({{-2, 0}, {2, 0}});
  // The hand begins at x = -2, so passing 1.9 proves that it has travelled to the second target.
  EXPECT_TRUE(player.Await([] { return Tutorial().TutorialHand->Place().Position().x > 1.9f; }, 5)) << "it walks round";
  // Starts while the step with the hand is still active, which thus has to give way without being
  // completed.
  start(Kind::TextBoxArrow);
  Tutorial().SetArrowTarget({1, 1});
  EXPECT_TRUE(Tutorial().TutorialArrow->IsActive() && Tutorial().TextBoxParent->IsActive());
  Tutorial().ActiveStep->CompleteStep(true, TutorialFinishTrigger::NONE);
  player.Idle();
  // Looks at each direct child of the controller's object, so that a part left over from an
  // earlier kind is found too and named in the message.
  for (const Object* part : Tutorial().Owner().Children()) EXPECT_FALSE(part->IsActive()) << part->Name();
}

TEST(TooltipPlaces, AreOnTheScreenAndBesideWhatTheyExplain) {
  for (const Rect screen : {Rect{0, 0, 1125, 2000}, Rect{0, 0, 3555, 2000}}) {
    // Left edge, middle and right edge: on the narrow screen 0, 462.5 and 925. An icon at 0 has no
    // room for a bubble of 600 on its left, so the wanted side has to yield there.
    for (const float x : {0.f, screen.width / 2 - 100, screen.width - 200}) {
      for (const float y : {0.f, 900.f, 1800.f}) {
        for (Direction side : {Direction::Left, Direction::Right, Direction::Up, Direction::Down}) {
          const Rect icon{x, y, 200, 200};
          const Rect bubble = PlaceTooltip(icon, side, {600, 220}, screen).Bubble;
          EXPECT_TRUE(screen.Contains(bubble.Low()) && screen.Contains(bubble.High()) && !bubble.Overlaps(icon))
              << x << ", " << y;
        }
      }
    }
  }
  // Here 900 pixels are free on the left and the bubble needs 600, so the side that was asked for
  // must be kept and not changed without need.
  EXPECT_EQ(PlaceTooltip({900, 900, 200, 200}, Direction::Left, {600, 220}, {0, 0, 1125, 2000}).Side, Direction::Left);
}

}  // namespace
}  // namespace quillon
