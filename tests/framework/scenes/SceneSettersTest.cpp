/*
 * Checks small components that act on their own once they are in a scene: one pauses a level, one
 * quits the game, one shows the frame rate and one puts a canvas on a layer. The tests only add or
 * instantiate them, switch objects, raise an event or let frames pass, and then read the shared
 * game state or the component that was changed. Layouts that were read are templates, which the
 * tests free themselves.
 */
#include "data/Game.h"
#include "data/records/services/AnalyticsEntity.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "engine/ui/Canvas.h"
#include "framework/scenes/FpsView.h"
#include "framework/scenes/SceneSetters.h"
#include "support/GameTest.h"

namespace quillon {
namespace {

class SceneSettersTest : public GameTest {};

TEST_F(SceneSettersTest, ALevelRestsWhileSomethingLiesOverIt) {
  using State = Game::State;
  MorvelScene& scene = Object::Make("scene").Add<MorvelScene>();
  Object::Make("shell").Add<MorvelBase>();
  Object& overlay = Object::Make("overlay");
  overlay.Add<GameStateSetter>();
  EXPECT_EQ(*Game::GameStatus, State::NON_INITIALIZED) << "not in a level";
  // The overlay is switched off before the scene becomes a level, because the setter looks at the
  // scene at the moment it is switched on or off.
  overlay.SetActive(false);
  scene.Index = SceneName::GameplayScene;
  overlay.SetActive(true);
  EXPECT_EQ(*Game::GameStatus, State::GAMEPLAY_PAUSED);
  overlay.SetActive(false);
  EXPECT_EQ(*Game::GameStatus, State::GAMEPLAY_ACTIVE);
}

TEST_F(SceneSettersTest, TheQuitSceneEndsTheGame) {
  Object::Make("quit").Add<QuitSceneController>();
  // Adding the controller isn't enough; it asks to quit during the next frame.
  EXPECT_FALSE(Game.WantsToQuit());
  Frame();
  EXPECT_TRUE(Game.WantsToQuit());
}

TEST_F(SceneSettersTest, OnlyTestersSeeTheFrameRate) {
  Object* layout =
      Layouts::Read(R"({"name": "Fps", "FpsView": {"FpsText": "."}, "MorvelButton": {}, "Text": {}})", "test");
  Object& view = Instantiate(*layout);
  auto load = [](bool isTester) {
    auto record = std::make_shared<AnalyticsEntity>();
    record->IsTester = isTester;
    EventBus<SDKEvents::AnalyticsEntityLoaded>::Raise({record});
  };
  load(false);
  EXPECT_FALSE(view.IsActive());
  // The view has to hear this event although the one before switched its object off, so its
  // subscription must outlast being inactive.
  load(true);
  EXPECT_TRUE(view.IsActive());
  Play(0.28);
  // Frames in the tests last 0.02 s, and 1 / 0.02 gives 50.
  EXPECT_EQ(view.Get<Text>()->Content(), "fps: 50.0");
  Object::FreeTemplate(*layout);
}

TEST_F(SceneSettersTest, ACanvasGoesToTheLayerThatItsLayoutNames) {
  Object* layout = Layouts::Read(R"({"Canvas": {}, "SortingLayerSetter": {"SortingLayerNameType": "Popup"}})", "test");
  const Object& sheet = Instantiate(*layout);
  Frame();
  EXPECT_EQ(sheet.Get<Canvas>()->Layer, SortingLayer::Popup);
  Object::FreeTemplate(*layout);
}

}  // namespace
}  // namespace quillon
