/*
 * Brings home up in stages and afterwards carries out its events. The loaded entities only set a
 * flag; the frame step waits for a usable content downloader, then has the character built, and
 * its callback gives input back and loads the next level. Later events change the character behind
 * a curtain, start tasks and choose backgrounds. Readiness and the chosen room are kept in static
 * states that other classes read, so they have to be reset along with the scene.
 */
#include "home/MetaScene.h"

#include <algorithm>

#include "app/CombinedSceneController.h"
#include "app/Feedback.h"
#include "app/content/ContentDownloader.h"
#include "config/models/VeskLevelConfig.h"
#include "data/Game.h"
#include "data/persistence/SaveManager.h"
#include "data/records/MetaEntity.h"
#include "data/records/UserEntity.h"
#include "devtools/debug/DebugEntry.h"
#include "events/SDKEvents.h"
#include "events/kinds/FeatureID.h"
#include "framework/core/InputBlock.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "gameplay/board/TileGenerator.h"
#include "home/BackgroundUI.h"
#include "home/character/SkeletonCharacterController.h"
#include "home/episodes/EpisodeRules.h"
#include "home/episodes/MetaData.h"
#include "home/frame/MetaGameView.h"
#include "rewards/RewardMechanicController.h"
#include "services/MediationSDKController.h"

namespace quillon {

template const ComponentType& ComponentType::Of<MetaScene>();

void MetaScene::OnStarted() {
  // ResetEditScreen goes through this pointer without a check, so the scene's view has to be a
  // MetaGameView.
  gameView_ = dynamic_cast<MetaGameView*>(MorvelScene->GameView.Get());
  *CurrentEditType = MetaEditType::Main;
}

void MetaScene::OnStep() {
  // Repeated in each frame while the curtain is active, so that a window resized halfway stays
  // covered.
  if (CurtainAnim->IsActive()) StretchCurtain();
  // During a level, or before there is a screen, neither the banner nor the character's start is
  // stepped. A waiting start keeps its flag and is tried again in a later frame.
  if (*CombinedSceneController::CurrentScreen == GameScreenType::None || CombinedSceneController::IsLevelOnScreen())
    return;
  StepBanner();
  TryToInitSkeletonCharacter();
}

// The states below are static and outlive the scene. Left as they are, they would make the next
// home count as ready before its pages and its character are there.
void MetaScene::OnDestroyed() {
  MorvelSubscriber::OnDestroyed();
  EventBus<MetaEvents::MetaSceneDestroyed>::Raise({});
  *InitializedMetaData = nullptr;
  *IsCharacterInitialized = *ArePagesInitialized = false;
}

// The start.

void MetaScene::OnEvent(MetaEvents::MainPageInitialized) {
  const Game& game = PlayedGame();
  game.RewardMechanicController->FeverFeatureActivatable = true;
  EventBus<CoreEvents::LockScroll>::Raise({.Lock = true});
  // Raised before InitializedMetaData is set, so a receiver should take the data from the event
  // and not from the static state.
  EventBus<MetaEvents::MetaDataInitialized>::Raise(
      {.MetaData = MetaData.Shared(), .ChecksSkipped = game.AreChecksSkippedOnEntityLoad()});
  *InitializedMetaData = MetaData.Shared();
  game.TileGenerator->CheckToResizeTilePool();
}

void MetaScene::OnEvent(CommonEvents::EntitiesLoaded) {
  const auto levels = VeskLevelConfig::GetLevelConfig();
  // Without a level config the character's start isn't flagged either.
  if (!levels) return;
  // The config's tasks replace those of the asset before KeepRevealOpen looks at the same data.
  if (levels->MetaPaceConfig) MetaData->SetMetaTaskData(levels->MetaPaceConfig->MetaTaskData);
  KeepRevealOpen(*MetaData, *PlayedGame().MetaEntity);
  isSkeletonInitWaiting_ = true;
}

void MetaScene::OnEvent(MetaEvents::AllPagesInitialized) {
  *ArePagesInitialized = true;
  EventBus<MetaEvents::InitializeMetaScrollViews>::Raise({});
  EventBus<CoreEvents::AllowScrollIfNotLocked>::Raise({});
  EventBus<MetaEvents::SetOptionPanelSkeletonReference>::Raise({SkeletonCharacterController});
}

// Tried in each frame. The flag falls before the coroutine starts, so one loading of the entities
// starts it once, however long it then waits.
void MetaScene::TryToInitSkeletonCharacter() {
  if (!isSkeletonInitWaiting_ || !ContentDownloader::Instance()->IsValidOrBackground()) return;
  isSkeletonInitWaiting_ = false;
  LogManager::Log("SplashOpen: The content downloader is usable.");
  InitializeCharacters(PlayedGame().MetaEntity->MetaLevel, &OnFirstCharacterReady).Under(LifeToken());
}

Task<> MetaScene::InitializeCharacters(std::int32_t metaLevel, std::function<void()> whenReady) {
  LogManager::Log("SplashOpen: InitializeCharacters: Wait main page initialize.");
  co_await Until([] { return *MetaGameView::MainPageInitialized; });
  co_await Frames(3);
  LogManager::Log("SplashOpen: InitializeCharacters: Initialize.");
  SkeletonCharacterController->Initialize(MetaData.Shared(), /*visit=*/false);
  // This may return long before the character stands there, because its content can still be
  // loading. Only the callback tells that it is ready.
  SkeletonCharacterController->InitializeCharacter(
      metaLevel, [whenReady](const auto&) { whenReady(); }, /*visit=*/false);
  // The next episode's character is asked for ahead of time, so that InitializeCharacter may find
  // it in the cache later. At level 4 that is the one of level 5.
  ContentDownloader::Instance()->CacheCharacter(metaLevel + 1);
}

void MetaScene::OnFirstCharacterReady() {
  LogManager::Log("SplashOpen: InitializeCharacters callback.");
  *IsCharacterInitialized = true;
  // Input comes back as soon as the character is there; the level is loaded behind it.
  GiveInputBack(InputBlock::Prioritized);
  if (MorvelBase::IsMeta()) LoadTilesAndLevels().Under(MorvelBase::CancellationToken());
}

/// A new player sees the splash picture until the first board is there, and goes straight to it.
Task<> MetaScene::LoadTilesAndLevels() {
  const Ref<Game> game = Game::Instance();
  // Compared once, before the waits, so that the splash screen and the start of play can't
  // disagree. Level one skips the first and gets the second.
  const bool isLevelOne = game->UserEntity->Level == 1;
  if (!isLevelOne) {
    LogManager::Log("SplashOpen: Opening splash screen.");
    EventBus<CommonEvents::OpenSplashScreen>::Raise({});
  }
  LogManager::Log("SplashOpen: Loading initial level bundle.");
  co_await SaveManager::LoadLevelBundle({.Level = game->UserEntity->GetLoopLevel(), .ProcessLevelData = true});
  co_await game->SaveManager->LoadGameplayDataAsync({.Level = game->UserEntity->GetLoopLevel(), .Meta = true});
  LogManager::Log("SplashOpen: Initializing object pool.");
  // The pool has to be filled before level one is opened below, so it is awaited like the two
  // loads.
  co_await game->TileGenerator->InitObjectPool();
  LogManager::Log("SplashOpen: Is level one: ", isLevelOne ? "True" : "False");
  if (!isLevelOne) co_return;
  LogManager::Log("SplashOpen: Opening level one.");
  EventBus<MetaEvents::StartGameplay>::Raise({.LevelEnterFromFeature = FeatureID::None, .Intro = true});
}

void MetaScene::OnEvent(CommonEvents::OpenLevel e) { OpenDebugLevel(e.Level, OpenedFrom::Home); }

// Somebody new.

void MetaScene::OnEvent(MetaEvents::ReInitializeCharacter e) { ChangeCharacter(e).Under(LifeToken()); }

// Takes the event by value, since the coroutine goes on after the handler has returned.
Task<> MetaScene::ChangeCharacter(MetaEvents::ReInitializeCharacter change) {
  if (change.UseCurtain) {
    if (!change.PreventInterstitial)
      EventBus<SDKEvents::ShowInterstitial>::Raise({.TriggerType = InterstitialTriggerType::MetaTaskComplete});
    CurtainAnim->TimeScale = 0.8f;
    CurtainAnim->Play("CLOSE");
    CurtainAnim->Owner().SetActive(true);
    // OnStep may have run already in this frame, so the first picture of the curtain is sized
    // here.
    StretchCurtain();
    PlaySound(Sounds::Curtain);
    // The old character is taken away only behind a closed curtain.
    co_await Until([this] { return CurtainAnim->Track().IsComplete(); });
  }
  InitializeCharacters(change.Level, [self = Ref(this), hasCurtain = change.UseCurtain] {
    // The character may come after the scene is gone.
    if (!self) return;
    if (hasCurtain) self->OpenCurtain();
    // Asked when the character is ready and not when the change began, as the player may have
    // turned the page meanwhile.
    const bool isEdit = CombinedSceneController::IsEditOnScreen();
    EventBus<MetaEvents::CharacterReInitialized>::Raise({});
    EventBus<MetaEvents::SetEpisodeProgress>::Raise({.Animate = false});
    EventBus<MetaEvents::SetEditButtonState>::Raise({.Active = isEdit, .Sequential = true});
  }).Under(LifeToken());
}

void MetaScene::OpenCurtain() {
  CurtainAnim->TimeScale = 0.6f;
  // Switching it off also ends the stretching in OnStep.
  CurtainAnim->Play("OPEN").OnCompleted([this] { CurtainAnim->Owner().SetActive(false); }, this);
  PlaySound(Sounds::CurtainOpen);
}

/// Its cloth covers usual windows. In a wider or taller one the old place would show beside it.
void MetaScene::StretchCurtain() {
  // The scale never falls below 1, so a small window doesn't shrink the cloth. A window of 5640 by
  // 2000 gives 5640 / 4700 = 1.2 across and 1 down.
  constexpr Vec2 cloth{4700, 2880};
  const Vec2 window = CurtainAnim->Owner().Parent()->Place().Size();
  CurtainAnim->Place().SetLocalScale({std::max(1.f, window.x / cloth.x), std::max(1.f, window.y / cloth.y), 1});
}

// Make-overs.

void MetaScene::OnEvent(MetaEvents::PlayMetaTaskAnimation e) {
  const MetaTaskItemData& data = PresentationOf(*e.TaskItem);
  *CurrentEditType = data.Type;
  // Called directly and not over the bus, so this scene's own handler of the event doesn't run.
  // That is why the room is set by hand above.
  SkeletonCharacterController->OnEvent(
      MetaEvents::ApplyEditSettings{.Type = data.Type, .Animated = true, .AnimateOnMain = data.AnimateOnMain});
  // Runs once the interface is hidden, hence the copies of the controller and the task. A task
  // with options stops after the input change and waits for ApplyOptionClicked; another one plays
  // at once.
  auto begin = [character = SkeletonCharacterController, task = e.TaskItem, hasOptions = data.IsOptionalTask] {
    EventBus<MetaEvents::EditCategoryButtonClick>::Raise({.TaskItem = task, .ReturnHome = true});
    if (hasOptions) return EventBus<CoreEvents::InputStateChange>::Raise({.Prioritized = true, .IgnoreScroll = true});
    character->PlayAnimation(task);
  };
  EventBus<MetaEvents::SetUIElementTransition>::Raise({.Hide = true, .Instant = true, .Callback = begin});
}

void MetaScene::OnEvent(MetaEvents::SetBackground e) {
  if (SkeletonCharacterController->IsEditBlocked()) return;
  BackgroundUI& background = *MorvelScene->BackgroundUI;
  if (e.EditSetting) background.SetBackgroundSettings(*e.EditSetting, e.Animated);
  // A picture sent along wins. Without one the episodes' data choose the room's, which is how the
  // character controller asks for a room other than the main one.
  background.SetMetaBackground(e.BackgroundSprite ? e.BackgroundSprite : MetaData->GetRoomBackground(e.Salon, e.M));
}

void MetaScene::OnEvent(MetaEvents::ApplyEditSettings e) {
  // A visit or the way back home leaves the room as it was. After a task in the salon it is still
  // Salon, and ZoomToSalon goes by that.
  if (!e.Visit && !e.Home) *CurrentEditType = e.Type;
}

void MetaScene::OnEvent(MetaEvents::ResetEditScreen e) {
  if (e.Home && !e.Visit) gameView_->SetCharacterAnimationUI(true);
}

// The banner.

void MetaScene::StepBanner() {
  MediationSDKController* ads = MediationSDKController::Instance();
  if (!ads) return;
  const bool isAvailable = ads->IsBannerAvailable();
  if (!bannerActive_) {
    bannerActive_ = ads->bannerAdReady && isAvailable;
    if (bannerActive_) ads->ShowBanner();
    // A banner can still be visible though home hasn't put it up.
    if (ads->bannerIsVisible && !isAvailable) ads->HideBanner();
  } else if (!MorvelBase::IsMeta()) {
    bannerActive_ = false;  // it is the level's now
  } else if (!isAvailable) {
    bannerActive_ = false;
    ads->HideBanner();
  }
}

}  // namespace quillon
