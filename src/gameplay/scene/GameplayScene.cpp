#include "gameplay/scene/GameplayScene.h"

#include "app/CombinedSceneController.h"
#include "app/Feedback.h"
#include "app/GameController.h"
#include "engine/draw/animation/SkeletonView.h"
#include "framework/core/MorvelBase.h"
#include "framework/popups/PopupManager.h"
#include "framework/tweens/TweenSequenceController.h"
#include "framework/utils/UtilsScreen.h"
#include "gameplay/board/GameplayCollectionArea.h"
#include "gameplay/board/QuadTreeManager.h"
#include "gameplay/board/TileGenerator.h"
#include "gameplay/boosters/GameplayBoosterMethods.h"
#include "gameplay/hud/GameplayBottomView.h"
#include "gameplay/hud/GameplayTopView.h"
#include "gameplay/scene/LevelReports.h"
#include "gameplay/scene/StreakAtStake.h"
#include "popups/tutorial/GameplayTutorialController.h"
#include "services/SDKController.h"

namespace quillon {

template const ComponentType& ComponentType::Of<GameplayScene>();

void GameplayScene::OnCreated() {
  GameSceneController::OnCreated();
  GameController* game = GameController::Instance();
  if (!game) return;
  if (Instance()) return Owner().Destroy();
  *instance_ = this;
  *IsStarted = false;
  tileData_ = game->TileData.Shared();
}

void GameplayScene::OnDestroyed() {
  GameSceneController::OnDestroyed();
  if (*instance_ != Ref(this)) return;
  if (TileGenerator) ResetScene(/*resetData=*/true, /*phaseChange=*/false, /*restart=*/false);
  *instance_ = nullptr;
}

void GameplayScene::ResetScene(bool resetData, bool phaseChange, bool restart) {
  board_.Renew();
  for (const Ref<TileItem>& tile : heldTiles_) {
    if (tile) TileGenerator->RemoveTileObject(*tile);
  }
  heldTiles_.clear();
  tilesInPlay_.clear();
  lastMoveStack_.clear();
  *IsShuffling = intro_ = hintAnimationActive_ = false;
  removeAnimationCount_ = shuffleAnimationCount_ = initializationAnimations_ = 0;
  level_.CollectedTileCount = level_.CollectedTileCountAfterLastMatch = 0;
  if (GameplayBoosterMethods) GameplayBoosterMethods->Reset();
  if (resetData) {
    level_.PlayOnCount = 0;
    level_.BoosterUseCounts.clear();
    plusOneActive_ = level_.IsFirstMoveDone = false;
  }
  GameSceneController::ResetScene(resetData, phaseChange, restart);
}

GameplayStateEntity::StateEntity& GameplayScene::SavedBoard() const {
  GameplayStateEntity& boards = *GameController::Instance()->GameplayStateEntity;
  return level_.IsDailyChallenge ? boards.DailyChallengeState : boards.GameplayState;
}

// Each frame.

void GameplayScene::OnStep() {
  if (UtilsScreen::ScreenAspectRatio() != shownAspect_ && isInitialized_) FitCamera();
  if (processingLevelResult_ || !isInitialized_) return;
  CountPlayTime();
  CollectNextTap();
  BannerUpdate();
  const auto status = *GameController::GameStatus;
  const bool isPaused =
      status == GameController::State::NON_INITIALIZED || status == GameController::State::GAMEPLAY_PAUSED;
  if (isPaused && MorvelBase::IsGameplay()) ReleasePressedTiles();
}

void GameplayScene::BannerUpdate() {
  SDKController* services = SDKController::Instance();
  MediationSDKController* ads = services ? services->MediationSDKController.Get() : nullptr;
  PopupManager* popups = PopupManager::Instance();
  if (!ads || !popups || popups->IsAnyPopupActive()) return;
  const bool isAvailable = ads->IsBannerAvailable();
  if (*IsStarted && !bannerActive_ && ads->bannerAdReady && isAvailable) {
    ads->ShowBanner();
    bannerActive_ = true;
  } else if (bannerActive_) {
    if (!MorvelBase::IsGameplay()) {
      bannerActive_ = false;
    } else if (!isAvailable) {
      bannerActive_ = false;
      ads->HideBanner();
    }
  } else if (ads->bannerIsVisible && !isAvailable) {
    ads->HideBanner();
  }
  if (!ads->bannerIsVisible) bannerActive_ = false;
}

// The fingers.

TileItem* GameplayScene::TouchTileAt(Vec2 position, Touch touch) {
  TileItem* tile = QuadTreeManager::FindTile(position);
  if (tile) {
    KillCollectionAreaAnim();
    touch == Touch::Press ? tile->OnClick(ClickType::LEFT) : tile->OnClickRelease(ClickType::LEFT);
  }
  return tile;
}

void GameplayScene::GamePlayInput(Vec2 position, Touch touch, int touchId) {
  Ref<TileItem>& held = clickedTiles_.at(std::size_t(touchId));
  TileItem* tile = TouchTileAt(position, touch);
  // A finger holds one tile at most. One that was taken is on its way already.
  if (held && held.Get() != tile && !held->Collecting) held->ClickReleasedOutside();
  held = touch == Touch::Press ? tile : nullptr;
}

void GameplayScene::CheckToReleaseTile(int touchId) {
  Ref<TileItem>& held = clickedTiles_.at(std::size_t(touchId));
  if (!held || held->Collecting || held->Moving) return;
  held->ClickReleasedOutside();
  held = nullptr;
}

void GameplayScene::ReleasePressedTiles() {
  for (Ref<TileItem>& tile : clickedTiles_) {
    if (tile && !tile->Collecting) tile->ClickReleasedOutside();
    tile = nullptr;
  }
}

void GameplayScene::KillCollectionAreaAnim() { TileCollectionArea->KillCollectionAreaAnim(); }

void GameplayScene::OnEvent(SceneLevelCreatorEvents::ClickActionTileItem e) {
  GameController* game = GameController::Instance();
  if (e.ClickType != ClickType::LEFT || !game || !e.TileItem || e.TileItem->IsCollected || e.TileItem->IsLocked) return;
  if (LevelPreFail()) return e.TileItem->CancelCollect();

  PlaySound(Sounds::TileSelect);
  PlayHaptic(Haptic::TileSelect);
  tileCollectionQueue_.push_back(e.TileItem);
  if (!std::exchange(level_.IsFirstMoveDone, true) && !level_.IsDailyChallenge) LoseStreak();
}

/// One tap a frame. In a full tray it waits until the three that will make room are together.
void GameplayScene::CollectNextTap() {
  if (tileCollectionQueue_.empty()) return;
  const bool waits = IsTrayFull() && std::ranges::any_of(heldTiles_, [](const Ref<TileItem>& tile) {
                       return tile->PreMatching && !tile->Matching;
                     });
  if (waits) return;
  const Ref<TileItem> tile = tileCollectionQueue_.front();
  tileCollectionQueue_.pop_front();
  if (tile && !tile->IsCollected) ProcessTileCollection(*tile, {});  // a joker may have cost it meanwhile
}

// Lessons.

void GameplayScene::OnEvent(CommonEvents::InitializeTutorial e) {
  GameplayTutorialController::InitializeTutorial(e.StepData, *this);
}

void GameplayScene::CollectStep100Tiles() {
  const TileList tiles = TileGenerator->GetSortedTilesOfPhase(0);
  if (tiles.empty()) return;
  const Ref<TileItem> first = tiles.front();
  const std::int32_t face = first->ItemId();
  const auto second =
      std::find_if(tiles.begin() + 1, tiles.end(), [&](const Ref<TileItem>& tile) { return tile->ItemId() == face; });
  const Collection how{.CheckGameResult = false, .SetLastMove = false, .Hint = true, .CheckTutorial = false};
  ProcessTileCollection(*first, how);
  if (second != tiles.end()) ProcessTileCollection(**second, how);
}

}  // namespace quillon
