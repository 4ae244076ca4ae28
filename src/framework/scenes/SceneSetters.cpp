/*
 * Small components that act when they are started or toggled: one quits the run, one writes the
 * shared game status, and one sets the layer of a canvas.
 */
#include "framework/scenes/SceneSetters.h"

#include "data/Game.h"
#include "engine/Run.h"
#include "engine/ui/Canvas.h"
#include "framework/core/MorvelBase.h"
#include "framework/popups/PopupManager.h"

namespace quillon {

void QuitSceneController::OnStarted() { Run::Current().Quit(); }

void GameStateSetter::OnEnabled() {
  // An active tutorial keeps its own status.
  if (!MorvelBase::IsGameplay() || PopupManager::IsTutorialActive()) return;
  *Game::GameStatus = Game::State::GAMEPLAY_PAUSED;
}

void GameStateSetter::OnDisabled() {
  if (MorvelBase::IsGameplay()) *Game::GameStatus = Game::State::GAMEPLAY_ACTIVE;
}

void SortingLayerSetter::SetSortingLayerName(SortingLayer type) { Ref(Owner().Get<Canvas>())->Layer = type; }

}  // namespace quillon
