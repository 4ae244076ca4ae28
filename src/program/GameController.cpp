/*
 * Runs the game's clock and what hangs on it, and answers events from home, levels and the shop.
 * OnFixedStep moves the clock on and, once the features response and the entities are there,
 * raises the ticks and brings in the home interface, while OnStep corrects the clock against the
 * device. Pauses and large clock jumps lead to AskServerTime, whose answer goes to
 * DateAndTimeHandler. A set of flags holds each stage back until the one before is done, and
 * MetaDataInitialized resets several of them, so the sequence runs again for each new home.
 */
#include "program/GameController.h"

#include <cmath>

#include "app/CombinedSceneController.h"
#include "app/HapticSettings.h"
#include "app/MasterApiController.h"
#include "app/time/DateAndTimeHandler.h"
#include "config/RemoteValues.h"
#include "config/VeskClient.h"
#include "config/models/VeskAutoPopupConfig.h"
#include "config/models/VeskLevelConfig.h"
#include "config/models/events/VeskSeasonPassConfig.h"
#include "data/assets/AnimationController.h"
#include "data/assets/CurrencyData.h"
#include "data/records/TimedBoosterEntity.h"
#include "data/records/TutorialEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "data/records/shop/ActiveSeason.h"
#include "data/records/shop/ShopEntity.h"
#include "devtools/debug/DebugPanel.h"
#include "engine/Run.h"
#include "engine/core/Time.h"
#include "events/kinds/GameScreenType.h"
#include "features/FeatureHandler.h"
#include "framework/core/InputBlock.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "framework/device/MorvelHaptic.h"
#include "framework/popups/PopupManager.h"
#include "framework/scenes/InputController.h"
#include "framework/utils/UtilsDate.h"
#include "gameplay/board/TileGenerator.h"
#include "popups/AutoActionManager.h"
#include "popups/AutoPopupManager.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/RewardMechanicController.h"
#include "services/NotificationScheduler.h"
#include "services/SDKController.h"
#include "shop/IAPController.h"

namespace quillon {

template const ComponentType& ComponentType::Of<GameController>();

// Its life.

GameController::GameController() {
  // Made this early because OnCreated already sets a rule on the popup manager.
  AutoPopupManager = std::make_shared<quillon::AutoPopupManager>();
  AutoActionManager = std::make_shared<quillon::AutoActionManager>();
}

void GameController::OnCreated() {
  Game::OnCreated();
  AutoPopupManager->SetActiveRule(AutoPopupOpenRule::Inactive);
  *GameStatus = State::GAMEPLAY_ACTIVE;
  DateAndTimeHandler = std::make_shared<quillon::DateAndTimeHandler>();
  ActiveSeason = std::make_shared<quillon::ActiveSeason>();
  LastKnownGameTimeAtStartupUtc = UtilsDate::GetLastKnownGameTime();
}

void GameController::OnEnabled() {
  Game::OnEnabled();
  // Keeps the tile set in use at this moment; TileSetChanged later replaces TileData alone.
  OriginalTileData = TileData;
  DebugPanel::VisibilityChanged->Add(
      [this](bool isVisible) {
        if (!IsActive() || !MorvelBase::IsGameplay()) return;
        SetStatus(isVisible ? State::GAMEPLAY_PAUSED : State::GAMEPLAY_ACTIVE);
      },
      this);
}

// The clock.

void GameController::SetCurrentTime() {
  *currentTime_ = double(UtilsDate::CurrentMillisecondUtc(true));
  *currentTimeLocal_ = double(UtilsDate::CurrentMillisecondLocal(true));
}

/// Nobody tells of a sleep with the window open, of a clock that is set, or of a journey into another zone.
void GameController::OnStep() {
  if (!UserEntity) return;
  constexpr double mostDrift = 250, mostZoneDrift = 2'000, aMinute = 60'000;
  const double drift = double(UtilsDate::CurrentMillisecondUtc(true)) - *currentTime_;
  const double zoneDrift = double(UtilsDate::CurrentMillisecondLocal(true)) - *currentTimeLocal_;
  // Both drifts must be small to leave the clock alone. A journey of one zone shows a local drift
  // of 3'600'000 with hardly any in UTC: the clocks are set, but the server is not asked.
  if (std::abs(drift) < mostDrift && std::abs(zoneDrift) < mostZoneDrift) return;
  SetCurrentTime();
  if (UnlimitedCountdownPaused && TimedBoosterEntity) TimedBoosterEntity->FollowClock(/*standStill=*/true);
  if (std::abs(drift) > aMinute) AskServerTime();  // the network may have set it, and be back
}

// Adds a fixed amount instead of reading the device's clock, and leaves it to OnStep to mend the
// difference that builds up.
void GameController::OnFixedStep() {
  constexpr float milliseconds = Time::FixedDelta * 1000;
  *currentTime_ += milliseconds;
  *currentTimeLocal_ += milliseconds;
  SessionDuration += Time::FixedDelta;
  UtilsData::SaveSessionTime();

  // The clock and the session's length run on above this line even while the game is still
  // loading.
  if (!isInitialized_ || !*VeskClient::GetFeaturesResponded) return;
  if (!entityEventSent_) {
    // Tried again each step until it succeeds. The ticks below use TimedBoosterEntity without a
    // null check and rely on this gate; they start one step after the event at the earliest.
    entityEventSent_ = metaLoaded_ && !AnyEntityNull();
    if (entityEventSent_) EventBus<CommonEvents::EntitiesLoaded>::Raise({});
    return;
  }
  CheckTimedBoosterUpdate();
  RaiseTicks();
  DateAndTimeHandler->Process();
  // uiTransitioned_ makes this happen once for each home, however long the other two conditions
  // take.
  if (!uiTransitioned_ && splashOpened_ && FeaturesInitializedOnMeta) TransitionUi();
}

/// After a jump of the clock, whichever way, there is one tick, however many would have been due.
void GameController::RaiseTicks() {
  // The absolute value lets a clock that was set back tick too, instead of staying silent until it
  // has caught up.
  if (std::abs(*currentTime_ - lastCallTimeMinute_) >= 60'000) {
    EventBus<CommonEvents::UpdateTickMinute>::Raise({});
    if (TimedBoosterEntity->UpdateStartTimeStamps()) SaveManager::SaveTimedBoosterEntity();
    // Takes the current time rather than adding 60'000, which is what drops missed ticks: after a
    // jump of ten minutes the next tick is due a full minute later.
    lastCallTimeMinute_ = *currentTime_;
  }
  if (std::abs(*currentTime_ - lastCallTimeSecond_) >= 1'000) {
    // The handlers go first, so whoever listens to the event finds them already updated for this
    // second.
    for (const auto& handler : FeatureHandlers) handler->UpdateTickSecond();
    EventBus<CommonEvents::UpdateTickSecond>::Raise({});
    lastCallTimeSecond_ = *currentTime_;
  }
}

void GameController::CheckTimedBoosterUpdate() {
  if (TimedBoosterEntity->FollowClock(UnlimitedCountdownPaused)) SaveManager::SaveTimedBoosterEntity();
}

// Pauses. The device may tell of one twice.

constexpr double SECOND_RESUME_DELTA = 50;

void GameController::OnPause(bool isPaused) {
  // Happens on pause and on resume alike, and before either can return early as a repeat.
  if (SaveManager) SaveManager->SaveAnalyticsEntity();
  // The device may go off now, and nobody can tell then how much has run down.
  if (isPaused && TimedBoosterEntity && TimedBoosterEntity->UpdateStartTimeStamps())
    SaveManager::SaveTimedBoosterEntity();
  isPaused ? Suspend() : Resume();
}

void GameController::Suspend() {
  // With a last pause at 1'000, a second report at 1'030 is dropped, while one at 1'051 counts.
  // The absolute value keeps this true if the clock was set back.
  if (std::abs(CurrentTime() - lastPause_) <= SECOND_RESUME_DELTA) return;
  LogManager::LogAll("Quillon paused");
  NotificationScheduler::ScheduleNotifications();
  lastPause_ = CurrentTime();
}

void GameController::Resume() {
  LogManager::LogAll("Quillon resumed");
  Time::SetScale(1);
  // Comes before the check for a repeat, because that check and the length of the pause below are
  // both measured with CurrentTime().
  SetCurrentTime();
  if (TimedBoosterEntity) TimedBoosterEntity->FollowClock();  // an ad may have been in front, but nobody watched it
  if (std::abs(CurrentTime() - lastResume_) <= SECOND_RESUME_DELTA) return;
  if (SDKController* services = SDKController::Instance()) {
    constexpr InterstitialTriggerType unpause = InterstitialTriggerType::ApplicationUnpause;
    // The seconds spent away: paused at 10'000 and resumed at 40'000 gives 30. It is set before
    // the event, so that a listener can already read it.
    services->InterstitialTimers[unpause] = float((CurrentTime() - lastPause_) / 1000);
    EventBus<SDKEvents::ShowInterstitial>::Raise({.TriggerType = unpause});
  }
  lastResume_ = CurrentTime();
  ResumeCountdowns();
  AskServerTime();
}

void GameController::AskServerTime() {
  if (!MasterApiController) return;
  // The answer may come when this controller is gone, hence the Ref that is checked before use.
  MasterApiController->SendDataSaveRequest(ApiModels::DataSaveRequest::Of("", false),
                                           [self = Ref(this)](const DataSaveAnswer& answer) {
                                             if (self) self->TakeServerTime(answer).Under(self->serverTime_.Renew());
                                           });
}

/// The network may come back later than the player.
Task<> GameController::TakeServerTime(DataSaveAnswer answer) {
  constexpr double patience = 10;
  if (answer) co_return DateAndTimeHandler->ProcessServerTime(*answer);
  // The wait comes before the look at the network, so a server that fails while the network is up
  // is asked about every ten seconds and not without pause. Each failed answer leads back here.
  co_await RealSeconds(patience);
  co_await Until([] { return Run::Current().Platform().IsNetworkReachable; });
  AskServerTime();
}

Task<> GameController::ResumeCountdowns() {
  // The flag outlasts the frame of the resume, so a fixed step within it still treats the
  // countdown as paused.
  co_await NextFrame();
  UnlimitedCountdownPaused = false;
}

// Home.

void GameController::TransitionUi() {
  // Set before the early return below, or OnFixedStep would call this again on each step while the
  // player is in a level.
  uiTransitioned_ = true;
  // The player was faster, and plays already. The way back home brings its own transition.
  if (CombinedSceneController::IsLevelOnScreen()) return;

  if (!TutorialEntity->IsTutorialStepCompleted(0)) DoNotTransitionHomeUIElements = true;
  // A designer who comes from the level editor finds a home as new as after a start.
  const bool isFromEditor = std::exchange(LoadingBackFromLevelCreator, false);
  // The editor's flag was taken and cleared above even if no transition follows, so one return
  // from the editor counts once.
  if (!DoNotTransitionHomeUIElements) CheckForTutorial(initialLoad_ || isFromEditor);
}

bool GameController::CheckForTutorial() {
  EventBus<CoreEvents::InputStateChange>::Raise({.Prioritized = true, .IgnoreScroll = true});
  return false;
}

// Without an initial load the checks are skipped at once. Otherwise home slides in first and the
// callback sets the flags afterwards. At level 1, or without a user, nothing is raised and
// initialLoad_ stays true.
void GameController::CheckForTutorial(bool initialLoad) {
  initialLoad_ = initialLoad;
  auto skipFromNowOn = [self = Ref(this)] {
    if (!self) return;
    self->skipChecksOnEntityLoaded_ = true;
    self->initialLoad_ = false;
  };
  if (!initialLoad) return skipFromNowOn();
  if (!UserEntity || UserEntity->Level == 1) return;
  EventBus<MetaEvents::SetUIElementTransition>::Raise({.Delay = 0.5f, .Callback = skipFromNowOn});
}

void GameController::ResetConsecutiveAutoCounts() {
  AutoPopupManager->ResetConsecutivePopupCounter();
  AutoActionManager->ResetConsecutiveActionCounter();
}

void GameController::OnEvent(MetaEvents::MetaDataInitialized e) {
  MetaData = e.MetaData;
  metaLoaded_ = true;
  // Sends the new home through the stages of OnFixedStep again; ticks rest until EntitiesLoaded
  // has been raised once more.
  entityEventSent_ = uiTransitioned_ = splashOpened_ = false;
}

void GameController::OnEvent(MetaEvents::MetaPageEnabled) {
  CheckToDownloadLevelBundles();
  EventBus<MetaEvents::StartAutoPopupCheck>::Raise({});
  CheckMetaInputEnable().Under(MorvelBase::CancellationToken());
}

Task<> GameController::CheckMetaInputEnable() {
  co_await Frames(5);
  if (*CombinedSceneController::CurrentScreen == GameScreenType::LevelWin) {
    // The rewards of a win start when home has slid in. A tap that cut the slide short would leave them waiting.
    const Ref rewards = RewardAnimationController;
    auto areDue = [rewards] { return rewards->IsWaitingAnimation() && !rewards->IsAnimating(); };
    constexpr int patience = 60;
    // Waits at most 60 times 0.05, or 3 seconds. It ends sooner if the rewards start, none are
    // waiting any more or a popup opens.
    for (int i = 0; i < patience && areDue() && !PopupManager::IsAnyPopupActive(); ++i) co_await Seconds(0.05);
    if (rewards->IsAnimating()) co_return;  // their landing gives input back
  }
  // Rewards that wait have not asked for their popups yet, but will.
  if (!AutoPopupManager->IsRewardPopupWaiting()) GiveInputBack();
}

void GameController::OnEvent(MetaEvents::MetaSceneDestroyed) {
  ResetConsecutiveAutoCounts();
  MetaData = nullptr;
  // Holds TransitionUi back until the features have been initialized on the next home.
  FeaturesInitializedOnMeta = false;
}

void GameController::OnEvent(MetaEvents::IconInitialized e) {
  for (const auto& handler : FeatureHandlers) handler->IconInitialized(e.ID);
}

// Levels.

void GameController::OnEvent(GameplayEvents::InitializeGameplay) {
  ResetConsecutiveAutoCounts();
  EventBus<MetaEvents::StartAutoPopupCheck>::Raise({.IsGameplay = true});
}

/// Asks for the next levels when the player has nearly reached them.
Task<> GameController::CheckToDownloadLevelBundles() {
  constexpr std::int32_t lastLevels = 10;
  const std::int32_t size = VeskLevelConfig::GetLevelConfig()->LevelBundleSize;
  // Levels count from 1: with 50 to a bundle, 1 to 50 give 0 and 51 gives 1. A size of 0 gives
  // bundle 0 throughout, so nothing is divided by zero and the next comparison ends the method.
  auto bundleOf = [size](std::int32_t level) { return size ? (level - 1) / size : 0; };
  const std::int32_t bundle = bundleOf(UserEntity->Level);
  if (bundle <= bundleOf(lastBundleDownloadedLevel_)) co_return;
  // With bundles of 50, level 90 is 39 levels into bundle 1 and returns, while level 91 is 40 in
  // and goes on.
  if (UserEntity->Level - 1 - size * bundle < size - lastLevels) co_return;

  co_await Seconds(0.5).Under(MorvelBase::CancellationToken());
  VeskClient::GetLevelBundles(VeskClient::Bundles::IfMissing, [self = Ref(this)] {
    // Noted when the answer arrives, not when it is asked for, so a request without an answer can
    // be repeated. From then on the comparison above stops further requests for this bundle.
    if (self) self->lastBundleDownloadedLevel_ = self->UserEntity->Level;
  });
}

void GameController::OnEvent(ShopEvents::TileSetChanged e) {
  TileData = e.TileData;
  UserEntity->CosmeticSettingsEntity->SelectedTileSet = e.TileSetIndex;
  // The choice is saved at once, so that it outlasts this run.
  SaveManager::SaveUserEntity();
}

// Questions.

bool GameController::IsValidToAddSeasonPoints() const {
  const auto config = Remote<VeskSeasonPassConfig>();
  if (!ActiveSeason->Available || ActiveSeason->ShowEligible || !config) return false;
  const SeasonPassItemEntity& saved = *ActiveSeason->SeasonPassItemEntity;
  // The unlock level itself is not enough: with 20, level 21 is the first that counts. Progress
  // already made keeps the pass open even if the config raises that level later.
  const bool isUnlocked = UserEntity->Level > config->UnlockLevel || saved.HasProgress();
  return isUnlocked && saved.IsInsideInterval() && !saved.IsFinished;
}

std::int32_t GameController::LTV() const {
  const auto& analytics = VeskClient::GetAnalyticsEntity();
  // Either part counts as 0 while its entity is not there, so the sum can be asked for at any time
  // during loading.
  return (ShopEntity ? ShopEntity->GetInAppPurchases() : 0) + (analytics ? analytics->GetTotalAdRevenue() : 0);
}

void GameController::InitializeHaptics() const {
  const MorvelBase* shell = MorvelBase::Instance();
  // The setting stores what is switched off, and Initialize is given the opposite.
  if (shell && shell->MorvelHaptic) shell->MorvelHaptic->Initialize(!UserEntity->SettingsEntity.IsVibrationDisabled);
}

void GameController::LogABTestEntrance(std::string_view testName) {
  const SDKController* services = SDKController::Instance();
  const AnalyticsEntity* analytics = services ? services->AnalyticsEntity.get() : nullptr;
  if (!analytics || !analytics->RemoteConfigEntity) return;
  const auto* test = analytics->RemoteConfigEntity->GetSelectedTest(testName);
  if (!test) return;
  const ABTestItem& item = test->TestItem;
  // Exactly one entry in Values counts, or at least one in StringValues. An item with two Values
  // and no strings is not logged.
  const bool hasValue = (item.Values && item.Values->size() == 1) || (item.StringValues && !item.StringValues->empty());
  if (hasValue) LogManager::Log("Entered A/B test ", testName, " with group ", item.Group);
}

}  // namespace quillon
