/*
 * Answers whether home is idle, by asking the popups, the scene, the input and the animations in
 * turn. Each call looks afresh; nothing is stored here. UntilHomeRests repeats the question until
 * home rests or a level is on the screen.
 */
#include "home/HomeAtRest.h"

#include "app/CombinedSceneController.h"
#include "data/Game.h"
#include "features/checkpoints/RewardScreen.h"
#include "framework/core/MorvelBase.h"
#include "framework/popups/PopupManager.h"
#include "home/MetaScene.h"
#include "home/frame/HomeTabs.h"
#include "home/icons/TokenIcon.h"
#include "outside/OutsideWindow.h"
#include "rewards/RewardAnimationController.h"

namespace quillon {

bool IsMainPageInFront() {
  const GameScreenType screen = *CombinedSceneController::CurrentScreen;
  const bool isMainScreen = screen == GameScreenType::Main || screen == GameScreenType::LevelWin;
  return isMainScreen && HomeTabs::IsMainPageInFront();
}

bool IsHomeAtRest() { return IsMainPageInFront() && IsAnyPageAtRest(); }

Task<bool> UntilHomeRests() {
  co_await Until([] { return IsHomeAtRest() || CombinedSceneController::IsLevelOnScreen(); });
  // Asked again after the wait, because either condition may have ended it; a level on the screen
  // wins if both hold.
  co_return !CombinedSceneController::IsLevelOnScreen();
}

bool IsAnyPageAtRest() {
  const bool isCovered = PopupManager::IsAnyPopupActive() || PopupManager::IsTutorialActive() ||
                         RewardScreen::InFront() || OutsideWindow::Front();
  return MorvelBase::IsMeta() && !isCovered && *MetaScene::CurrentState == MetaState::Pending &&
         MorvelBase::IsInputActive() && HomeTabs::ArePagesAtRest() &&
         !PlayedGame().RewardAnimationController->IsAnimating() && !TokenIconInner::AreTokensFlying();
}

}  // namespace quillon
