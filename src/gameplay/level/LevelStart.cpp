/*
 * Takes a level from loading to the moment play begins. `LoadLevel` asks the save manager for the
 * data, `TakeLevel` then decides between the board that was left and a fresh copy, and
 * `BeginLevel` announces the level and counts the attempt. They share the `LevelInPlay` record:
 * `TakeLevel` writes into it whether the board is restored, and `BeginLevel` relies on that, so
 * the order matters.
 */
#include "gameplay/level/LevelStart.h"

#include "config/models/VeskLevelConfig.h"
#include "data/Game.h"
#include "data/records/Amount.h"
#include "data/records/TimedBoosterEntity.h"
#include "data/records/UserEntity.h"
#include "features/daily/Calendar.h"
#include "framework/core/InputBlock.h"
#include "framework/core/LogManager.h"
#include "gameplay/board/GameSceneController.h"
#include "gameplay/boosters/GameplayBooster.h"
#include "gameplay/level/LevelReports.h"
#include "gameplay/level/SavedBoard.h"
#include "gameplay/level/StreakAtStake.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {

// Input is blocked before the load and stays blocked when the load succeeds. A refused load and an
// exception both give it back and log a warning, so a failure doesn't leave the player locked out.
void LoadLevel(std::int32_t number, const LevelInPlay& last, bool nextLevel, bool restart) {
  BlockInput();
  // The debug bundle is used only for a restart; without one, a debug level falls through to the
  // daily or the normal bundle.
  const auto bundle = restart && last.IsDebug ? SaveManager::Bundle::Debug
                      : last.IsDailyChallenge ? SaveManager::Bundle::DailyChallenge
                                              : SaveManager::Bundle::Normal;
  std::string problem = "Level load unsuccessful.";
  try {
    if (PlayedGame().SaveManager->LoadGameplayData(
            {.Level = number, .NextLevel = nextLevel, .Restart = restart, .Bundle = bundle})) {
      return;
    }
  } catch (const std::exception& error) {
    problem = error.what();
  }
  GiveInputBack();
  LogManager::LogWarning(problem, ". Level input might be invalid.");
}

std::shared_ptr<LevelCreateData> TakeLevel(LevelInPlay& level, bool isRestart) {
  const Game& game = PlayedGame();
  const SaveManager& saves = *game.SaveManager;
  const SaveManager::LoadData& loaded = level.IsDailyChallenge ? saves.LoadedDailyChallengeData : saves.LoadedData;
  // Nothing has been changed up to here, so a caller that gets null still has its `level` as it
  // was.
  if (!loaded.LevelCreateData || !loaded.LevelCreateData->LevelData) return nullptr;
  level.TileCount = loaded.LevelCreateData->GetTotalTileDataCount();
  level.IsDebug = loaded.Debug;
  UserEntity& user = *game.UserEntity;
  if (level.IsDailyChallenge && user.LastPlayedDailyChallengeDay == 0 && user.FirstPlayedDailyChallengeDay == 0) {
    user.DailyChallengeEntity.SetFirstPlayedDailyChallengeDay(&user);
  }

  GameplayStateEntity::StateEntity& saved = SavedBoard(level.IsDailyChallenge);
  // With saving switched off, the state is emptied before the comparison below, so that an old
  // board is not taken up again.
  if (!VeskLevelConfig::GetLevelConfig()->SaveEnabled) saved.ClearState();
  level.IsRestored = !isRestart && IsLeftFrom(saved, *loaded.LevelCreateData);
  // A restored level is the same object that the saved state holds, so changes made to it in play
  // are changes to the saved state.
  std::shared_ptr<LevelCreateData> taken = saved.StateData;
  if (level.IsRestored) {
    level.PlayOnCount = saved.PlayOnCounter;
  } else {
    // A fresh start gets a new object built from the loaded data, and the old board and the play
    // time are reset with it.
    taken = std::make_shared<LevelCreateData>(*loaded.LevelCreateData, Stages::All);
    saved.ClearState();
    ResetPlayTime(level.IsDailyChallenge);
  }
  if (level.IsDailyChallenge) {  // the day stays open until this level is won or lost
    const std::int64_t entered = user.DailyChallengeEntity.LastEnteredDailyChallengeDay;
    PlayedGame().GameplayStateEntity->TurnToDay(UnixSecondsOf(DayOf(entered)));
  }
  // Both ways begin at phase 1, whatever phase the taken data held.
  taken->CurrentPhase = 1;
  return taken;
}

static void CountAttempt(const LevelInPlay& level) {
  UserEntity& user = *PlayedGame().UserEntity;
  // References pick the daily or the normal counters, so the lines below change the user's record
  // directly.
  std::int32_t& attempts = level.IsDailyChallenge ? user.CurrentDailyAttempts : user.CurrentLevelAttempts;
  auto& ofVersion = level.IsDailyChallenge ? user.CurrentDailyVersionAttempts : user.CurrentVersionAttempts;
  attempts = ChangedAmount(attempts, 1);
  ofVersion.Count((*GameSceneController::CurrentLevelData)->UpdateVersionString);
}

void BeginLevel(LevelInPlay& level, const GameplayEvents::LevelInitialized& initialized) {
  EventBus<GameplayEvents::SetUpTopAndBottomUI>::Raise({.AnimateUI = initialized.AnimateUI,
                                                        .LevelCreateData = initialized.LevelCreateData,
                                                        .IsDailyChallenge = level.IsDailyChallenge,
                                                        .Debug = level.IsDebug});
  GameplayBooster::ResetRewardedOpportunityTracking();
  EventBus<GameplayEvents::LevelInitialized>::Raise(initialized);
  // Coming back to a board that was left is still the same attempt. The count is made before the
  // user's record is saved, so it is part of that save.
  if (!level.IsRestored) CountAttempt(level);
  SaveManager::SaveUserEntity();
  if (!level.IsDailyChallenge) HoldStreakAside(level.IsRestored);
  PlayedGame().RewardMechanicController->SetLevelWon(false);
}

bool IsPlusOneUnlimited() {
  const auto* plusOne = PlayedGame().TimedBoosterEntity->GetTimedBoosterEntity(TimedBoosterType::UnlimitedPlusOne);
  // A booster with no entry counts as not active.
  return plusOne && plusOne->Active;
}

}  // namespace quillon
