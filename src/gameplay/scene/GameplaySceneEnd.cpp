/*
 * A won level is marked as being settled, recorded as a daily or a normal win and wiped from the
 * saved board; then the board animates out and the player goes to the calendar, the main screen or
 * the win screen. A loss opens the result popup over the board, and leaving it is a separate
 * routine. Both paths raise processingLevelResult_ first, which makes SaveState and
 * CheckGameResult stand still until Initialize lowers it again. The debug events at the end run
 * the same two paths.
 */
#include "app/CombinedSceneController.h"
#include "app/GameController.h"
#include "app/SoundController.h"
#include "config/Features.h"
#include "config/VeskClient.h"
#include "config/models/events/VeskDailyChallengeConfig.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "events/SoundEvents.h"
#include "gameplay/GameplayPopupManager.h"
#include "gameplay/board/GameplayCollectionArea.h"
#include "gameplay/scene/GameplayScene.h"
#include "gameplay/scene/LevelReports.h"
#include "gameplay/scene/LevelWin.h"
#include "gameplay/scene/StreakAtStake.h"
#include "rewards/RewardMechanicController.h"
#include "services/SDKController.h"

// How a level ends: what a win leads to, what a loss leads to, and the way home.
namespace quillon {

// A win.

Task<> GameplayScene::ProcessLevelWin() {
  const GameController* game = GameController::Instance();
  if (!game || !game->UserEntity || !game->MainCurrencyEntity || !GameplayPopupManager::GetInstance()) co_return;
  // Raised before the saved board is cleared: SaveState returns early while this is set, so a late
  // save cannot bring the finished board back.
  processingLevelResult_ = true;
  DailyChallengeWin daily{.ReturnsHome = true};
  if (level_.IsDailyChallenge) {
    daily = ProcessDailyChallengeLevelWin(level_);
  } else {
    ProcessNormalLevelWin(level_, *TileCollectionArea);
  }
  SavedBoard().ClearState();
  co_await NextFrame();
  ProcessLevelWinAnimation(daily);
}

static bool IsCalendarOn() {
  // Without a config the calendar counts as off.
  const auto config = VeskClient::GetFeatureValue<VeskDailyChallengeConfig>(Features::KeyDailyChallengeConfig);
  return config && !config->CalendarDisabled;
}

/// The day among the others of its month. False if nobody knows what day it is.
static bool ShowCalendar(bool isFirstWin) {
  const SDKController* services = SDKController::Instance();
  const bool isDayKnown = services && services->AnalyticsEntity && services->AnalyticsEntity->CanGetRemoteTime;
  if (!isDayKnown) return false;
  GameplayPopupManager::GetInstance()->ShowDailyChallengePopup(
      isFirstWin, [] { CombinedSceneController::Instance()->SwitchToMeta(GameScreenType::Main); }, false);
  return true;
}

Task<> GameplayScene::ProcessLevelWinAnimation(DailyChallengeWin daily) {
  EventBus<CoreEvents::InputStateChange>::Raise({.Block = true});
  EventBus<SDKEvents::ShowInterstitial>::Raise({.DelayMs = 800, .TriggerType = InterstitialTriggerType::LevelPass});
  *IsStarted = false;
  co_await QuitAnimation();

  bool isCalendarShown = false;
  if (level_.IsDailyChallenge && IsCalendarOn()) {
    // Input has been blocked since the start of this routine, and the calendar needs it back.
    EventBus<CoreEvents::InputStateChange>::Raise({});
    HideBanner();
    isCalendarShown = ShowCalendar(daily.IsFirst);
  }
  // A normal level has no calendar, so it goes to LevelWin here. A daily win that shows the
  // calendar and has ReturnsHome false stays put; the switch to Main is then left to the callback
  // given to the popup.
  if (!isCalendarShown || daily.ReturnsHome) {
    CombinedSceneController::Instance()->SwitchToMeta(level_.IsDailyChallenge ? GameScreenType::Main
                                                                              : GameScreenType::LevelWin);
  }
  TileCollectionArea->ResetArea(false);
  TileCollectionArea->SetPlusOne(false);
}

// A loss, or a level given up.

void GameplayScene::HideBanner() {
  bannerActive_ = false;
  SDKController* services = SDKController::Instance();
  if (services && services->MediationSDKController) services->MediationSDKController->HideBanner();
}

void GameplayScene::ProcessLevelFail(ResultType type) {
  processingLevelResult_ = true;
  // The exchange empties the member before the loop starts, so the loop walks a list of its own
  // even if cancelling a tile touches the queue.
  for (const Ref<TileItem>& tile : std::exchange(tileCollectionQueue_, {})) tile->CancelCollect();
  GameController* game = GameController::Instance();
  if (!game) return;
  if (level_.IsDailyChallenge) game->UserEntity->DailyChallengeEntity.SetLastTryDailyChallengeDay();
  CombinedPopupManager* popups = GameplayPopupManager::GetInstance();
  if (!popups) return;
  if (!level_.IsDailyChallenge) game->RewardMechanicController->SetLevelLost(true);
  EventBus<CoreEvents::InputStateChange>::Raise({.Block = true});
  popups->OpenGameResultPopup(DescribeResult(type, level_, FireworkScore()));
  // The copy has to come before ClearState, or it would hold an empty board.
  copyStateEntity_ = SavedBoard().DeepCopy();
  SavedBoard().ClearState();
}

Task<> GameplayScene::ProcessLevelFailAnimation(ExtraSlot extraSlot) {
  EventBus<CoreEvents::InputStateChange>::Raise({.Block = true});
  *IsStarted = false;
  co_await QuitAnimation();
  // The slot is closed after the quit animation, so the tray does not change while it is still in
  // view.
  if (extraSlot == ExtraSlot::Closes) TileCollectionArea->SetPlusOne(false);
  CombinedSceneController::Instance()->SwitchToMeta(GameScreenType::Main);
  EventBus<SoundEvents::MusicSettings>::Raise({.SkipSave = true, .WaitForScene = SceneName::MetaScene});
}

void GameplayScene::OnEvent(DebugEvents::WinCurrentLevel) {
  if (!*CurrentLevelData) return;
  // This skips CheckGameResult, so the win is taken whatever tiles are left.
  ProcessLevelWin();
  EventBus<GameplayEvents::TilesMatched>::Raise({.Phase = (*CurrentLevelData)->CurrentPhase,
                                                 .PlayOn1CountLevel = level_.PlayOnCount,
                                                 .BoosterUseCounts = CopyBoosterUseCounts(level_),
                                                 .Progression = ProgressPercentage(),
                                                 .Sr = true,
                                                 .GameplayScene = this});
}

void GameplayScene::OnEvent(DebugEvents::LoseCurrentLevel) {
  if (!*CurrentLevelData) return;
  // A daily challenge has no part in the streak, here as in Initialize.
  if (!level_.IsDailyChallenge) LoseStreak();
  ProcessLevelFail(ResultType::CapacityExceed);
}

// What analytics are told.

std::string GameplayScene::FireworkScore() const {
  return TileCollectionArea->GetCurrentFeverScore(FeverType::Firework);
}

// The namespace must be spelled out: inside the class the plain name finds this method, not the
// free function that takes the level.
void GameplayScene::SendFailEvent() const { quillon::SendFailEvent(level_, FireworkScore()); }
void GameplayScene::SendQuitEvent() const { quillon::SendQuitEvent(level_, FireworkScore()); }

}  // namespace quillon
