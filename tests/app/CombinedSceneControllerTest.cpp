#include "app/CombinedSceneController.h"
#include "engine/core/Log.h"
#include "events/GameplayEvents.h"
#include "events/MetaEvents.h"
#include "events/kinds/FeatureID.h"
#include "home/BackgroundUI.h"
#include "support/GameTest.h"
#include "support/Heard.h"

namespace quillon {
namespace {

class SlowBackground : public BackgroundUI {
 public:
  bool Fails = false;
  // Fails after the wait and not at once, so the error arrives in the middle of a switch.
  Task<> ChangeBackground(bool, float duration) override {
    co_await Seconds(duration);
    if (Fails) throw std::runtime_error("no such picture");
  }
};

class CombinedSceneControllerTest : public GameTest {
 protected:
  CombinedSceneControllerTest() {
    Object& object = Object::Make("Combined");
    // Kept inactive until the scenes and cameras are set, so that the controller doesn't begin
    // with empty references.
    object.SetActive(false);
    Scene = &object.Add<CombinedSceneController>();
    Home = MakePart("Home", SceneName::MetaScene);
    Board = MakePart("Board", SceneName::GameplayScene);
    Board->Owner().SetActive(false);
    Scene->MetaScene = Home;
    Scene->GameplayScene = Board;
    Scene->MetaCamera = Home->MainCamera;
    Scene->GameplayCamera = Board->MainCamera;
    object.SetActive(true);
  }

  static MorvelScene* MakePart(const char* name, SceneName index) {
    Object& object = Object::Make(name);
    auto& scene = object.Add<MorvelScene>();
    scene.Index = index;
    scene.SubScene = true;
    scene.MainCamera = object.Add<Camera>();
    scene.MainCamera->BlendSeconds = 0.5f;
    scene.BackgroundUI = object.Add<SlowBackground>();
    return &scene;
  }

  CombinedSceneController* Scene;
  MorvelScene *Home, *Board;
  Heard<GameplayEvents::InitializeGameplay> Levels;
  Heard<MetaEvents::SetMainSceneType> Screens;
  Heard<MetaEvents::MetaPageEnabled> Pages;
};

TEST_F(CombinedSceneControllerTest, GoesIntoALevelAndBack) {
  Scene->SwitchToGameplay(GameScreenType::DailyChallenge, FeatureID::Streak, true);
  Play(1);
  // The switch is still under way after 1 second and done by 1.2, so the level must not be
  // initialized early. The camera has changed by then.
  EXPECT_TRUE(Levels.Events.empty()) << "home slides out, and the backgrounds fade";
  EXPECT_EQ(Camera::Main(), Board->MainCamera.Get());
  Play(0.2);
  ASSERT_EQ(Levels.Events.size(), 1u);
  EXPECT_TRUE(Levels.Events[0].IsDailyChallenge && Levels.Events[0].Intro);
  EXPECT_EQ(Levels.Events[0].EFeatureID, FeatureID::Streak);
  EXPECT_EQ(*CombinedSceneController::PreviousScreen, GameScreenType::Main);
  EXPECT_TRUE(Board->Owner().IsActive() && !Home->Owner().IsActive());

  Scene->SwitchToEdit();
  EXPECT_TRUE(Screens.Events.empty()) << "that is possible from home only";

  // The way back has two stages: the screen's type is announced within 0.6 seconds, but the page
  // is enabled only between 0.6 and 0.9.
  Scene->SwitchToMeta(GameScreenType::LevelWin);
  Play(0.6);
  ASSERT_EQ(Screens.Events.size(), 1u);
  EXPECT_EQ(Screens.Events[0].OldScreenType, GameScreenType::DailyChallenge);
  EXPECT_EQ(Screens.Events[0].ScreenType, GameScreenType::LevelWin);
  EXPECT_TRUE(Pages.Events.empty());
  Play(0.3);
  EXPECT_EQ(Pages.Events.size(), 1u);
  EXPECT_TRUE(Home->Owner().IsActive() && !Board->Owner().IsActive());
}

TEST_F(CombinedSceneControllerTest, ArrivesWithoutABackground) {
  // Both backgrounds throw, yet the switch must finish in both directions: a picture that is
  // lacking may not leave the player between two scenes.
  for (MorvelScene* part : {Home, Board}) static_cast<SlowBackground&>(*part->BackgroundUI).Fails = true;
  Scene->SwitchToGameplay(GameScreenType::Gameplay, FeatureID::None, false);
  Play(2);
  EXPECT_EQ(Levels.Events.size(), 1u);
  Scene->SwitchToMeta(GameScreenType::Main);
  Play(2);
  EXPECT_EQ(Pages.Events.size(), 1u);
}

TEST_F(CombinedSceneControllerTest, ADailyChallengeMayFollowALevel) {
  // Begins on the board. Another ordinary level is then ignored, while a daily challenge is
  // accepted and initialized at once, with no time played in between.
  Scene->SetActiveSubScene(Board);
  Scene->SwitchToGameplay(GameScreenType::Gameplay, FeatureID::None, false);
  EXPECT_TRUE(Levels.Events.empty());
  Scene->SwitchToGameplay(GameScreenType::DailyChallenge, FeatureID::None, false);
  EXPECT_EQ(Levels.Events.size(), 1u);
}

}  // namespace
}  // namespace quillon
