/*
 * Opens the popups that belong to a level and dims the screen while a booster is animated. The
 * settings button works as a switch, which also tells the countdown clock whether to show.
 */
#include "gameplay/GameplayPopupManager.h"

#include "app/GameController.h"
#include "gameplay/popups/GameplaySettingsPopup.h"
#include "gameplay/popups/LevelQuitPopup.h"
#include "popups/level/BoosterPurchasePopup.h"

namespace quillon {

void GameplayPopupManager::OpenGameplaySettings(Ref<Object> button) {
  // Read once before anything changes: a first tap hides the clock and opens the settings, a
  // second shows it again and closes them.
  const bool isOpen = IsPopupOfTypeActive<GameplaySettingsPopup>();
  EventBus<GameplayEvents::ChangeCountdownClockStatusOnSetting>::Raise({.IsVisible = isOpen});
  if (isOpen) return PopupBackgroundClicked();
  Show<GameplaySettingsPopup>({}, button);
}

void GameplayPopupManager::OpenGameplayBoosterPopup(PreBoosterType type) {
  const GameController* game = GameController::Instance();
  // Without the booster record the tap does nothing.
  if (game && game->BoosterEntity) Show<BoosterPurchasePopup>({}, type, false);
}

void GameplayPopupManager::OpenLevelQuitPopup(std::int32_t starCount, bool spentLifeToEnter,
                                              Ref<GameplayScene> gameplayScene) {
  Show<LevelQuitPopup>({}, starCount, spentLifeToEnter, gameplayScene);
}

void GameplayPopupManager::OnEvent(GameplayEvents::SetBoosterAnimationSorting e) {
  constexpr std::int32_t lessonAboutBoosters = 30;
  const auto step = TutorialController ? TutorialController->ActiveStep : nullptr;
  // During this tutorial step the background is left exactly as it is, both at the start and at
  // the end of the animation.
  if (step && step->Index == lessonAboutBoosters) return;
  PopupBg->SetColor(PopupBg->GetColor().WithAlpha(0.8f));
  PopupBg->Owner().SetActive(!e.End);
}

}  // namespace quillon
