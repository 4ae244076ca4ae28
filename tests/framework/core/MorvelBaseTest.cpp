/*
 * Tests the shell that loads scenes, locks input and runs the splash picture and the loading bar,
 * on small scenes and layouts given as JSON text. The fixture loads the opening scene, steps two
 * frames to reach the splash scene and then makes Shell. Tests raise events or call Shell and then
 * step time with Frame() or Play(), without which waiting loads and tasks don't go on. A Heard
 * object records from the moment it is made, so it has to come before the deed it is to witness.
 */
#include "app/CombinedSceneController.h"
#include "data/Game.h"
#include "engine/core/Log.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Text.h"
#include "events/FirebaseEvents.h"
#include "events/MetaEvents.h"
#include "events/kinds/GameScreenType.h"
#include "framework/core/InputBlock.h"
#include "framework/core/MorvelBase.h"
#include "framework/widgets/MorvelProgressBar.h"
#include "home/MetaScene.h"
#include "program/GameController.h"
#include "support/GameTest.h"
#include "support/Heard.h"

namespace quillon {
namespace {

using Change = CoreEvents::InputStateChange;

class MorvelBaseTest : public GameTest {
 protected:
  MorvelBaseTest()
      : GameTest(
            {{"Opening", R"({"name": "Opening", "OpeningScene": {}})"},
             {"Splash", R"({"name": "Splash", "MorvelScene": {"Index": "SplashScene"}})"},
             {"Combined", R"({"name": "Combined", "MorvelScene": {"Index": "CombinedScene"}})"},
             {"Quit", R"({"name": "Quit", "QuitSceneController": {}})"},
             {"LevelCreator", R"({"name": "LevelCreator", "MorvelScene": {"Index": "LevelCreatorScene"}})"},
             {"Shell", R"({"name": "Shell", "MorvelBase": {"SplashImage": "Splash", "ProgressRoot": "Splash/Progress",
                                "ProgressBar": "Splash/Progress/Bar", "ProgressPercentage": "Splash/Progress/Percentage"},
                                "children": [{"name": "Splash", "children": [{"name": "Progress", "children": [
                                  {"name": "Bar", "Slider": {}, "MorvelProgressBar": {"slider": "."}}, {"name": "Percentage", "Text": {}}]}]}]})"}}) {
    // Scenes are loaded by their place in this list, so the opening scene has to stay first.
    Scenes::SetList({"Opening", "Splash", "Combined", "Quit", "LevelCreator"});
    Scenes::Load(0, SceneMode::Alone);
    for (int i = 0; i < 2; i++) Frame();  // the second leads on to the splash scene
    Shell = Instantiate(*Layouts::Find<MorvelBase>("Shell"));
    WatchesInput = false;  // these scenes never give it back
  }

  static void Raise(Change change) { EventBus<Change>::Raise(change); }

  Ref<MorvelBase> Shell;
};

// None of them sets Block, so raised as they stand they give input back; they differ in which
// locks they get past.
constexpr Change plain{}, prioritized{.Prioritized = true}, tutorial{.Tutorial = true},
    both{.Prioritized = true, .Tutorial = true};

// Goes through 6 locks, 4 kinds of change and both values of Block and IgnoreScroll, which makes
// 96 cases. Input is shared by them all, so each case first clears what the one before has left.
TEST_F(MorvelBaseTest, LocksDecideWhoMayChangeInput) {
  EXPECT_FALSE(MorvelBase::IsInputActive()) << "until somebody is ready for it";
  Heard<CoreEvents::LockScroll> scrolling;
  enum Held { Nothing, Plain, Prioritized, Tutorial, Both, Everything };
  const struct {
    Held Lock;
    bool AcceptsPlain, AcceptsPrioritized, AcceptsTutorial, AcceptsBoth;
  } cases[] = {
      {Nothing, true, true, true, true},    {Plain, true, true, true, true},  {Prioritized, false, true, true, true},
      {Tutorial, false, false, true, true}, {Both, false, false, true, true}, {Everything, false, false, false, false},
  };
  for (const auto& c : cases) {
    const std::pair<Change, bool> changes[] = {{plain, c.AcceptsPlain},
                                               {prioritized, c.AcceptsPrioritized},
                                               {tutorial, c.AcceptsTutorial},
                                               {both, c.AcceptsBoth}};
    for (auto [change, isAccepted] : changes) {
      for (bool block : {true, false}) {
        for (bool ignoreScroll : {true, false}) {
          // The prevention has to go first, as it would refuse the change that follows. That
          // change carries both flags because they get past every other lock.
          MorvelBase::SetPreventInputChanges(false);
          Raise(both);
          if (c.Lock != Nothing) {
            Raise({.Block = true,
                   .Prioritized = c.Lock == Prioritized || c.Lock == Both,
                   .Tutorial = c.Lock == Tutorial || c.Lock == Both});
          }
          // Set last, because earlier it would also have refused the lock itself.
          MorvelBase::SetPreventInputChanges(c.Lock == Everything);
          scrolling.Events.clear();

          change.Block = block, change.IgnoreScroll = ignoreScroll;
          Raise(change);
          auto where = testing::Message() << "lock " << c.Lock << ", change " << change.Block << change.Prioritized
                                          << change.Tutorial << change.IgnoreScroll;
          // A refused change leaves input as the lock left it, so active just when there was no
          // lock. Under the tutorial lock, for example, a prioritized release is refused and input
          // stays off.
          EXPECT_EQ(MorvelBase::IsInputActive(), isAccepted ? !block : c.Lock == Nothing) << where;
          // Scrolling follows accepted changes unless they ask to leave it alone. The assertion
          // also guards the access to the first event below.
          ASSERT_EQ(scrolling.Events.size(), isAccepted && !ignoreScroll ? 1u : 0u) << where;
          if (!scrolling.Events.empty()) EXPECT_EQ(scrolling.Events[0].Lock, block) << where;
        }
      }
    }
  }
}

// Runs up to the wait as soon as it is called, so input is blocked when the caller gets control
// back. A cancelled wait never reaches Release(), and the block has to come free as it goes out of
// scope.
Task<> BlockInputAndWait(Token stop) {
  InputBlock block(InputBlock::Prioritized);
  co_await Seconds(1).Under(stop);
  block.Release();
}

TEST_F(MorvelBaseTest, ABlockComesFreeOnEveryWayOut) {
  // Input starts inactive, so it is given back first; otherwise the checks of the block would
  // prove nothing.
  Raise(plain);
  BlockInputAndWait({});
  EXPECT_FALSE(MorvelBase::IsInputActive());
  Play(1.1);
  EXPECT_TRUE(MorvelBase::IsInputActive());

  TokenSource stop;
  BlockInputAndWait(stop.Get());
  stop.Cancel();
  // Far less than the second the task waits for, so input can have come back just through the
  // cancelling.
  Play(0.04);
  EXPECT_TRUE(MorvelBase::IsInputActive()) << "the task was stopped before it could give input back";
}

// Home and gameplay both lead to the combined scene. Asking for it again replaces the scene with a
// new one, while a load during another load, or one back to the splash scene, is refused without a
// callback or a screen view.
TEST_F(MorvelBaseTest, TheCombinedSceneTakesItsOwnPlace) {
  Heard<CommonEvents::CurrentSceneSet> scenes;
  Heard<FirebaseEvents::ScreenView> views;
  std::vector<float> loaded;
  auto load = [&](SceneName scene) {
    Shell->LoadScene(scene, {.Callback = [&](float milliseconds) { loaded.push_back(milliseconds); }});
  };
  EXPECT_TRUE(MorvelBase::IsScene(SceneName::SplashScene)) << "the opening scene has led there";
  load(SceneName::MetaScene);
  EXPECT_EQ(Shell->State(), MorvelBase::GameState::SceneLoading);
  load(SceneName::GameplayScene);
  Frame();
  // Kept to show that the second load really makes a new scene: this reference has to be empty
  // afterwards.
  Ref<MorvelScene> first = MorvelBase::CurrentScene();
  ASSERT_TRUE(first);
  EXPECT_EQ(first->Index, SceneName::CombinedScene);
  EXPECT_EQ(loaded.size(), 1u) << "the second load came while the first was on its way";

  load(SceneName::GameplayScene);
  Frame();
  EXPECT_FALSE(first);
  ASSERT_TRUE(MorvelBase::CurrentScene());
  EXPECT_EQ(MorvelScene::Current(), MorvelBase::CurrentScene());
  EXPECT_EQ(Shell->LoadedScenes, std::vector<Ref<MorvelScene>>{MorvelBase::CurrentScene()});
  EXPECT_EQ(loaded.size(), 2u);
  EXPECT_EQ(Shell->State(), MorvelBase::GameState::Active);
  EXPECT_FALSE(MorvelBase::IsInputActive()) << "the loaded scene gives it back when it is ready";
  EXPECT_TRUE(IsInputLost()) << "which this one never does";

  load(SceneName::SplashScene);
  EXPECT_EQ(Shell->State(), MorvelBase::GameState::Active) << "nobody goes back there";
  load(SceneName::LevelCreatorScene);
  Frame();
  EXPECT_EQ(MorvelBase::CurrentScene()->Index, SceneName::LevelCreatorScene);
  std::string names;
  for (const auto& view : views.Events) names += view.ScreenName + " ";
  EXPECT_EQ(names, "CombinedScene CombinedScene LevelCreatorScene ");
  EXPECT_EQ(scenes.Events.size(), 4u) << "the shell tells once when it starts";
}

TEST_F(MorvelBaseTest, AnUnloadCallsOffALoadThatStillWaits) {
  int loaded = 0, unloaded = 0;
  SceneLoad soon{.DelaySecond = 1, .Callback = [&](float) { ++loaded; }};
  auto unload = [&] { Shell->UnloadScene(SceneName::CombinedScene, [&] { ++unloaded; }); };
  Shell->LoadScene(SceneName::MetaScene, soon);
  Play(0.5);
  unload();
  Play(1);
  // Both counters can just go up, so a sum of 0 means that neither callback was called. The load
  // was due after 1 s, and 1.5 s have passed.
  EXPECT_EQ(loaded + unloaded, 0);
  EXPECT_EQ(Shell->State(), MorvelBase::GameState::Active);

  // A refused load takes over what can be called off, so the first one goes on.
  Shell->LoadScene(SceneName::MetaScene, soon);
  Shell->LoadScene(SceneName::MetaScene);
  // This calls off nothing, because the refused load has taken the first one's place there. The
  // first is still counted once its second is over.
  unload();
  Play(1.1);
  EXPECT_EQ(loaded, 1);

  // One that is being carried out is waited for.
  Shell->LoadScene(SceneName::LevelCreatorScene, {.Additive = true});
  EXPECT_EQ(MorvelBase::WaitingScene(), nullptr);
  unload();
  EXPECT_EQ(unloaded, 0);
  Play(0.04);
  EXPECT_EQ(unloaded, 1);
  EXPECT_EQ(MorvelBase::WaitingScene(), nullptr);
  ASSERT_TRUE(MorvelBase::CurrentScene());
  EXPECT_EQ(MorvelBase::CurrentScene()->Index, SceneName::LevelCreatorScene) << "it has come forward";
}

// Loading by the name of the home scene isn't enough for IsMeta(). It follows the part that the
// combined scene's controller was told is active, which is made by hand here.
TEST_F(MorvelBaseTest, KnowsWhichPartOfTheCombinedSceneIsInFront) {
  Shell->LoadScene(SceneName::MetaScene);
  Frame();
  EXPECT_FALSE(MorvelBase::IsMeta());
  MorvelScene& home = Object::Make("home").Add<MorvelScene>();
  home.Index = SceneName::MetaScene;
  Object::Make("combined").Add<CombinedSceneController>().SetActiveSubScene(home);
  EXPECT_TRUE(MorvelBase::IsMeta());
  EXPECT_FALSE(MorvelBase::IsGameplay());
}

TEST_F(MorvelBaseTest, TheLoadingBarNeverGoesBack) {
  const MorvelProgressBar& bar = *Shell->ProgressBar;
  Shell->LoadingStep(80);
  Shell->LoadingStep(20);
  Frame();
  EXPECT_EQ(bar.GetCurrentInt(), 80);
  EXPECT_EQ(Shell->ProgressPercentage->Content(), "") << "only downloads show a percentage";
  // A lower value, 30, doesn't move the bar back here either, and the text shows what the bar
  // stands at rather than the value passed.
  Shell->ArrangeProgressBar(true, 30);
  EXPECT_EQ(bar.GetCurrentInt(), 80);
  EXPECT_EQ(Shell->ProgressPercentage->Content(), "80%");
}

TEST_F(MorvelBaseTest, TheSplashPictureGoesOnceHomeIsReady) {
  Heard<FirebaseEvents::SplashScreenFirstOpen> opened;
  *MetaScene::IsCharacterInitialized = false;
  Play(1);
  // Raised twice on purpose: the picture must stay while the character isn't ready, then go, and
  // the opening is still reported just once. The second played before makes the reported duration
  // 1000 ms.
  EventBus<CommonEvents::OpenSplashScreen>::Raise({});
  EventBus<CommonEvents::OpenSplashScreen>::Raise({});
  Frame();
  EXPECT_TRUE(Shell->SplashImage->IsActive());
  *MetaScene::IsCharacterInitialized = true;
  Frame();
  EXPECT_FALSE(Shell->SplashImage->IsActive());
  ASSERT_EQ(opened.Events.size(), 1u);
  EXPECT_EQ(opened.Events[0].SplashDuration, 1000);
}

TEST_F(MorvelBaseTest, AlwaysReportsTheFirstLoadOfTheDevice) {
  Heard<FirebaseEvents::ScreenLoadFinished> finished;
  // The second load takes 0.1 s, yet its report repeats the 500 ms of the first.
  for (double seconds : {0.5, 0.1}) {
    Shell->LoadScene(SceneName::MetaScene, {.AppOpen = true});
    Frame(seconds);
  }
  ASSERT_EQ(finished.Events.size(), 2u);
  EXPECT_EQ(finished.Events[0].Duration, 500);
  EXPECT_EQ(finished.Events[1].Duration, 500);
}

TEST_F(MorvelBaseTest, FollowsPauseAndResume) {
  Game.Pause();
  EXPECT_EQ(Shell->State(), MorvelBase::GameState::Paused);
  Game.Resume();
  EXPECT_EQ(Shell->State(), MorvelBase::GameState::Active);
}

TEST_F(MorvelBaseTest, HomeIsStillOnceItHasSlidBack) {
  GameController& controller = Object::Make("controller").Add<GameController>();
  controller.IsAnimating = controller.DoNotTransitionHomeUIElements = true;
  Heard<MetaEvents::SetPlayButton> button;
  Heard<MetaEvents::SetUIElementTransition> transition;
  MorvelBase::MetaSceneSlideCallback(GameScreenType::LevelWin);
  // The win flag comes from the screen that was left, LevelWin here. at(0) throws, and so fails
  // the test, if no event was heard.
  EXPECT_TRUE(button.Events.at(0).IsWin);
  EXPECT_TRUE(controller.IsAnimating);
  // Nothing in this test carries out the transition, so its callback is called by hand. Both flags
  // have to hold until then, since the callback is what ends the animation.
  transition.Events.at(0).Callback();
  EXPECT_FALSE(controller.IsAnimating || controller.DoNotTransitionHomeUIElements);
}

}  // namespace
}  // namespace quillon
