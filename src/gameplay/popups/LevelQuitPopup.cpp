/*
 * Shows what leaving the level costs and carries it out. Initialize works out the loss once, for
 * the icons and the text alike, and OnDestroyed reports a dismissal unless the player quit.
 */
#include "gameplay/popups/LevelQuitPopup.h"

#include "app/Localizer.h"
#include "data/Game.h"
#include "data/records/TimedBoosterEntity.h"
#include "framework/utils/UtilsScreen.h"
#include "gameplay/popups/LevelLoss.h"
#include "gameplay/scene/GameplayScene.h"
#include "popups/CombinedPopupManager.h"

namespace quillon {

static bool HasUnlimitedLives() {
  const Game& game = PlayedGame();
  // A missing entity or record counts as having no unlimited lives.
  const auto* lives = game.TimedBoosterEntity
                          ? game.TimedBoosterEntity->GetTimedBoosterEntity(TimedBoosterType::UnlimitedLife)
                          : nullptr;
  return lives && lives->Active;
}

void LevelQuitPopup::Initialize(std::int32_t starCount, bool spentLifeToEnter, Ref<GameplayScene> gameplayScene) {
  gameplayScene_ = gameplayScene;
  const bool losesLife = spentLifeToEnter && !HasUnlimitedLives();
  const bool losesStars = starCount > 0;
  StarImage->SetActive(losesStars);
  LifeImage->SetActive(losesLife);
  // With 0 stars and unlimited lives nothing is lost, so this icon stands in for the other two.
  InfinityIcon->SetActive(!losesLife && !losesStars);
  // An icon that stands alone moves to the middle; with both shown, each keeps its place.
  if (!losesStars) UtilsScreen::SetPosX(LifeImage->Place(), 0);
  if (!losesLife) UtilsScreen::SetPosX(StarImage->Place(), 0);
  StarCount->SetContent(losesStars ? JoinText("x", starCount) : "");

  DescriptionText->SetContent(Localizer::GetLocalizedString(LevelLoss{starCount, losesLife}.Key()));
}

void LevelQuitPopup::ClickActionQuit() {
  // Set before anything can close the popup, so that OnDestroyed doesn't report a dismissal.
  blockLevelQuitEvent_ = true;
  if (gameplayScene_) gameplayScene_->SendQuitEvent();
  CombinedPopupManager* popups = CombinedPopupManager::GetInstance();
  if (!popups) return;
  PlayedGame().SaveManager->LoadedData.SetLevelCreateData(*GameplayScene::CurrentLevelData, false);
  popups->ShowLevelStartPopup(/*restart=*/true, /*nextLevel=*/false, /*crush=*/true);
}

void LevelQuitPopup::OnDestroyed() {
  BasePopup::OnDestroyed();
  if (!blockLevelQuitEvent_) EventBus<GameplayEvents::LevelQuitDismissed>::Raise({});
}

}  // namespace quillon
