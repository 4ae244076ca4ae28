/*
 * Books a won level in the player's records, reports it and opens the result popup, with one path
 * for normal levels and one for the daily challenge. Both paths copy the attempt counts into a
 * LevelPay before they are reset, add what is paid, pass it to SendWinEvent and open the popup
 * near the end. Currencies change through MainCurrencyEntity, while RewardAnimationController is
 * told what is still to be animated. The daily path needs a known day and returns before any
 * booking without one. IsCalendarOn decides whether it also marks the calendar, which ShowCalendar
 * opens separately.
 */
#include "gameplay/level/LevelWin.h"

#include "app/CombinedSceneController.h"
#include "app/MasterApiController.h"
#include "config/models/VeskBalanceConfig.h"
#include "config/models/VeskGeneralEconomyConfig.h"
#include "config/models/events/SeasonPassJsonData.h"
#include "config/models/events/VeskDailyChallengeConfig.h"
#include "data/Game.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "data/records/shop/ActiveSeason.h"
#include "events/kinds/TriggerPrefix.h"
#include "framework/utils/DateTime.h"
#include "framework/utils/UtilsDate.h"
#include "gameplay/board/GameSceneController.h"
#include "gameplay/board/GameplayCollectionArea.h"
#include "gameplay/level/LevelReports.h"
#include "gameplay/level/StreakAtStake.h"
#include "popups/CombinedPopupManager.h"
#include "program/GameController.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/RewardMechanicController.h"
#include "services/SDKController.h"

namespace quillon {
namespace {

/// Coins and likes. Answers the likes.
std::int32_t PayForLevel(const Game& game, const LevelCreateData& level, std::int32_t tileCount) {
  // Without an economy config both amounts stay 0, and the calls below still run with them.
  std::int32_t coins = 0, likes = 0;
  if (const auto economy = VeskGeneralEconomyConfig::GetConfig()) {
    coins = economy->GetLevelCoin(level.GetLevelType());
    // Level 1 has a fixed like reward, whatever its type and tile count.
    likes = level.LevelData->Level == 1 ? economy->FirstLevelLikeReward
                                        : economy->GetLevelLikes(level.GetLevelType(), tileCount);
  }
  // The record gets the coins at once in either case. If they will fly, the display is left alone
  // here and the queued animation sets it, so the counter does not run ahead of the coins.
  const bool willFly = level.LevelData->EndType != LevelData::LevelEndType::Continue;
  game.MainCurrencyEntity->ChangeCoin(coins, {.Trigger = TriggerPrefix::Level, .UpdateDisplay = !willFly});
  if (willFly) {
    game.RewardAnimationController->AddCollectableToWaitingAnimationList(CurrencyType::Coin, coins,
                                                                         {.LevelWin = true, .SetDisplay = true});
  }
  game.MainCurrencyEntity->ChangeLikes(
      likes, {.Trigger = TriggerPrefix::Level, .UpdateDisplay = false, .UpdateLeaderboard = false});
  return likes;
}

/// A point for the season, as long as it has phases left. Home counts it.
void ArrangeSeasonPassPoints(const Game& game) {
  if (!GameController::Instance()->IsValidToAddSeasonPoints()) return;
  const ActiveSeason& season = *game.ActiveSeason;
  const std::int32_t phase = season.ActiveSeasonJsonData->FindPhaseFromPoints(season.SeasonPassItemEntity->Point);
  // The phase is compared with the number of phases itself: of three phases, an answer of 3 still
  // earns a point and 4 does not. The point is added as a waiting one, apart from Point, which the
  // lookup above reads.
  if (phase <= std::ssize(season.ActiveSeasonJsonData->Phases)) season.SeasonPassItemEntity->AddWaitingPoint(1);
}

/// Some levels open a chest.
void CheckLevelChestRewards(const Game& game) {
  const auto& [level, chest] = game.RewardMechanicController->CurrentChestGoal;
  // ProcessNormalLevelWin calls this after AdvanceLevel, so for a current level the goal is
  // compared with the record as it stands after the advance. An earlier call would compare it with
  // the level just played.
  if (level != game.UserEntity->Level) return;
  if (chest.UnlockedBackgroundIndex > 0) {
    // The event carries its own copy of the chest, so it does not depend on what the controller
    // holds as its current goal later.
    EventBus<GameplayEvents::CheckBackgroundReward>::Raise({.ChestReward = std::make_shared<LevelChestModel>(chest)});
  }
  chest.Reward.AddRewardsToEntity(TriggerPrefix::LevelChest, /*isDelayed=*/true);
}

}  // namespace

// The order matters here: what the report needs is read before the record is reset, and the popup
// is described last, when rewards and streak are booked.
void ProcessNormalLevelWin(const LevelInPlay& level, GameplayCollectionArea& tray) {
  Game& game = PlayedGame();
  const LevelCreateData& played = **GameSceneController::CurrentLevelData;
  UserEntity& user = *game.UserEntity;
  // The attempts are copied now because ResetAttempts runs further down, on either branch, before
  // the function ends.
  LevelPay pay{.Stars = played.GetStarCount(),
               .Attempts = user.CurrentLevelAttempts,
               .VersionAttempts = user.CurrentVersionAttempts.VersionAttempts};
  game.MainCurrencyEntity->ChangeStar(pay.Stars, {});
  // An earlier level that is played again leads no further.
  const bool isCurrentLevel = played.LevelData->Level == user.GetLoopLevel();
  // The answer was worked out before the record moves on and is used again below. Comparing afresh
  // after AdvanceLevel could make the level just won look like an earlier one.
  if (isCurrentLevel) {
    user.ResetAttempts(false);
    user.AdvanceLevel();
  }
  game.RewardMechanicController->SetLevelWon(true);

  // Piggy coins and likes complete the LevelPay, so both calls have to stay above SendWinEvent.
  pay.PiggyCoins = game.RewardMechanicEntity->PiggyBank.AddPointToPiggy();
  pay.Likes = PayForLevel(game, played, level.TileCount);
  game.SessionWinCount++;
  ArrangeSeasonPassPoints(game);
  CheckLevelChestRewards(game);
  tray.AddEarnedFeverRewards(true);
  SendWinEvent(level, pay, tray.GetCurrentFeverScore(FeverType::Firework));
  ProcessStreakWin();
  // A current level had its attempts reset before the advance. For a replayed one this is the only
  // reset.
  if (!isCurrentLevel) user.ResetAttempts();
  game.RewardAnimationController->StarCountToAnimate = pay.Stars;
  game.MasterApiController->SubmitScore(user.Level, false);
  CombinedPopupManager::GetInstance()->OpenGameResultPopup(DescribeResult(ResultType::Win, level, {}));
}

// The daily challenge.

static void PayForToday(const Game& game, const FeatureRewardModel& reward, LevelPay& pay) {
  // Adds the day's likes and stars to the record and notes them in the LevelPay for the report.
  // Parts of other currencies are passed over.
  for (const FeatureCurrencyModel& part : reward.Currencies) {
    if (part.Type == CurrencyType::Like) {
      pay.Likes = part.Quantity;
      game.MainCurrencyEntity->ChangeLikes(
          pay.Likes, {.Trigger = TriggerPrefix::DailyChallenge, .UpdateDisplay = false, .UpdateLeaderboard = false});
    } else if (part.Type == CurrencyType::Star) {
      // One quantity goes to three places: the report, the star animation and, with the next line,
      // the record.
      pay.Stars = game.RewardAnimationController->StarCountToAnimate = part.Quantity;
      game.MainCurrencyEntity->ChangeStar(pay.Stars, {.Trigger = TriggerPrefix::DailyChallenge});
    }
  }
}

// Any day of the calendar can be won here, but the configured daily reward needs today's date and
// a first win. A chest can come from a first win on another day too.
DailyChallengeWin ProcessDailyChallengeLevelWin(const LevelInPlay& level) {
  Game& game = PlayedGame();
  UserEntity& user = *game.UserEntity;
  DailyChallengeEntity& calendar = user.DailyChallengeEntity;
  const DailyChallengeEntity::TodaysChallenge day = calendar.IsCurrentDailyChallengeDay();
  // Without the remote time it is unknown which day was won, so nothing is paid, marked or
  // reported, and no popup opens.
  if (!day.CanGetRemoteTime) return {.ReturnsHome = true};
  DailyChallengeWin win{.IsFirst = day.IsFirstWin};
  LevelPay pay{.Attempts = user.CurrentDailyAttempts,
               .VersionAttempts = user.CurrentDailyVersionAttempts.VersionAttempts};
  const auto config = VeskDailyChallengeConfig::GetConfig();
  // The calendar lets today be played again and again, but promises its reward only once.
  if (config && day.IsToday && day.IsFirstWin) PayForToday(game, config->Reward, pay);
  // IsCurrentDailyChallengeDay was asked before this call, and its answer is kept as a copy. The
  // checks further down thus still see the state from before the win.
  if (day.IsToday) calendar.SetLastPlayedDailyChallengeDay(&user);
  bool hasChest = false;
  if (IsCalendarOn()) {
    // The day marked is the one the player entered, which need not be today.
    const DateTime date = UtilsDate::UnixTimeStampToDateTime(calendar.LastEnteredDailyChallengeDay);
    calendar.CompletedDailyChallengeDay(date.Day, date.Month, date.Year);
    // GiveReward is asked after the day has been marked complete, so that this win can count
    // towards the chest. A repeated win skips it and leaves ReturnsHome false.
    if (win.IsFirst) {
      const auto chest = calendar.GiveReward(date.Month, date.Year);
      hasChest = chest.IsGiven;
      win.ReturnsHome = chest.ReturnMeta;
    }
  }

  SendWinEvent(level, pay, {});
  user.ResetDailyChallengeAttempts();
  ResetPlayTime(/*isDailyChallenge=*/true);
  // The score is submitted only for today's challenge or when a chest was given. Another win on a
  // past day leaves it alone.
  if (day.IsToday || hasChest) game.MasterApiController->SubmitScore(user.Level, false);
  CombinedPopupManager::GetInstance()->OpenGameResultPopup(DescribeResult(ResultType::Win, level, {}));
  return win;
}

// A missing config counts as a calendar that is switched off.
bool IsCalendarOn() {
  const auto config = VeskDailyChallengeConfig::GetConfig();
  return config && !config->CalendarDisabled;
}

bool ShowCalendar(bool isFirstWin) {
  const SDKController* services = SDKController::Instance();
  // The pointers are checked in order, so a service that is not there yet simply means that the
  // day is unknown.
  const bool isDayKnown = services && services->AnalyticsEntity && services->AnalyticsEntity->CanGetRemoteTime;
  if (!isDayKnown) return false;
  CombinedPopupManager::GetInstance()->ShowDailyChallengePopup(
      isFirstWin, [] { CombinedSceneController::Instance()->SwitchToMeta(GameScreenType::Main); }, false);
  return true;
}

}  // namespace quillon
