/*
 * Builds a small game around a board, so that a test can lay out tiles and move time on by itself.
 * The constructor registers the components before it makes the scene, the shell, the camera and
 * the controller. LayOut then turns a list of cells into a level and steps the run until its tiles
 * have appeared; At finds tiles only after that. It can be called again within a test to replace
 * the level.
 */
#pragma once
#include <gtest/gtest.h>

#include <initializer_list>
#include <memory>

#include "data/Game.h"
#include "engine/Run.h"
#include "engine/core/Log.h"
#include "engine/draw/Camera.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "engine/system/Folders.h"
#include "framework/core/MorvelBase.h"
#include "gameplay/board/QuadTreeManager.h"
#include "gameplay/board/TileGenerator.h"
#include "gameplay/scene/GameplayScene.h"
#include "program/GameComponents.h"
#include "program/GameController.h"

namespace quillon {

/// A board with the game's own tiles, and nobody who looks after it but the test.
class BoardTest : public testing::Test {
 protected:
  struct Cell {
    int X, Y, Layer = 1, ItemId = 1, Phase = 1;
  };

  BoardTest() : Game(Surroundings()) {
    RegisterGameComponents();
    Object& scene = Object::Make("home");
    // The scene sleeps until its index is set, so that nothing wakes up with the wrong one.
    scene.SetActive(false);
    scene.Add<MorvelScene>().Index = SceneName::MetaScene;
    scene.SetActive(true);
    Object::Make("shell").Add<MorvelBase>();
    Object::Make("camera").Add<Camera>().Size = 8;
    Controller = &Instantiate(*Layouts::Find<GameController>("GameController"));
    Tiles = Controller->TileGenerator.Get();
  }

  static RunSurroundings Surroundings() {
    RunSurroundings surroundings;
    surroundings.Clock = std::make_shared<HandClock>();
    surroundings.IsStepped = true;
    surroundings.Assets = Folders::Assets();
    surroundings.Built = Folders::Built();
    return surroundings;
  }

  void Play(double seconds) {
    // A rest shorter than a step still takes a whole one: 0.05 runs three steps.
    for (; seconds > 0; seconds -= 0.02) Game.Step(0.02);
  }

  /// Lays these tiles out, and waits until they have appeared.
  void LayOut(const std::vector<Cell>& cells) {
    int phases = 1, layers = 1;
    for (const Cell& cell : cells) {
      phases = std::max(phases, cell.Phase);
      layers = std::max(layers, cell.Layer);
    }
    // Each phase gets as many layers as the highest one used in any phase.
    Level = std::make_shared<LevelCreateData>(
        LevelCreateData::Instantiate(1, phases, std::vector<std::int32_t>(std::size_t(phases), layers)));
    Level->CurrentPhase = 1;
    for (const Cell& cell : cells) {
      auto tile = std::make_shared<TileItemData>();
      tile->GridData = {cell.X, cell.Y, {}};
      tile->Layer = cell.Layer;
      tile->Phase = cell.Phase;
      tile->ItemId = cell.ItemId;
      Level->AddTileItem(tile);
    }
    Controller->SaveManager->LoadedData.LevelCreateData = Level;
    if (!*Game::PoolAndLevelInitialized) Tiles->InitObjectPool();
    Tiles->SendTileSizeEvent(0.65f);
    Task<> layout = Tiles->Initialize({.Columns = 12, .Size = {7.8f, 9.8f}, .Level = Level, .GridCount = 667});
    for (int i = 0; i < 300 && layout.IsRunning(); ++i) Game.Step(0.02);
    // A failure here leaves only LayOut; the test that called it goes on.
    ASSERT_TRUE(layout.IsDone());
    QuadTreeManager::InitQuadTree();
    *GameplayScene::IsStarted = false;
    // The animation of 0.1 seconds fits into the 0.2 that are played before the scene counts as
    // started.
    for (const Ref<TileItem>& tile : Tiles->GetTileItemsOfCurrentPhase()) tile->InitialAnimation(0.1f);
    Play(0.2);
    *GameplayScene::IsStarted = true;
  }

  TileItem& At(int x, int y, int layer = 1) {
    for (const Ref<TileItem>& tile : *Tiles->GetTileItemsOfLayer(layer)) {
      if (tile->TileItemData->GridData.IsSameGrid(x, y)) return *tile;
    }
    throw std::runtime_error("no such tile");
  }

  // Stands before Game, so it is there when the run starts and goes after it has ended.
  LogCapture Log;
  quillon::Run Game;
  GameController* Controller;
  TileGenerator* Tiles;
  std::shared_ptr<LevelCreateData> Level;
};

}  // namespace quillon
