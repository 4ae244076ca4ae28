/*
 * Chooses the tutorial step for a level and keeps the static state that decides which tiles answer
 * a tap. ProcessTutorial forbids free collection and starts a step; when a step is announced,
 * InitializeTutorial empties the key list and opens the popup of the first level. IsTileInTutorial
 * then accepts a tile if collection is free or its key is listed.
 */
#include "gameplay/tutorial/GameplayTutorialController.h"

#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "framework/core/InputBlock.h"
#include "gameplay/board/TileGenerator.h"
#include "gameplay/board/TileItem.h"
#include "gameplay/scene/GameplayScene.h"
#include "popups/CombinedPopupManager.h"
#include "popups/tutorial/TutorialController.h"
#include "popups/tutorial/TutorialHelper.h"

namespace quillon {

bool GameplayTutorialController::ProcessTutorial(Game& game, CombinedPopupManager& popups) {
  TutorialController* tutorial = popups.TutorialController.Get();
  if (!tutorial || tutorial->ActiveStep) return false;
  const auto isAllowed = [&](std::int32_t step) {
    return step > 0 && tutorial->LevelAllowsStep(step, game.UserEntity->Level);
  };
  const auto& steps = TutorialHelper::TutorialStepsOnGameplayStart;
  // The list's order is the priority: the first step that is neither completed nor closed to this
  // level wins.
  const auto due = std::ranges::find_if(
      steps, [&](std::int32_t step) { return !tutorial->IsStepCompleted(step) && isAllowed(step); });
  const std::int32_t redo = tutorial->GetWaitingChainRedoStep();
  if (due == steps.end() && redo <= 0) return false;

  // Whatever held input at the start of the level has no say any more.
  BlockInput(InputBlock::Tutorial);
  GiveInputBack(InputBlock::Tutorial);
  if (due == steps.end() && !isAllowed(redo)) return false;
  *TileCollectionIsAllowed = false;
  // A step to be redone goes first. If it isn't allowed, `due` points at a step, since the check
  // above has left otherwise.
  tutorial->StartStep(isAllowed(redo) ? redo : *due);
  return true;
}

void GameplayTutorialController::InitializeTutorial(const std::shared_ptr<TutorialStepData>& stepData,
                                                    GameplayScene& scene) {
  CombinedPopupManager* popups = CombinedPopupManager::GetInstance();
  if (!popups) return;
  HeldTileKeys->clear();
  if (stepData->Index == TutorialStep::FirstLevel) popups->ShowGameplayTutorialPopup(scene);
}

bool GameplayTutorialController::IsTileInTutorial(std::string_view key) {
  return *TileCollectionIsAllowed || std::ranges::count(*HeldTileKeys, key);
}

int GameplayTutorialController::GetHeldTileIndex(std::string_view key, bool remove) {
  const auto found = std::ranges::find(*HeldTileKeys, key);
  if (*TileCollectionIsAllowed || (remove && found == HeldTileKeys->end())) return -1;
  // Counted before the erase, which makes the iterator invalid. With keys a, b, c, removing a
  // returns 0, and b then moves from 1 to 0.
  const int index = int(found - HeldTileKeys->begin());
  if (remove) HeldTileKeys->erase(found);
  return index;
}

std::vector<Vec3> GameplayTutorialController::GetStep100TapPositions(const TileGenerator& tiles) {
  TileList free = tiles.GetSortedTilesOfPhase(0);
  std::erase_if(free, [](const Ref<TileItem>& tile) { return tile->IsLocked; });
  // New orders are given out in the old stacking order: 7, 3, 12 become base+1, base, base+2, so
  // the tiles overlap as before.
  std::ranges::sort(free, {}, [](const Ref<TileItem>& tile) { return tile->TileSortingOrder; });
  std::vector<Vec3> positions;
  std::int32_t order = TutorialHelper::TutorialSortingOrder;
  for (const Ref<TileItem>& tile : free) {
    HeldTiles->push_back(tile);
    tile->SetSortingLayer(TutorialHelper::TutorialSortingLayer);
    tile->SetSortingOrder(order++);
    if (positions.size() < 3) positions.push_back(tile->Place().Position() + TilePositionOffset);
  }
  return positions;
}

void GameplayTutorialController::ResetHeldTileSorting() {
  // The list is emptied first, so a second call does nothing. A collected tile gets back its layer
  // but not its order.
  for (const Ref<TileItem>& tile : std::exchange(*HeldTiles, {})) {
    if (!tile) continue;
    tile->RestoreSortingLayer();
    if (!tile->IsCollected) tile->RestoreSortingOrder();
  }
}

}  // namespace quillon
