/*
 * Plays the introduction to the first level and then points at a tile. ShowGameplayTutorialPopup
 * waits for the scene to start, has it collect tiles, shows the popup and sleeps until that is
 * gone. The popup itself loops an animation and puts the game into the TUTORIAL state while it is
 * enabled.
 */
#include "gameplay/tutorial/GameplayTutorialPopup.h"

#include "data/Game.h"
#include "data/assets/AssetHolders.h"
#include "data/assets/MainAssetHolder.h"
#include "framework/core/InputBlock.h"
#include "gameplay/board/TileGenerator.h"
#include "gameplay/board/TileItem.h"
#include "gameplay/scene/GameplayScene.h"
#include "popups/CombinedPopupManager.h"
#include "popups/tutorial/TutorialController.h"

namespace quillon {

Task<> CombinedPopupManager::ShowGameplayTutorialPopup(Ref<GameplayScene> gameplayScene) {
  co_await Until([] { return *GameplayScene::IsStarted; }).Under(LifeToken());
  InputBlock block;
  co_await Seconds(0.2).Under(LifeToken());
  const Ref<TileGenerator> board = PlayedGame().TileGenerator;
  const TileList tiles = board->GetSortedTilesOfPhase(0);
  // Read before the tiles are collected, because the front tile may be gone from the board
  // afterwards. An empty board gives 0.
  const std::int32_t face = tiles.empty() ? 0 : tiles.front()->ItemId();
  gameplayScene->CollectStep100Tiles();
  const Ref<BasePopup> intro = Show<GameplayTutorialPopup>({.DisableBackground = true});
  TutorialController->SetBackground({.Alpha = 0.8f, .DisableBackground = true});
  block.Release();

  // Two lie in the tray now. The hand shows the third.
  co_await Until([intro] { return !intro; }).Under(LifeToken());
  // The step may have ended while the popup was open, and then no hand is wanted.
  if (!TutorialController->IsRunning(TutorialStep::FirstLevel)) co_return;
  const TileList alike = board->GetSortedTilesOfPhase(face);
  if (!alike.empty() && !alike.front()->IsLocked) TutorialController->KeepTapping(alike.front()->Owner());
}

void GameplayTutorialPopup::OnCreated() {
  BasePopup::OnCreated();
  PlayLesson();
}

Task<> GameplayTutorialPopup::PlayLesson() {
  Skeleton->Become(MainAssetHolder::GetPopupAssetHolder()->Level1TutorialSkeleton, "TILE");
  co_await NextFrame().Under(LifeToken());
  Skeleton->Loop("animation");
}

void GameplayTutorialPopup::OnEnabled() {
  BasePopup::OnEnabled();
  Game::SetStatus(Game::State::TUTORIAL);
}

void GameplayTutorialPopup::OnDisabled() {
  BasePopup::OnDisabled();
  Game::SetStatus(Game::State::GAMEPLAY_ACTIVE);
}

}  // namespace quillon
