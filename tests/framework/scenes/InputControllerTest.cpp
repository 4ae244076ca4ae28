/*
 * Presses the back key and raises input events to check when the controller passes a back press
 * on, which scene it names and how long input stays blocked. The fixture builds the scene, the
 * shell and the controller first and raises the input state event last, while its listener gathers
 * the back events that the tests count.
 */
#include "app/CombinedSceneController.h"
#include "data/Game.h"
#include "engine/system/Input.h"
#include "framework/scenes/InputController.h"
#include "support/GameTest.h"
#include "support/Heard.h"

namespace quillon {
namespace {

class InputControllerTest : public GameTest {
 protected:
  InputControllerTest() {
    scene = Object::Make("scene").Add<MorvelScene>();
    scene->Index = SceneName::CombinedScene;
    Object::Make("shell").Add<MorvelBase>();
    Object::Make("input").Add<InputController>();
    EventBus<CoreEvents::InputStateChange>::Raise({});
  }
  // Press and release take a frame apiece, so two calls in a row are two separate presses. At 0.02
  // s a frame they last 0.08 s, which is still too early for an event.
  void PressBack() {
    Input::PressKey(Key::Escape);
    Frame();
    Input::ReleaseKey(Key::Escape);
    Frame();
  }

  Ref<MorvelScene> scene;
  Heard<CommonEvents::BackButtonPressed> back;
};

TEST_F(InputControllerTest, TellsOfTheBackKeyALittleLater) {
  MorvelScene& home = Object::Make("home").Add<MorvelScene>();
  home.Index = SceneName::MetaScene;
  Object::Make("combined").Add<CombinedSceneController>().SetActiveSubScene(home);
  PressBack();
  PressBack();
  EXPECT_TRUE(back.Events.empty());
  Play(0.1);
  ASSERT_EQ(back.Events.size(), 2u) << "each press counts";
  // The main scene is CombinedScene, but the event names the sub-scene that is active in it.
  EXPECT_EQ(back.Events[0].Scene, SceneName::MetaScene);
}

TEST_F(InputControllerTest, TheBackKeyRestsInTutorialsAndWhileTheGameStarts) {
  *Game::GameStatus = Game::State::TUTORIAL;
  PressBack();
  *Game::GameStatus = Game::State::GAMEPLAY_ACTIVE;
  // The game status no longer holds the key back here, so the splash scene alone has to.
  scene->Index = SceneName::SplashScene;
  PressBack();
  Play(0.2);
  EXPECT_TRUE(back.Events.empty());
}

TEST_F(InputControllerTest, BlocksInputForAWhile) {
  InputController::BlockInputForDuration(0.5f);
  // The same event that the fixture raises must not lift a running block: input is still off after
  // 0.48 s and on again by 0.52 s.
  EventBus<CoreEvents::InputStateChange>::Raise({});
  Play(0.48);
  EXPECT_FALSE(MorvelBase::IsInputActive());
  Play(0.04);
  EXPECT_TRUE(MorvelBase::IsInputActive());
}

}  // namespace
}  // namespace quillon
