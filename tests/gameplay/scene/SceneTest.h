/*
 * Brings up the whole game with its combined scene, so that a derived test begins at home with
 * input free. From there a test builds a level with Make and hands it to Open, which stores it
 * where the save manager keeps loaded levels, switches to gameplay and waits for the start. Scene,
 * Tap and Settle work on that running board and need Open first; Leave goes home again. A logged
 * error or warning fails the test in TearDown.
 */
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "app/CombinedSceneController.h"
#include "config/Features.h"
#include "config/VeskClient.h"
#include "config/models/VeskLevelConfig.h"
#include "data/Game.h"
#include "data/records/BoosterEntity.h"
#include "data/records/GameplayStateEntity.h"
#include "data/records/UserEntity.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "events/kinds/FeatureID.h"
#include "gameplay/board/GameplayCollectionArea.h"
#include "gameplay/board/TileGenerator.h"
#include "gameplay/rules/BoardLayout.h"
#include "gameplay/scene/GameplayScene.h"
#include "popups/CombinedPopupManager.h"
#include "program/GameController.h"
#include "program/SceneReplay.h"
#include "support/GameTest.h"
#include "support/Heard.h"

namespace quillon {

/// The game's own board, with levels made for the test. The player is at home when it begins; there, a page that opens
/// gives input back.
class SceneTest : public GameTest {
  class Home final : public IEventReceiver<MetaEvents::MetaPageEnabled> {
   public:
    Home() { EventBus<MetaEvents::MetaPageEnabled>::Register(*this); }
    int Visits = 0;

   private:
    void OnEvent(MetaEvents::MetaPageEnabled) override {
      Visits++;
      EventBus<CoreEvents::InputStateChange>::Raise({.Prioritized = true});
    }
  };

 protected:
  using Places = std::vector<BoardLayout::Place>;
  using Level = LevelCreateData;

  // Log and Home are members and thus exist before this body runs, so messages and page events of
  // the set-up are caught too. The controller's layout has to be instantiated before Player is
  // fetched and used.
  SceneTest() : GameTest(RealAssets()) {
    Random::Shared().Seed(1);
    Vesk::Init("", "", "player", {.StaticFeatures = Features::StaticFeatures()}, 30);
    Instantiate(*Layouts::Find("GameController"));
    Player = GameController::Instance();
    Player->LoadEntities();
    Play(1);
    LeaveHomeEmpty();
    Scenes::SetList({"", "", "Combined"});
    Object::Make("Shell").Add<MorvelBase>().LoadScene(SceneName::CombinedScene);
    Game.Step(0.02);
    EventBus<CoreEvents::InputStateChange>::Raise({.Prioritized = true});
    Frame();
  }

  // The lists are compared whole, so that a failure prints the messages and not just their number.
  void TearDown() override {
    EXPECT_EQ(Log.Errors(), std::vector<std::string>());
    EXPECT_EQ(Log.Warnings(), std::vector<std::string>());
  }

  /// One phase, or several, each with its places.
  static std::shared_ptr<Level> Make(const std::vector<Places>& phases, int faces = 4) {
    auto level = std::make_shared<Level>(Level::Instantiate(1, int(phases.size()), {}));
    level->TotalItemCounts.assign(phases.size(), faces);
    for (std::size_t i = 0; i < phases.size(); i++) {
      PhaseData& phase = level->LevelData->PhaseList[i];
      phase.Layers.clear();
      // Places count layers from 1, the vector from 0. A place on layer 3 of an empty phase adds
      // three layers and goes into Layers[2]. A layer of 0 would wrap around to a huge index, so
      // places must begin at 1.
      for (const BoardLayout::Place& place : phases[i]) {
        while (std::ssize(phase.Layers) < place.Layer) phase.AddLayer();
        auto tile = std::make_shared<TileItemData>();
        tile->GridData.X = place.X;
        tile->GridData.Y = place.Y;
        tile->Layer = place.Layer;
        tile->Phase = std::int32_t(i) + 1;
        tile->Type = place.Type;
        phase.Layers[std::size_t(place.Layer) - 1].AddTileItem(tile);
      }
    }
    return level;
  }

  /// Goes from home into a level, up to the moment at which it can be played.
  void Open(std::shared_ptr<Level> level) {
    auto bundle = std::make_shared<LevelCreateBundleData>();
    bundle->LevelCreateDataList = {level};
    *SaveManager::LoadedBundleData = bundle;
    // The bundle shares the caller's level, while the loaded data gets a Level object of its own.
    Player->SaveManager->LoadedData.LevelCreateData = std::make_shared<Level>(*level);
    if (!*Game::PoolAndLevelInitialized) Player->TileGenerator->InitObjectPool();
    Play(0.5);
    CombinedSceneController::Instance()->SwitchToGameplay(GameScreenType::Gameplay, FeatureID::None, false);
    WaitForStart();
  }
  void WaitForStart() {
    // Gives up after 500 frames instead of hanging. The ASSERT below leaves just this method, so
    // after a failure Open still returns normally and the test goes on.
    for (int i = 0; i < 500 && !*GameplayScene::IsStarted; i++) Frame();
    ASSERT_TRUE(*GameplayScene::IsStarted);
    Play(0.15);
    EXPECT_TRUE(MorvelBase::IsInputActive());
  }
  /// Until nothing moves any more.
  void Settle() { Play(1.5); }

  /// As in the game itself, a level that is left can be gone on with.
  static void KeepBoards() {
    VeskClient::SetFeatureValue(Features::KeyLevelConfig, std::make_shared<VeskLevelConfig>(VeskLevelConfig{
                                                              .SaveEnabled = true, .KillSaveEnable = true}));
  }
  void Leave() {
    // The state is saved while the board still stands; after that the way out is that of a failed
    // level.
    Scene().SaveState();
    Scene().ProcessLevelFailAnimation(GameplayScene::ExtraSlot::Stays);
    Play(2);
    EXPECT_TRUE(MorvelBase::IsMeta());
  }

  GameplayScene& Scene() const { return *GameplayScene::Instance(); }
  void Tap(const TileItem& tile) {
    // The tile's initial position counts, so one that has moved is tapped where it first lay.
    // Press and release come without a frame between them.
    const Vec2 place = tile.TileInitialPosition.Flat();
    Scene().GamePlayInput(place, GameplayScene::Touch::Press, 0);
    Scene().GamePlayInput(place, GameplayScene::Touch::Release, 0);
  }

  LogCapture Log;
  // Not owned; it points to the controller's instance.
  GameController* Player;
  Home Home;
};

}  // namespace quillon
