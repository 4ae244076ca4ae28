/*
 * Measures the room for the board once and derives tile size, grids and tiles from it. OnStarted
 * must run first, as it fetches the view that is measured and the tile generator. Grids come
 * before tiles, which are told how many grids there are. The level is reached through a shared
 * pointer slot that must be filled before tiles are made.
 */
#include "gameplay/board/GameSceneController.h"

#include "data/Game.h"
#include "events/CommonEvents.h"
#include "framework/utils/UtilsScreen.h"
#include "framework/widgets/GameView.h"
#include "gameplay/board/QuadTreeManager.h"
#include "gameplay/board/TileGenerator.h"

namespace quillon {

template const ComponentType& ComponentType::Of<GameSceneController>();

void GameSceneController::OnStarted() {
  GameView = MorvelScene->GameView;
  const Ref game = Game::Instance();
  TileGenerator = game->TileGenerator;
  TileGenerator->SendTileSizeEvent(CalculateWidthHeight().x / float(game->GameData->ColumnCount));
}

void GameSceneController::OnDestroyed() {
  MorvelSubscriber::OnDestroyed();
  QuadTreeManager::ClearQuadTree();
}

// In a view 6 wide, a room of 5.8 by 6 leaves 0.2, so it shrinks to 5.3; 6 / 5.3 is below 1.2, so
// the width becomes 6 / 1.26843, about 4.73. The height stays 6.
Vec2 GameSceneController::CalculateWidthHeight() {
  // A zero size means not measured yet; afterwards, changes of screen or margin have no effect.
  if (widthHeight_ != Vec2{}) return widthHeight_;
  const std::vector<float>& margin = PlayedGame().GameData->MiddleUIMargin;
  Vec2 room = UtilsScreen::GetWorldRect(GameView->MiddleContentUI->Place()).Size() - Vec2{margin[0], margin[1]};
  // Keep off the edges of a narrow screen.
  if (UtilsScreen::GetWorldUnitWidth(GameView->Place()) - room.x < 0.5f) room.x -= 0.5f;
  // A wide and low room is filled by its height.
  if (room.y / room.x < 1.2f) room.x = room.y / 1.26843f;
  return widthHeight_ = room;
}

void GameSceneController::InitializeGrids(quillon::GridGenerator::Points points) {
  // Existing grids are kept, even if other points are asked for.
  if (!Grids.empty()) return;
  const GameData& data = *PlayedGame().GameData;
  Grids = GridGenerator->GenerateGrids(data.ColumnCount, data.RowCount, CalculateWidthHeight(), points);
}

Task<> GameSceneController::InitializeTiles(bool isDailyChallenge) {
  co_await TileGenerator->Initialize({.Columns = PlayedGame().GameData->ColumnCount,
                                      .Size = CalculateWidthHeight(),
                                      .Level = *CurrentLevelData,
                                      .GridCount = std::int32_t(Grids.size()),
                                      .IsDailyChallenge = isDailyChallenge});
  *Game::GameStatus = Game::State::GAMEPLAY_ACTIVE;
}

void GameSceneController::ResetScene(bool resetData, bool phaseChange, bool /*restart*/) {
  if (TileGenerator) TileGenerator->ResetTiles(phaseChange);
  // This empties the slot itself, so SendLevelDataUpdate mustn't be called until a new level is in
  // it.
  if (resetData) *CurrentLevelData = nullptr;
  if (GridGenerator) GridGenerator->ArrangeClickablePoints(false);
  EventBus<CommonEvents::ResetScene>::Raise({});
}

void GameSceneController::SendLevelDataUpdate() {
  const LevelCreateData& level = **CurrentLevelData;
  TileGenerator->ToggleTileVisibility(level.CurrentPhase, level.CurrentLayer);
}

}  // namespace quillon
