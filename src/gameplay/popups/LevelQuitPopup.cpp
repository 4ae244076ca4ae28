#include "gameplay/popups/LevelQuitPopup.h"

#include "app/GameController.h"
#include "app/Localizer.h"
#include "data/records/TimedBoosterEntity.h"
#include "framework/popups/CombinedPopupManager.h"
#include "framework/utils/UtilsScreen.h"
#include "gameplay/scene/GameplayScene.h"

namespace quillon {

static bool HasUnlimitedLives() {
  const GameController* game = GameController::Instance();
  const auto* lives = game && game->TimedBoosterEntity
                          ? game->TimedBoosterEntity->GetTimedBoosterEntity(TimedBoosterType::UnlimitedLife)
                          : nullptr;
  return lives && lives->Active;
}

void LevelQuitPopup::Initialize(std::int32_t starCount, bool spentLifeToEnter, Ref<GameplayScene> gameplayScene) {
  gameplayScene_ = gameplayScene;
  const bool losesLife = spentLifeToEnter && !HasUnlimitedLives();
  const bool losesStars = starCount > 0;
  StarImage->SetActive(losesStars);
  LifeImage->SetActive(losesLife);
  InfinityIcon->SetActive(!losesLife && !losesStars);
  if (!losesStars) UtilsScreen::SetPosX(LifeImage->Place(), 0);
  if (!losesLife) UtilsScreen::SetPosX(StarImage->Place(), 0);
  StarCount->SetContent(losesStars ? JoinText("x", starCount) : "");

  const char* key = losesLife ? "key_lose_life" : "key_are_you_sure";
  if (losesStars && losesLife) {
    key = starCount == 1 ? "key_lose_star_and_life_single" : "key_lose_star_and_life_multiple";
  } else if (losesStars) {
    key = starCount == 1 ? "key_lose_star_single" : "key_lose_star_multiple";
  }
  DescriptionText->SetContent(Localizer::GetLocalizedString(key));
}

void LevelQuitPopup::ClickActionQuit() {
  blockLevelQuitEvent_ = true;
  if (gameplayScene_) gameplayScene_->SendQuitEvent();
  const GameController* game = GameController::Instance();
  CombinedPopupManager* popups = CombinedPopupManager::GetInstance();
  if (!game || !popups) return;
  game->SaveManager->LoadedData.SetLevelCreateData(*GameplayScene::CurrentLevelData, false);
  popups->ShowLevelStartPopup(true, false, true);
}

void LevelQuitPopup::OnDestroyed() {
  BasePopup::OnDestroyed();
  if (!blockLevelQuitEvent_) EventBus<GameplayEvents::LevelQuitDismissed>::Raise({});
}

}  // namespace quillon
