#include "framework/scenes/SceneSetters.h"

#include "app/GameController.h"
#include "engine/Run.h"
#include "engine/ui/Canvas.h"
#include "framework/core/MorvelBase.h"
#include "framework/popups/PopupManager.h"

namespace quillon {

void QuitSceneController::OnStarted() { Run::Current().Quit(); }

void GameStateSetter::OnEnabled() {
  if (!MorvelBase::IsGameplay() || PopupManager::IsTutorialActive()) return;
  *GameController::GameStatus = GameController::State::GAMEPLAY_PAUSED;
}

void GameStateSetter::OnDisabled() {
  if (MorvelBase::IsGameplay()) *GameController::GameStatus = GameController::State::GAMEPLAY_ACTIVE;
}

void SortingLayerSetter::SetSortingLayerName(SortingLayer type) { Ref(Owner().Get<Canvas>())->Layer = type; }

}  // namespace quillon
