#pragma once
#include <memory>
#include <vector>

#include "data/levels/LevelCreateData.h"
#include "engine/core/Task.h"
#include "framework/core/MorvelScene.h"
#include "gameplay/board/GridGenerator.h"

namespace quillon {

class TileGenerator;

/// What the level in play and the level editor have in common: a board that fits the screen, and tiles on it.
class GameSceneController : public MorvelSubscriber {
 public:
  Ref<quillon::MorvelScene> MorvelScene;
  Ref<quillon::GridGenerator> GridGenerator;
  using Members = Fields<Field<&GameSceneController::MorvelScene>, Field<&GameSceneController::GridGenerator>>;

  /// The level that is played or edited; none between levels.
  static inline ClassState<std::shared_ptr<LevelCreateData>> CurrentLevelData;

  Ref<quillon::TileGenerator> TileGenerator;
  Ref<quillon::GameView> GameView;
  std::vector<GridData> Grids;

  /// How large the board is, in units of the world. Measured once: it stays as it was when the screen changes.
  Vec2 CalculateWidthHeight();
  void InitializeGrids(quillon::GridGenerator::Points points);
  /// Lays out the current level.
  Task<> InitializeTiles(bool isDailyChallenge = false);
  virtual void ResetScene(bool resetData, bool phaseChange, bool restart);
  virtual void SendLevelDataUpdate();

  void OnStarted() override;
  void OnDestroyed() override;

 private:
  Vec2 widthHeight_;
};

extern template const ComponentType& ComponentType::Of<GameSceneController>();

}  // namespace quillon
