/*
 * Moves the player between home and a level by changing cameras, backgrounds and the active part,
 * and tells the rest through events. The two switches are coroutines: they change CurrentScreen
 * and activeSubScene_ as they go, keep both parts active during the fade, and check after each
 * wait that the controller still exists. IsMeta, which reads activeSubScene_, decides what may
 * run. The MorvelBase functions at the end report the progress of the start and finish the return
 * home, where the IsAnimating flag set on the way into a level is cleared.
 */
#include "app/CombinedSceneController.h"

#include "app/SoundController.h"
#include "app/content/ContentDownloader.h"
#include "config/VeskClient.h"
#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "events/SoundEvents.h"
#include "events/kinds/FeatureID.h"
#include "framework/core/InputBlock.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "home/BackgroundUI.h"
#include "home/MetaScene.h"
#include "home/frame/MetaGameView.h"
#include "program/GameController.h"
#include "rewards/RewardAnimationController.h"

namespace quillon {

void CombinedSceneController::OnCreated() {
  SetCurrentScreen(GameScreenType::Main);
  *instance_ = this;
  BringForward(MetaScene, MetaCamera.Get(), GameplayCamera.Get());
  const Camera* main = MetaScene ? MetaScene->MainCamera.Get() : nullptr;
  blendTime_ = main ? main->BlendSeconds : 0;
}

// The old value must be copied first. Setting the same screen twice makes both equal, and what
// came before is lost.
void CombinedSceneController::SetCurrentScreen(GameScreenType screen) {
  *PreviousScreen = *CurrentScreen;
  *CurrentScreen = screen;
}

bool CombinedSceneController::IsMeta() const {
  return activeSubScene_ && MetaScene && activeSubScene_->Index == MetaScene->Index;
}

// IsMeta gives its new answer from here on, before any fade has begun. A missing camera is
// skipped, but the part still changes.
void CombinedSceneController::BringForward(Ref<MorvelScene> scene, Camera* camera, Camera* other) {
  activeSubScene_ = scene;
  if (camera) camera->Priority = 20;
  if (other) other->Priority = 10;
}

/// A background that can't be loaded must not keep the player between two screens.
Task<> CombinedSceneController::ChangeBackground(bool fromMeta) {
  // BringForward has already run, so this is the background of the part that arrives, not of the
  // one left behind.
  if (!activeSubScene_->BackgroundUI) co_return;
  try {
    co_await activeSubScene_->BackgroundUI->ChangeBackground(fromMeta, blendTime_);
  } catch (const std::exception& error) {
    LogManager::LogWarningAll("The background could not be changed: ", error.what());
  }
}

Task<> CombinedSceneController::SwitchToGameplay(GameScreenType screenType, FeatureID enteredFromFeatureID,
                                                 bool intro) {
  const bool isDailyChallenge = screenType == GameScreenType::DailyChallenge;
  if (!IsMeta()) {
    constexpr const char* notAtHome = "Play: Can't switch to gameplay when not in meta.";
    if (!isDailyChallenge) co_return LogManager::LogWarning(notAtHome);
    // The calendar leads from one day's board straight to the next.
    LogManager::Log(notAtHome);
    // Only the board is set up anew here: CurrentScreen, cameras and music stay as they are.
    EventBus<GameplayEvents::InitializeGameplay>::Raise({.IsDailyChallenge = true, .Intro = intro});
    co_return;
  }
  // What still ends at home meanwhile must not give input back: a popup opened now would come along.
  BlockInput(InputBlock::Prioritized);
  MorvelBase::SetPreventInputChanges(true);
  // Lifts the ban on input changes if the coroutine ends early. On the normal way it is disarmed
  // and the ban lifted by hand before InitializeGameplay is raised, so that its receivers can
  // change input and the end of the coroutine doesn't touch the flag again.
  Guard forgotten([] { MorvelBase::SetPreventInputChanges(false); });
  MorvelBase::IsAnimating(true);
  MorvelBase::HideMeta();
  SetCurrentScreen(screenType);
  co_await Seconds(0.6f);
  if (IsObjectDestroyed()) co_return;  // a developer has gone to another scene
  EventBus<SoundEvents::PlayOneShot>::Raise({.Sound = Sounds::LevelStart});

  // What waits for its turn at home stays there.
  if (auto* game = GameController::Instance()) game->ResetConsecutiveAutoCounts();
  BringForward(GameplayScene, GameplayCamera.Get(), MetaCamera.Get());
  GameplayScene->Owner().SetActive(true);
  co_await ChangeBackground(true);
  if (IsObjectDestroyed()) co_return;
  forgotten.Disarm();
  MorvelBase::SetPreventInputChanges(false);
  LogManager::Log("Play: Initialize gameplay.");
  EventBus<GameplayEvents::InitializeGameplay>::Raise(
      {.IsDailyChallenge = isDailyChallenge, .EFeatureID = enteredFromFeatureID, .Intro = intro});
  MetaScene->Owner().SetActive(false);
  SoundController::PlaySceneMusic(*GameplayScene);
}

Task<> CombinedSceneController::SwitchToMeta(GameScreenType screenType) {
  if (IsMeta()) co_return;
  BlockInput();  // home gives it back when it has come in
  *quillon::MetaScene::CurrentState = MetaState::Intro;
  // Must be read before SetCurrentScreen, as the event that reports it is raised only after the
  // fade.
  const GameScreenType oldScreen = *CurrentScreen;
  SetCurrentScreen(screenType);
  BringForward(MetaScene, MetaCamera.Get(), GameplayCamera.Get());
  MetaScene->Owner().SetActive(true);
  co_await ChangeBackground(false);
  if (IsObjectDestroyed()) co_return;
  EventBus<MetaEvents::SetMainSceneType>::Raise({.OldScreenType = oldScreen, .ScreenType = screenType});
  // Raised while the gameplay part is still active; only then is it put to sleep.
  EventBus<GameplayEvents::ResetGameplay>::Raise({});
  GameplayScene->Owner().SetActive(false);
  co_await Seconds(0.3f);
  if (IsObjectDestroyed()) co_return;

  if (auto* game = GameController::Instance()) game->ResetConsecutiveAutoCounts();
  MorvelBase::MetaSceneSlideCallback(screenType);
  EventBus<MetaEvents::MetaPageEnabled>::Raise({});
}

void CombinedSceneController::SwitchToEdit() {
  if (!IsMeta()) return;
  SoundController::PlaySceneMusic(*MetaScene);
  SwitchMainSceneType(GameScreenType::MetaEdit);
}

void CombinedSceneController::SwitchToMain() {
  if (IsMeta()) SwitchMainSceneType(GameScreenType::Main);
}

// Both screens belong to home, so cameras and the active part stay. Unlike the return from a
// level, this asks for an animation and gives input back at once.
void CombinedSceneController::SwitchMainSceneType(GameScreenType screen) {
  const GameScreenType oldScreen = *CurrentScreen;
  SetCurrentScreen(screen);
  EventBus<MetaEvents::SetMainSceneType>::Raise({.OldScreenType = oldScreen, .ScreenType = screen, .Animate = true});
  GiveInputBack();
}

// What the shell asks of home.

bool MorvelBase::IsHomeReady() { return *quillon::MetaScene::IsCharacterInitialized; }

/// A new player sees the picture until his first board is there, which takes longer than all before it.
static constexpr float ShareOfFirstBoard = 0.6f;

// The last step that holds counts, even if an earlier one doesn't. With records and features there
// but no valid content, Done is 0.4 and Next 0.7; at level 1 these shrink to 0.16 and 0.28.
// Without records the level is unknown, so nothing is scaled.
MorvelBase::StartProgress MorvelBase::HowFarIsTheStart() {
  const Game* game = Game::Instance();
  const bool hasRecords = game && game->UserEntity;
  const ContentDownloader* content = ContentDownloader::Instance();
  const std::pair<float, bool> steps[] = {{0.1f, hasRecords},
                                          {0.4f, *VeskClient::GetFeaturesResponded},
                                          {0.7f, content && content->IsValidOrBackground()},
                                          {0.8f, CombinedSceneController::Instance() != nullptr},
                                          {0.9f, *MetaGameView::MainPageInitialized},
                                          {1.f, IsHomeReady()}};
  StartProgress progress{.Next = steps[0].first};
  for (const auto* step = std::begin(steps); step != std::end(steps); ++step) {
    if (step->second) progress = {step->first, step + 1 == std::end(steps) ? 1 : step[1].first};
  }
  const bool isDownloading = content && content->ContentDownloadStatus == ContentDownloader::ContentStatus::Downloading;
  // A running download replaces the steps, and Next equals Done: a CurrentProgress of 50 gives
  // 0.65 for both.
  if (isDownloading) progress.Done = progress.Next = 0.4f + content->CurrentProgress / 200;
  if (!hasRecords || game->UserEntity->Level > 1) return progress;
  const float home = 1 - ShareOfFirstBoard;
  // Once home is ready, a new player's Done stays at 0.4 and Next becomes 1, which leaves the rest
  // to the first board.
  return {progress.Done * home, progress.Done < 1 ? progress.Next * home : 1};
}

void MorvelBase::HideMeta() { EventBus<MetaEvents::SetUIElementTransition>::Raise({.Hide = true}); }

void MorvelBase::IsAnimating(bool animate) {
  if (Game* controller = Game::Instance()) controller->IsAnimating = animate;
}

// After a win IsAnimating is cleared only when the waiting rewards have been shown, while
// DoNotTransitionHomeUIElements is reset without waiting for them.
static void OnHomeIsBack(bool isWin) {
  Game& controller = PlayedGame();
  if (isWin && controller.RewardAnimationController) {
    controller.RewardAnimationController->AnimateWaitingRewards([] { MorvelBase::IsAnimating(false); });
  } else {
    MorvelBase::IsAnimating(false);
  }
  controller.DoNotTransitionHomeUIElements = false;
}

void MorvelBase::MetaSceneSlideCallback(GameScreenType type) {
  bool isWin = type == GameScreenType::LevelWin;
  EventBus<MetaEvents::SetPlayButton>::Raise({isWin});
  // OnHomeIsBack is handed over as the callback of this transition, so clearing IsAnimating
  // depends on a receiver calling it.
  EventBus<MetaEvents::SetUIElementTransition>::Raise({.Callback = [isWin] { OnHomeIsBack(isWin); }});
  if (*SoundController::TransitionMuted) {
    EventBus<SoundEvents::MusicSettings>::Raise({.SkipSave = true, .WaitForScene = SceneName::MetaScene});
  }
}

}  // namespace quillon
