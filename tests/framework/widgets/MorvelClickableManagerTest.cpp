/*
 * Checks which touches reach the game board, which reach clickable things of the world, and which
 * are swallowed. Recorders in the place of the board and the things write each call as a word into
 * one shared string. A test presses or releases a finger, lets a frame run and compares the words
 * that came in. Reading through the fixture also empties the string, so an expectation covers what
 * was heard since the last reading. Tests that call the router or raise an event directly look at
 * the string themselves.
 */
#include "engine/draw/View.h"
#include "engine/system/Input.h"
#include "engine/ui/TapArea.h"
#include "framework/popups/PopupTest.h"
#include "framework/widgets/MorvelClickableManager.h"

namespace quillon {
namespace {

std::string heard;

// Words are parted by one space with none in front, so two calls in a frame read as "One:press
// Two:press".
void Hear(std::string_view what) { heard += JoinText(heard.empty() ? "" : " ", what); }

/// Writes down what the board is told: places in pixels, and fingers.
class RecordingBoard final : public Component, public IGameplayInput {
 public:
  // Only x is written, rounded to a whole pixel after the way from the world back to the screen. A
  // release at x 200 by finger 0 becomes "tap0@200"; other kinds of touch become "press".
  void GamePlayInput(Vec2 position, Touch touch, int touchId) override {
    Vec2 pixel = View::ToScreen(position);
    Hear(JoinText(touch == Touch::Release ? "tap" : "press", touchId, "@", std::lround(pixel.x)));
  }
  // A call without a finger is written as finger -1, which tells the two overloads apart in the
  // expected words.
  void GamePlayInput(Vec2 position, Touch touch) override { GamePlayInput(position, touch, -1); }
  void CheckToReleaseTile(int touchId) override { Hear(JoinText("let-go", touchId)); }
  void KillCollectionAreaAnim() override { Hear("stop"); }
};

class RecordingThing final : public Component, public IMorvelClickable {
 public:
  void OnClick(ClickType) override { Hear(Owner().Name() + ":press"); }
  void OnClickRelease(ClickType, bool same) override { Hear(Owner().Name() + (same ? ":click" : ":release")); }
};

class MorvelClickableManagerTest : public PopupTest {
 protected:
  MorvelClickableManagerTest() {
    heard.clear();
    Object::Make("Board").Add<RecordingBoard>();
    MorvelBase::CurrentScene()->MainCamera = Object::Make("Camera").Add<Camera>();
    EnterPart("Level");
  }
  ~MorvelClickableManagerTest() override { Input::Reset(); }

  std::string Press(Vec2 at, int finger = 0) { return Input::Press(at, finger), HeardInAFrame(); }
  std::string Release(Vec2 at, int finger = 0) { return Input::Release(at, finger), HeardInAFrame(); }
  // The comma runs the frame first, then takes the words and leaves the string empty for the next
  // step.
  std::string HeardInAFrame() { return Frame(), std::exchange(heard, {}); }

  /// A sheet over the whole screen, like the pictures of a tutorial.
  static Object& CoverScreen() {
    Object& sheet = Object::Make("Sheet");
    sheet.Add<Canvas>();
    sheet.Add<TapReceiver>();
    sheet.Add<Image>();
    return sheet;
  }
  static Object& MakeThing(const char* name, Vec2 pixel) {
    Object& thing = Object::Make(name);
    thing.Place().SetPosition(View::ToWorld(pixel));
    thing.Add<TapArea>();
    thing.Add<RecordingThing>();
    return thing;
  }
  static MorvelClickableManager& Router() { return *World::Find<MorvelClickableManager>(); }
};

TEST_F(MorvelClickableManagerTest, ATapStaysNearItsPress) {
  // The way out grows with the window, as the tiles do.
  for (const auto& [window, wayOut] : {std::pair(Vec2{1125, 2000}, 100.f), {{360, 640}, 32}, {{1600, 900}, 45}}) {
    View::SetScreen(window);
    EXPECT_EQ(Press({200, 300}), "press0@200");
    // The limit is a twentieth of the window's height in each row: 2000 / 20 = 100, 640 / 20 = 32,
    // 900 / 20 = 45. One pixel less is still a tap, reported at the place of the press; one pixel
    // more is let go.
    EXPECT_EQ(Release({199 + wayOut, 300}), "tap0@200");
    EXPECT_EQ(Press({200, 300}), "press0@200");
    EXPECT_EQ(Release({201 + wayOut, 300}), "let-go0");
  }
}

TEST_F(MorvelClickableManagerTest, FingersKeepApart) {
  EXPECT_EQ(Press({200, 300}), "press0@200");
  EXPECT_EQ(Press({250, 300}, 1), "") << "right beside the first";
  EXPECT_EQ(Release({250, 300}, 1), "");
  // Finger 1 is taken here, 300 pixels from finger 0, though it was ignored at 50.
  EXPECT_EQ(Press({500, 300}, 1), "press1@500");
  EXPECT_EQ(Release({200, 300}), "tap0@200");
  EXPECT_EQ(Release({500, 300}, 1), "tap1@500") << "a finger keeps its place when an earlier one is lifted";
}

TEST_F(MorvelClickableManagerTest, OnlyALevelInPlayGetsFingers) {
  Game.Platform().Platform = Platform::Editor;
  EXPECT_EQ(Press({200, 300}), "");
  Game.Platform().Platform = Platform::Ios;
  // Lifts the finger before the next press; any words this brings are thrown away.
  Release({200, 300});
  EnterPart("Home");
  EXPECT_EQ(Press({200, 300}), "");
  Release({200, 300});
  EnterPart("Level");
  *Game::GameStatus = State::GAMEPLAY_PAUSED;
  // A paused level does not stay silent as the cases above do: the board is told to let go of the
  // finger.
  EXPECT_EQ(Press({200, 300}), "let-go0");
  Release({200, 300});
  *Game::GameStatus = State::TUTORIAL;
  EXPECT_EQ(Press({200, 300}), "press0@200");
}

TEST_F(MorvelClickableManagerTest, ATouchThatEndedUnseenIsFinishedLater) {
  Press({200, 300});
  EventBus<CoreEvents::InputStateChange>::Raise({.Block = true});
  WatchesInput = false;
  // The finger is already up when the block ends, so the tap owed to the board has to come from a
  // later frame, with the place of the press.
  EXPECT_EQ(Release({200, 300}), "");
  Frame();
  Open("A");
  EventBus<CoreEvents::InputStateChange>::Raise({});
  EXPECT_EQ(HeardInAFrame(), "tap0@200") << "even behind a popup";
  *Game::GameStatus = State::GAMEPLAY_ACTIVE;
  EXPECT_EQ(Press({200, 300}), "") << "which takes all others";
  // The finger of the press above is still down, and the start of a level makes the board let go
  // of it.
  EventBus<GameplayEvents::LevelInitialized>::Raise({});
  EXPECT_EQ(HeardInAFrame(), "let-go0");
}

TEST_F(MorvelClickableManagerTest, TheFirstTutorialLetsFingersThrough) {
  CoverScreen();
  EXPECT_EQ(Press({200, 300}), "");
  Release({200, 300});
  Object& stage = Object::Make("Tutorial");
  stage.SetActive(false);
  auto& tutorial = stage.Add<TutorialController>();
  Manager->TutorialController = tutorial;
  tutorial.ActiveStep = std::make_shared<EmptyTutorialStep>(tutorial, std::make_shared<TutorialStepData>(100));
  // The same sheet still covers this spot; the tutorial with its active step is what changed since
  // the first press.
  EXPECT_EQ(Press({200, 300}), "press0@200");
}

TEST_F(MorvelClickableManagerTest, OverTheInterfaceThingsOfTheWorldAreClicked) {
  CoverScreen();
  Object &back = MakeThing("Back", {200, 300}), &front = MakeThing("Front", {200, 300});
  EXPECT_EQ(Press({200, 300}), "Back:press") << "the one that came first";
  EXPECT_EQ(Release({210, 300}), "Back:click");

  Press({200, 300});
  front.Add<SortingGroup>();
  // Front gained its sorting group while Back was held. The release finds Front first, which was
  // not pressed, so neither of them hears a click.
  EXPECT_EQ(Release({200, 300}), "Front:release Back:release") << "sorted things go first, and the other is let go";

  // Both have a group now, and order 5 puts Back ahead of Front, whose order was left alone.
  back.Add<SortingGroup>().Order = 5;
  EXPECT_EQ(Press({200, 300}), "Back:press");
  back.Destroy(), front.Destroy();
  Frame();
  // The pressed thing was destroyed before the release, which must then reach nobody.
  EXPECT_EQ(Release({200, 300}), "");

  MakeThing("One", {500, 300}), MakeThing("Two", {500, 300});
  Router().AllowPassThrough = true;
  EXPECT_EQ(Press({500, 300}), "One:press Two:press");
  EXPECT_EQ(Release({500, 300}), "One:release Two:release Two:release");

  *Game::GameStatus = State::GAMEPLAY_PAUSED;
  // With true as the last argument the paused state holds the click back; without it the same
  // click goes through. The things are called directly, so no frame is needed.
  Router().ArrangeClickables(ClickType::RIGHT, IGameplayInput::Touch::Press, {500, 300}, true);
  EXPECT_EQ(heard, "");
  Router().ArrangeClickables(ClickType::RIGHT, IGameplayInput::Touch::Press, {500, 300});
  EXPECT_EQ(heard, "One:press Two:press");
}

TEST_F(MorvelClickableManagerTest, AButtonStopsTheTray) {
  EventBus<CoreEvents::MorvelButtonPressed>::Raise({});
  EXPECT_EQ(std::exchange(heard, {}), "stop");
  EnterPart("Home");
  EventBus<CoreEvents::MorvelButtonPressed>::Raise({});
  EXPECT_EQ(heard, "");
}

TEST_F(MorvelClickableManagerTest, TheMouseReachesTheBoardThroughAPopup) {
  Open("A");
  MorvelClickableManager::ArrangeGamePlayInput(IGameplayInput::Touch::Press, {200, 300}, 0);
  MorvelClickableManager::ArrangeGamePlayInput(IGameplayInput::Touch::Press, {100, 300});
  // One word for two calls: the popup holds back the one that names finger 0, while the one
  // without a finger passes.
  EXPECT_EQ(heard, "press-1@100");

  Press({100, 300});
  EXPECT_FALSE(MorvelClickableManager::CheckForButtonInput());
  CoverScreen();
  Frame();
  // The finger pressed above is still down; the answer changes once the sheet lies over its place.
  EXPECT_TRUE(MorvelClickableManager::CheckForButtonInput());
}

}  // namespace
}  // namespace quillon
