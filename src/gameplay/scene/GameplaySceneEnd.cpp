#include "app/CombinedSceneController.h"
#include "app/GameController.h"
#include "app/MasterApiController.h"
#include "app/SoundController.h"
#include "config/Features.h"
#include "config/VeskClient.h"
#include "config/models/VeskBalanceConfig.h"
#include "config/models/VeskGeneralEconomyConfig.h"
#include "config/models/events/VeskDailyChallengeConfig.h"
#include "config/models/events/VeskStreakConfig.h"
#include "data/records/BoosterEntity.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "events/SoundEvents.h"
#include "events/kinds/TriggerPrefix.h"
#include "features/FeatureEntity.h"
#include "features/FeatureHandler.h"
#include "framework/utils/DateTime.h"
#include "framework/utils/UtilsDate.h"
#include "gameplay/GameplayPopupManager.h"
#include "gameplay/LevelResult.h"
#include "gameplay/board/GameplayCollectionArea.h"
#include "gameplay/scene/GameplayScene.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/RewardMechanicController.h"
#include "seasonpass/ActiveSeason.h"
#include "services/SDKController.h"

// How a level ends: what a win gives, what a loss leads to, and the way home.
namespace quillon {
namespace {

AnalyticsEntity* Analytics() {
  SDKController* services = SDKController::Instance();
  return services ? services->AnalyticsEntity.get() : nullptr;
}

std::shared_ptr<VeskDailyChallengeConfig> DailyChallenge() {
  return VeskClient::GetFeatureValue<VeskDailyChallengeConfig>(Features::KeyDailyChallengeConfig);
}

/// A point for the season, as long as it has phases left. Home counts it.
void ArrangeSeasonPassPoints(const GameController& game) {
  if (!game.IsValidToAddSeasonPoints()) return;
  const ActiveSeason& season = *game.ActiveSeason;
  const std::int32_t phase = season.ActiveSeasonJsonData->FindPhaseFromPoints(season.SeasonPassItemEntity->Point);
  if (phase <= std::ssize(season.ActiveSeasonJsonData->Phases)) season.SeasonPassItemEntity->AddWaitingPoint(1);
}

/// Coins and likes. Answers the likes.
std::int32_t PayForLevel(const GameController& game, const LevelCreateData& level, std::int32_t tileCount) {
  std::int32_t coins = 0, likes = 0;
  if (const auto economy = VeskClient::GetFeatureValue<VeskGeneralEconomyConfig>(Features::KeyGeneralEconomyConfig)) {
    coins = economy->GetLevelCoin(level.GetLevelType());
    likes = level.LevelData->Level == 1 ? economy->FirstLevelLikeReward
                                        : economy->GetLevelLikes(level.GetLevelType(), tileCount);
  }
  game.MainCurrencyEntity->ChangeCoin(coins, {.Trigger = TriggerPrefix::Level});
  if (level.LevelData->EndType != LevelData::LevelEndType::Continue) {
    game.RewardAnimationController->AddCollectableToWaitingAnimationList(CurrencyType::Coin, coins,
                                                                         {.LevelWin = true, .SetDisplay = true});
  }
  game.MainCurrencyEntity->ChangeLikes(
      likes, {.Trigger = TriggerPrefix::Level, .UpdateDisplay = false, .UpdateLeaderboard = false});
  return likes;
}

struct DailyPay {
  std::int32_t Stars = 0, Likes = 0;
};
DailyPay PayForToday(const GameController& game, const VeskDailyChallengeConfig& config) {
  DailyPay pay;
  for (const FeatureCurrencyModel& reward : config.Reward.Currencies) {
    if (reward.Type == CurrencyType::Like) {
      pay.Likes = reward.Quantity;
      game.MainCurrencyEntity->ChangeLikes(
          pay.Likes, {.Trigger = TriggerPrefix::DailyChallenge, .UpdateDisplay = false, .UpdateLeaderboard = false});
    } else if (reward.Type == CurrencyType::Star) {
      pay.Stars = game.RewardAnimationController->StarCountToAnimate = reward.Quantity;
      game.MainCurrencyEntity->ChangeStar(pay.Stars, {.Trigger = TriggerPrefix::DailyChallenge});
    }
  }
  return pay;
}

/// Some levels open a chest.
void CheckLevelChestRewards(const GameController& game) {
  const auto& [level, chest] = game.RewardMechanicController->CurrentChestGoal;
  if (level != game.UserEntity->Level) return;
  if (chest.UnlockedBackgroundIndex > 0) {
    EventBus<GameplayEvents::CheckBackgroundReward>::Raise({.ChestReward = std::make_shared<LevelChestModel>(chest)});
  }
  game.MainCurrencyEntity->AddFeatureRewardCurrencies(
      chest.Reward.GetCurrencyRewards(),
      {.Trigger = TriggerPrefix::LevelChest, .UpdateDisplay = false, .UpdateLeaderboard = false, .IsDelayed = true});
  for (const FeatureGameplayBoosterModel& booster : chest.Reward.GetGameplayBoosterRewards()) {
    game.BoosterEntity->ChangeGameplayBooster(booster.Type, booster.Quantity,
                                              {.Trigger = TriggerPrefix::LevelChest, .Update = false});
  }
}

/// One more win in a row.
void ProcessStreakWin(const GameController& game) {
  FeatureHandler* handler = FeatureHandler::GetFeatureHandlerWithId(FeatureID::Streak);
  if (!handler || !handler->FeatureRuntimeData.IsActiveOrStarted()) return;
  if (!std::exchange(game.RewardMechanicEntity->StreakShown, true)) SaveManager::SaveRewardMechanicEntity();
  FeatureRuntimeData& streak = handler->FeatureRuntimeData;
  FeatureEntity& progress = *streak.FeatureEntity;
  progress.Points = std::exchange(game.RewardMechanicController->SavedStreakAmount, 0) + 1;
  streak.WaitingPoints = 1;

  if (const auto config = VeskStreakConfig::GetConfig()) {
    const auto step = std::ranges::find(config->Checkpoints, progress.Points);
    const auto index = std::int32_t(step - config->Checkpoints.begin());
    const bool isNew = step != config->Checkpoints.end() && std::size_t(index) < config->Rewards.size() &&
                       !std::ranges::count(progress.EarnedRewardIndexes, index);
    if (isNew) {
      progress.EarnedRewardIndexes.push_back(index);
      const std::string reward = config->Rewards[std::size_t(index)].AddRewardsToEntity(
          JoinText(TriggerPrefix::Streak, "_", progress.Points), true);
      EventBus<FirebaseEvents::StreakClaim>::Raise(
          {.RewardString = reward, .RewardStep = progress.Points, .RewardRank = index + 1});
    }
  }
  SaveManager::SaveFeatureEntity(streak.FeatureEntity);
}

}  // namespace

// A win.

Task<> GameplayScene::ProcessLevelWin() {
  GameController* game = GameController::Instance();
  CombinedPopupManager* popups = GameplayPopupManager::GetInstance();
  if (!game || !game->UserEntity || !game->MainCurrencyEntity || !popups) co_return;
  processingLevelResult_ = true;
  DailyWin daily{.ReturnsHome = true};
  if (isDailyChallenge_) {
    daily = ProcessDailyChallengeLevelWin(*game);
  } else {
    ProcessNormalLevelWin(*game);
  }
  SavedBoard().ClearState();
  co_await NextFrame();
  ProcessLevelWinAnimation(daily);
}

void GameplayScene::ProcessNormalLevelWin(GameController& game) {
  const LevelCreateData& level = **CurrentLevelData;
  UserEntity& user = *game.UserEntity;
  const std::int32_t stars = level.GetStarCount();
  game.MainCurrencyEntity->ChangeStar(stars, {});
  const std::int32_t attempts = user.CurrentLevelAttempts;
  const std::int32_t versionAttempts = user.CurrentVersionAttempts.VersionAttempts;
  // An earlier level that is played again leads no further.
  const bool isCurrentLevel = level.LevelData->Level == user.GetLoopLevel();
  if (isCurrentLevel) {
    user.ResetAttempts(false);
    user.AdvanceLevel();
  }
  game.RewardMechanicController->SetLevelWon(true);

  const std::int32_t piggy = game.RewardMechanicEntity->PiggyBank.AddPointToPiggy();
  const std::int32_t likes = PayForLevel(game, level, initialLevelTileCount_);
  game.SessionWinCount++;
  ArrangeSeasonPassPoints(game);
  CheckLevelChestRewards(game);
  TileCollectionArea->AddEarnedFeverRewards(true);
  const DailyChallengeParams daily = GetDailyChallengeParams();
  EventBus<FirebaseEvents::LevelWin>::Raise(
      {.BoosterUseCounts = CopyBoosterUseCounts(),
       .FirstEnter = !initializedBySave_,
       .EarnedStar = stars,
       .EarnedLike = likes,
       .EarnedPiggyProgress = piggy,
       .LevelEnteredFrom = GetLastLevelEnterFrom(),
       .LevelScreen = std::string(EnumName(*CombinedSceneController::CurrentScreen)),
       .CurrentAttempts = attempts,
       .VersionAttempts = versionAttempts,
       .RewardedEnter = daily.RewardedEnter,
       .DailyChallengeParams = daily.Text,
       .FeatureCurrencyAmount = FireworkScore()});
  ProcessStreakWin(game);
  if (!isCurrentLevel) user.ResetAttempts();
  game.RewardAnimationController->StarCountToAnimate = stars;
  game.MasterApiController->SubmitScore(user.Level, false);
  GameplayPopupManager::GetInstance()->OpenGameResultPopup(DescribeResult(ResultType::Win));
}

GameplayScene::DailyWin GameplayScene::ProcessDailyChallengeLevelWin(GameController& game) {
  UserEntity& user = *game.UserEntity;
  DailyChallengeEntity& calendar = user.DailyChallengeEntity;
  const DailyChallengeEntity::TodaysChallenge day = calendar.IsCurrentDailyChallengeDay();
  if (!day.CanGetRemoteTime) return {.ReturnsHome = true};
  DailyWin win{.IsFirst = day.IsFirstWin};
  const auto config = DailyChallenge();
  // The calendar lets today be played again and again, but promises its reward only once.
  const auto [stars, likes] = config && day.IsToday && day.IsFirstWin ? PayForToday(game, *config) : DailyPay();
  if (day.IsToday) calendar.SetLastPlayedDailyChallengeDay(&user);
  bool hasChest = false;
  if (config && !config->CalendarDisabled) {
    const DateTime date = UtilsDate::UnixTimeStampToDateTime(calendar.LastEnteredDailyChallengeDay);
    calendar.CompletedDailyChallengeDay(date.Day, date.Month, date.Year);
    if (win.IsFirst) {
      const auto chest = calendar.GiveReward(game, date.Month, date.Year);
      hasChest = chest.IsGiven;
      win.ReturnsHome = chest.ReturnMeta;
    }
  }

  const DailyChallengeParams daily = GetDailyChallengeParams();
  EventBus<FirebaseEvents::LevelWin>::Raise(
      {.BoosterUseCounts = CopyBoosterUseCounts(),
       .FirstEnter = true,
       .EarnedStar = stars,
       .EarnedLike = likes,
       .LevelEnteredFrom = GetLastLevelEnterFrom(),
       .LevelScreen = std::string(EnumName(*CombinedSceneController::CurrentScreen)),
       .CurrentAttempts = user.CurrentDailyAttempts,
       .VersionAttempts = user.CurrentDailyVersionAttempts.VersionAttempts,
       .RewardedEnter = daily.RewardedEnter,
       .DailyChallengeParams = daily.Text});
  user.ResetDailyChallengeAttempts();
  if (AnalyticsEntity* analytics = Analytics()) {
    analytics->DailyChallengeDuration = 0;
    SaveManager::SaveAnalyticsEntity();
  }
  if (day.IsToday || hasChest) game.MasterApiController->SubmitScore(user.Level, false);
  LevelResult result = DescribeResult(ResultType::Win);
  result.TimeRemaining = 9999;
  GameplayPopupManager::GetInstance()->OpenGameResultPopup(result);
  return win;
}

Task<> GameplayScene::ProcessLevelWinAnimation(DailyWin daily) {
  EventBus<CoreEvents::InputStateChange>::Raise({.Block = true});
  EventBus<SDKEvents::ShowInterstitial>::Raise({.DelayMs = 800, .TriggerType = InterstitialTriggerType::LevelPass});
  *IsStarted = false;
  co_await QuitAnimation();

  const auto config = DailyChallenge();
  if (isDailyChallenge_ && config && !config->CalendarDisabled) {
    EventBus<CoreEvents::InputStateChange>::Raise({});
    HideBanner();
    const AnalyticsEntity* analytics = Analytics();
    CombinedPopupManager* popups = GameplayPopupManager::GetInstance();
    if (!analytics || !analytics->CanGetRemoteTime || !popups) {
      daily.ReturnsHome = true;
    } else {
      popups->ShowDailyChallengePopup(
          daily.IsFirst, [] { CombinedSceneController::Instance()->SwitchToMeta(GameScreenType::Main); }, false);
    }
  } else {
    daily.ReturnsHome = true;
  }
  if (daily.ReturnsHome) {
    CombinedSceneController::Instance()->SwitchToMeta(isDailyChallenge_ ? GameScreenType::Main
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
  for (const Ref<TileItem>& tile : std::exchange(tileCollectionQueue_, {})) tile->CancelCollect();
  GameController* game = GameController::Instance();
  if (!game) return;
  if (isDailyChallenge_) game->UserEntity->DailyChallengeEntity.SetLastTryDailyChallengeDay();
  CombinedPopupManager* popups = GameplayPopupManager::GetInstance();
  if (!popups) return;
  if (!isDailyChallenge_) game->RewardMechanicController->SetLevelLost(true);
  EventBus<CoreEvents::InputStateChange>::Raise({.Block = true});
  popups->OpenGameResultPopup(DescribeResult(type));
  copyStateEntity_ = SavedBoard().DeepCopy();
  SavedBoard().ClearState();
}

Task<> GameplayScene::ProcessLevelFailAnimation(ExtraSlot extraSlot) {
  EventBus<CoreEvents::InputStateChange>::Raise({.Block = true});
  *IsStarted = false;
  co_await QuitAnimation();
  if (extraSlot == ExtraSlot::Closes) TileCollectionArea->SetPlusOne(false);
  CombinedSceneController::Instance()->SwitchToMeta(GameScreenType::Main);
  EventBus<SoundEvents::MusicSettings>::Raise({.SkipSave = true, .WaitForScene = SceneName::MetaScene});
}

LevelResult GameplayScene::DescribeResult(ResultType type) const {
  LevelResult result{.Type = type,
                     .LevelData = *CurrentLevelData,
                     .PlayOn1CountLevel = playOnCount_,
                     .BoosterUseCounts = boosterUseCounts_,
                     .Progression = 100,
                     .TimeRemaining = 999,
                     .IsDailyChallenge = isDailyChallenge_,
                     .DailyChallengeParam = GetDailyChallengeParams().Text};
  if (type == ResultType::Win) return result;
  result.Price = currentPlayOnPrice_;
  result.Progression = ProgressPercentage();
  result.CollectedTileCountAfterMatch = collectedTileCountAfterLastMatch_;
  result.FeatureCurrency = FireworkScore();
  return result;
}

void GameplayScene::OnEvent(DebugEvents::WinCurrentLevel) {
  if (!*CurrentLevelData) return;
  ProcessLevelWin();
  EventBus<GameplayEvents::TilesMatched>::Raise({.Phase = (*CurrentLevelData)->CurrentPhase,
                                                 .PlayOn1CountLevel = playOnCount_,
                                                 .BoosterUseCounts = CopyBoosterUseCounts(),
                                                 .Progression = ProgressPercentage(),
                                                 .Sr = true,
                                                 .GameplayScene = this});
}

void GameplayScene::OnEvent(DebugEvents::LoseCurrentLevel) {
  if (!*CurrentLevelData) return;
  if (!isDailyChallenge_) LoseStreak();
  ProcessLevelFail(ResultType::CapacityExceed);
}

// What analytics want to know.

std::string GameplayScene::GetLastLevelEnterFrom() const {
  const bool isBlank = lastLevelEnterTrigger_.find_first_not_of(' ') == std::string::npos;
  return isBlank ? std::string(EnumName(*CombinedSceneController::PreviousScreen)) : lastLevelEnterTrigger_;
}

GameplayScene::DailyChallengeParams GameplayScene::GetDailyChallengeParams() const {
  const GameController* game = GameController::Instance();
  if (!isDailyChallenge_ || !game || !game->UserEntity) return {};
  DailyChallengeEntity& day = game->UserEntity->DailyChallengeEntity;
  return {!day.CurrentDailyChallengeDay, day.GetDailyChallengeParams()};
}

FirebaseEvents::BoosterCounts GameplayScene::CopyBoosterUseCounts() const {
  return std::make_shared<std::map<GameplayBoosterType, std::int32_t>>(boosterUseCounts_);
}

std::string GameplayScene::FireworkScore() const {
  return TileCollectionArea->GetCurrentFeverScore(FeverType::Firework);
}

void GameplayScene::SendFailEvent() const {
  if (!GameController::Instance()) return;
  const DailyChallengeParams daily = GetDailyChallengeParams();
  EventBus<FirebaseEvents::LevelFail>::Raise(
      {.LevelCount1 = playOnCount_,
       .BoosterUseCounts = CopyBoosterUseCounts(),
       .Progression = ProgressPercentage(),
       .CollectedTilesAfterMatch = collectedTileCountAfterLastMatch_,
       .FirstEnter = !initializedBySave_,
       .LevelEnteredFrom = GetLastLevelEnterFrom(),
       .LevelScreen = std::string(EnumName(*CombinedSceneController::CurrentScreen)),
       .RewardedEnter = daily.RewardedEnter,
       .DailyChallengeParams = daily.Text,
       .FeatureCurrencyAmount = FireworkScore()});
}

void GameplayScene::SendQuitEvent() const {
  if (!GameController::Instance()) return;
  const DailyChallengeParams daily = GetDailyChallengeParams();
  EventBus<FirebaseEvents::LevelExit>::Raise(
      {.BoosterUseCounts = CopyBoosterUseCounts(),
       .FirstEnter = !initializedBySave_,
       .LevelEnteredFrom = GetLastLevelEnterFrom(),
       .LevelScreen = std::string(EnumName(*CombinedSceneController::CurrentScreen)),
       .Progression = ProgressPercentage(),
       .LevelCount1 = playOnCount_,
       .CollectedTilesAfterMatch = collectedTileCountAfterLastMatch_,
       .RewardedEnter = daily.RewardedEnter,
       .DailyChallengeParams = daily.Text,
       .FeatureCurrencyAmount = FireworkScore()});
}

}  // namespace quillon
