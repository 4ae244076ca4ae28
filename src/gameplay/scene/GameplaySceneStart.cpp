/*
 * A level starts with InitializeGameplay, which notes the kind of level and calls Initialize. That
 * resets the scene, takes the saved or the loaded level, lays out and paints the tiles, sets up
 * tray and progress, and hands over to AnimationSequence. The next phase of a level goes through
 * Initialize too, but keeps the level data and the laid-out tiles. Loading is a separate step:
 * LoadLevel asks SaveManager for data, and DataLoaded comes back to open the start popup or begin
 * the board. A token from board_ ties the waiting steps to the board they were started for.
 */
#include "app/CombinedSceneController.h"
#include "app/GameController.h"
#include "config/models/VeskLevelConfig.h"
#include "data/levels/LevelProblems.h"
#include "data/records/Amount.h"
#include "data/records/TimedBoosterEntity.h"
#include "data/records/UserEntity.h"
#include "events/UIEvents.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "framework/popups/PopupManager.h"
#include "framework/tweens/TweenSequenceController.h"
#include "framework/utils/UtilsScreen.h"
#include "framework/widgets/GameView.h"
#include "framework/widgets/MorvelClickableManager.h"
#include "gameplay/board/GameplayCollectionArea.h"
#include "gameplay/board/QuadTreeManager.h"
#include "gameplay/board/TileGenerator.h"
#include "gameplay/boosters/GameplayBooster.h"
#include "gameplay/boosters/GameplayBoosterMethods.h"
#include "gameplay/scene/GameplayScene.h"
#include "gameplay/scene/LevelFaces.h"
#include "gameplay/scene/LevelReports.h"
#include "gameplay/scene/StreakAtStake.h"
#include "rewards/AnimationController.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/RewardMechanicController.h"
#include "services/MediationSDKController.h"

// How a level begins: which one it is, where its tiles lie, and what they show.
namespace quillon {

void GameplayScene::OnEvent(GameplayEvents::InitializeGameplay e) {
  // Set before Initialize, because the choice of faces, the tray, the streak and the load bundle
  // all depend on it.
  level_.IsDailyChallenge = e.IsDailyChallenge;
  isInitialized_ = false;
  *PopupManager::LastTriggerPoint = TriggerPoint::None;
  clickedTiles_ = {};
  GameSceneController::OnStarted();
  // Measured once and then kept. FitCamera compares the present window with this width, so
  // measuring again would lose the reference.
  if (measuredWidth_ == 0) measuredWidth_ = UtilsScreen::GetWorldUnitWidth(GameView->MiddleContentUI->Place());
  GameController* game = GameController::Instance();
  if (!game || !game->BoosterEntity) return;
  if (GameplayBoosterMethods) GameplayBoosterMethods->Initialize(this, TileGenerator);
  LogManager::Log("Play: Start gameplay.");
  game->AnimationController->SetSequenceController(SequenceController);
  auto* shell = MorvelBase::Instance();
  auto* fingers = shell ? shell->Owner().Get<MorvelClickableManager>() : nullptr;
  if (fingers) fingers->AllowPassThrough = false;  // as the level editor wants it
  Initialize({.Restart = e.Restart, .From = e.EFeatureID, .Intro = e.Intro});
}

void GameplayScene::OnEvent(GameplayEvents::ResetGameplay) {
  *IsStarted = false;
  isInitialized_ = false;
  ResetScene(/*resetData=*/true, /*phaseChange=*/false, /*restart=*/false);
}

// With ResetData false this is a change of phase: the level, its price, its attempt count and the
// top and bottom views stay as they are, while tray, progress and tiles in play are set up anew.
Task<> GameplayScene::Initialize(Start start) {
  GameController* game = GameController::Instance();
  if (!game || !game->BoosterEntity || !game->MainCurrencyEntity || !game->RewardMechanicEntity ||
      !game->GameplayStateEntity) {
    co_return;
  }
  const bool phaseChange = !start.ResetData;
  ResetScene(start.ResetData, phaseChange, start.Restart);
  // Taken after ResetScene, so that the token belongs to the board that is about to be built. The
  // guard, the layout and the intro share it.
  const Token board = board_.Get();
  EventBus<CoreEvents::InputStateChange>::Raise({.Block = true, .Prioritized = true});
  // Whatever goes wrong, the player can leave the level; unless the next one has begun already.
  Guard forgotten([board] {
    if (!board.IsCancelled()) EventBus<CoreEvents::InputStateChange>::Raise({.Prioritized = true});
  });
  tileCollectionQueue_.clear();
  *IsStarted = false;
  intro_ = start.Intro;
  level_.EnteredFrom = GetLevelEnterFrom(start.From, start.Restart);
  game->RewardAnimationController->StarCountToAnimate = 0;
  // TakeLevel would put the phase back to 1, so a change of phase must not call it; AdvancePhase
  // has already raised the number.
  if (!phaseChange && !TakeLevel(start)) {
    LogManager::LogWarning("Loaded data is null.");
    co_return;
  }

  LogManager::Log("Play: Initialize game area.");
  co_await InitializeGameArea(start).Under(board);
  const std::shared_ptr<LevelCreateData> level = *CurrentLevelData;
  // Read before isInitialized_ is set further down. It is true for a newly opened level and false
  // when the next phase follows.
  const bool animateUI = !isInitialized_;
  if (!phaseChange) {
    EventBus<GameplayEvents::SetUpTopAndBottomUI>::Raise({.AnimateUI = animateUI,
                                                          .LevelCreateData = level,
                                                          .IsDailyChallenge = level_.IsDailyChallenge,
                                                          .Debug = level_.IsDebug});
  }
  SendLevelDataUpdate();
  // Must be set before AnimationSequence runs, since the tiles count it down as they arrive. With
  // 30 tiles in play, the level starts at the 30th event.
  initializationAnimations_ = std::int32_t(tilesInPlay_.size());
  const GameplayEvents::LevelInitialized initialized{
      .LevelCreateData = level, .TileGenerator = TileGenerator, .AnimateUI = animateUI};
  if (!phaseChange) {
    GameplayBooster::ResetRewardedOpportunityTracking();
    EventBus<GameplayEvents::LevelInitialized>::Raise(initialized);
    // Going on with a saved board is the same attempt. A new one is counted before the save below,
    // so that the save includes it.
    if (!level_.IsRestored) CountAttempt();
    SaveManager::SaveUserEntity();
  }

  InitializeTray(phaseChange, initialized);
  // Until here the flag from the last win, loss or phase has kept SaveState and CheckGameResult
  // from acting on a half-built board.
  processingLevelResult_ = false;
  if (!phaseChange) {
    if (!level_.IsDailyChallenge) HoldStreakAside(level_.IsRestored);
    level_.PlayOnPrice = game->GameData->PlayOnInitialPrice;
    game->RewardMechanicController->SetLevelWon(false);
  }
  InitializeLevelProgress();
  isInitialized_ = true;
  AnimationSequence(false).Under(board);
  // From here on the intro decides when input comes back, so the guard must no longer release it.
  forgotten.Disarm();
  SendEnterEvent(level_);
  EventBus<GameplayEvents::SetCollectDuration>::Raise({.FirstGridPos = GridGenerator->GetFirstGridPosition(),
                                                       .LastCollectPos = TileCollectionArea->GetLastCollectPosition()});
  // The saved moves point into heldTiles_ by index, so this has to wait until the board and the
  // tray are in place.
  if (level_.IsRestored) RestoreLastMoves();
}

void GameplayScene::InitializeTray(bool phaseChange, const GameplayEvents::LevelInitialized& initialized) {
  TileCollectionArea->Initialize(CalculateWidthHeight().x, phaseChange, level_.IsDailyChallenge, level_.IsRestored);
  TileCollectionArea->InitializePlusOne(initialized);
  // A new phase of an unrestored level also closes the extra slot.
  if (!level_.IsRestored) {
    TileCollectionArea->SetPlusOne(false);
  } else if (SavedBoard().HasExtraSlot && !IsPlusOneActive()) {
    plusOneActive_ = true;  // the game was closed in between
  }
}

/// The board as the player left it, or else a fresh copy of the level. False without a level.
bool GameplayScene::TakeLevel(const Start& start) {
  GameController& game = *GameController::Instance();
  const SaveManager::LoadData& loaded = game.SaveManager->LoadedData;
  // Checked before anything is changed, so a failed call leaves the saved board and the level as
  // they were.
  if (!loaded.LevelCreateData || !loaded.LevelCreateData->LevelData) return false;
  // Counted from the loaded level even if a saved board is used, so that progress is measured
  // against the whole level.
  level_.TileCount = loaded.LevelCreateData->GetTotalTileDataCount();
  GameplayStateEntity::StateEntity& saved = SavedBoard();
  // With saving turned off, an older saved board must not be taken up either.
  if (!VeskLevelConfig::GetLevelConfig()->SaveEnabled) saved.ClearState();
  // Both days at zero mean that no daily challenge has been played yet, so the first day is
  // written once.
  if (level_.IsDailyChallenge && game.UserEntity->LastPlayedDailyChallengeDay == 0 &&
      game.UserEntity->FirstPlayedDailyChallengeDay == 0) {
    game.UserEntity->DailyChallengeEntity.SetFirstPlayedDailyChallengeDay(game.UserEntity.get());
  }

  // Kept because the next statement overwrites it, and the camera choice below needs to know how
  // the previous board came about.
  const bool wasRestored = level_.IsRestored;
  // A saved board is used if this is no restart, it belongs to the same level number and it can
  // still be played. A save of level 12 is dropped when level 13 is loaded.
  level_.IsRestored = !start.Restart && saved.IsSet && saved.StateData && saved.StateData->LevelData &&
                      saved.StateData->LevelData->Level == loaded.LevelCreateData->LevelData->Level &&
                      IsPlayable(*saved.StateData);
  if (level_.IsRestored) {
    *CurrentLevelData = saved.StateData;
    level_.PlayOnCount = saved.PlayOnCounter;
  } else {
    *CurrentLevelData = std::make_shared<LevelCreateData>(*loaded.LevelCreateData, Stages::All);
    // The level is played from a copy, as its phase number changes during play. The save that was
    // not used goes, and the play time starts over, which a restored board does not ask for.
    saved.ClearState();
    ResetPlayTime(level_.IsDailyChallenge);
  }
  // A level that is played again lies as it lay. But a board that was restored shows only what was left of it.
  fitsCamera_ = !start.Restart || wasRestored;
  level_.IsDebug = loaded.Debug;
  if (game.TimedBoosterEntity) {
    const auto* unlimited = game.TimedBoosterEntity->GetTimedBoosterEntity(TimedBoosterType::UnlimitedPlusOne);
    // An existing booster record sets the flag either way, so one that has run out also clears it.
    // Without a record the flag keeps its value.
    if (unlimited) plusOneActive_ = unlimited->Active;
  }
  (*CurrentLevelData)->CurrentPhase = 1;
  return true;
}

Task<> GameplayScene::InitializeGameArea(Start start) {
  const Token board = board_.Get();
  // Taken before the first wait, so that the later steps are bound to the board this call began
  // with.
  if (start.ResetData) {
    InitializeGrids(GridGenerator::Points::None);
    // Here, and not inside, so that only the last of several levels that wait is laid out.
    co_await Until([] { return *GameController::PoolAndLevelInitialized; });
    co_await InitializeTiles(level_.IsDailyChallenge).Under(board);
    if (fitsCamera_) co_await SetCamera().Under(board);
    co_await NextFrame();
    // Built after the tiles are laid out and the board has been moved, with a frame in between, so
    // that it is made from their final places.
    QuadTreeManager::InitQuadTree();
  }
  // A change of phase starts here: its tiles already exist and just need to be switched on.
  tilesInPlay_ = TileGenerator->GetTileItemsOfCurrentPhase();
  for (const Ref<TileItem>& tile : tilesInPlay_) tile->Owner().SetActive(true);
  ShowFaces();
}

void GameplayScene::ShowFaces() {
  std::vector<ChosenFace> faces;
  if (level_.IsRestored) {
    faces = ReadLevelFaces(SavedBoard());
  } else {
    const auto difficulty = GameController::Instance()->UserEntity->GetDynamicDifficultyResult();
    // The difficulty result counts if it comes with a chapter; otherwise the faces are dealt with
    // 0.
    faces = DealLevelFaces(**CurrentLevelData, *tileData_, SavedBoard(), difficulty.Chapter ? difficulty.Result : 0,
                           rulesRandom_);
  }
  for (const TileList* tiles : {&tilesInPlay_, &heldTiles_}) {
    for (const Ref<TileItem>& tile : *tiles) {
      const auto face = std::ranges::find(faces, tile->ItemId(), &ChosenFace::ItemId);
      // A tile without a face gets an empty sprite but keeps its id. Tiles in the tray are painted
      // from the same faces as those on the board.
      tile->SetSprite(face == faces.end() ? SpriteRef() : PictureOf(*tileData_, *face), tile->ItemId());
    }
  }
}

// The view. Its size is a part of the largest board's, for which the camera was placed.

/// How much of the screen's height the banner takes, if there is one.
static float ShareOfBanner(const Camera& camera) {
  // Size is half the visible height. An offset of 2 at a Size of 10 gives 2 / 20, or 0.1.
  return MediationSDKController::GetBannerOffset(/*includeSafeArea=*/false) / (2 * camera.Size);
}

// The camera stays where it is; the holder of the tiles is moved under it, and the camera's size
// is then fitted to ratio_.
Task<> GameplayScene::SetCamera() {
  CombinedSceneController* scenes = CombinedSceneController::Instance();
  if (!scenes || !scenes->GameplayCamera) co_return;
  const TileList tiles = TileGenerator->GetTileItemsOfCurrentPhase();
  // The middle of the cells in use. A board always counts as reaching from column 0 and row 22 on.
  std::int32_t maxX = 0, maxY = 0, minX = 22, minY = 22;
  Vec2 low, high;
  for (const Ref<TileItem>& tile : tiles) {
    const GridData& cell = tile->TileItemData->GridData;
    // Columns grow to the right, so the highest gives high.x. Rows grow downwards, so the highest
    // row gives low.y and the lowest row gives high.y.
    if (cell.X > maxX) maxX = cell.X, high.x = cell.TransformPosition.x;
    if (cell.X < minX) minX = cell.X, low.x = cell.TransformPosition.x;
    if (cell.Y > maxY) maxY = cell.Y, low.y = cell.TransformPosition.y;
    if (cell.Y < minY) minY = cell.Y, high.y = cell.TransformPosition.y;
  }
  ratio_ = TileGenerator::CalculateTileAreaRatio(tiles);
  // Between the bar above and the tray, at every size; tiles stand that much below their cells.
  Vec2 above{0, ratio_ + 0.68f};
  if (const float banner = ShareOfBanner(*scenes->GameplayCamera); banner > 0) {
    // The tray has risen by the banner's height. A board that no longer fits gets smaller, and stays in the middle.
    constexpr float shareOfBoard = 0.62f;
    // Positions mark one point per cell, so the span is one cell short. Five rows one unit apart
    // span 4, and with a cell one unit wide they count as 5.
    const float height =
        high.y - low.y + CalculateWidthHeight().x / float(GameController::Instance()->GameData->ColumnCount);
    // This is height = 2 * LargestSize * ratio * (0.62 - banner) solved for ratio. A banner of
    // 0.12 leaves the board half of the screen's height. The maximum keeps a ratio that is already
    // large enough.
    ratio_ = std::max(ratio_, height / (2 * LargestSize * (shareOfBoard - banner)));
    // Worked out again, because ratio_ may have grown since the first value.
    above.y = ratio_ + 0.68f + banner * GetCameraSize() - TileItem::WhenBannerGoes;
  }
  const Vec3 camera = scenes->GameplayCamera->Place().Position();
  // Subtracting the middle of the cells puts that middle at the wanted point. With the camera at
  // height 0, above.y 1.68 and cells from 0 to 6, the holder goes to 1.68 - 3 = -1.32.
  TileGenerator->TileHolder().Place().SetPosition(camera.Flat() + above - (low + high) / 2);
  FitCamera();
  co_await NextFrame();

  TileCollectionArea->SetPositions(ratio_, CalculateWidthHeight().x);
  // Tiles of a restored tray were placed before the slots got their final positions.
  for (std::size_t i = 0; i < heldTiles_.size(); i++) {
    heldTiles_[i]->Place().SetPosition(TileCollectionArea->GetCollectionPosition(i));
  }
}

/// In a window that has become narrower than when the board was measured, everything gets smaller to stay in view.
void GameplayScene::FitCamera() {
  CombinedSceneController* scenes = CombinedSceneController::Instance();
  if (!scenes || !scenes->GameplayCamera) return;
  shownAspect_ = UtilsScreen::ScreenAspectRatio();
  const float shownWidth = 2 * LargestSize * shownAspect_;
  // A board measured at 12 units in a window that shows 10 gets a camera 1.2 times as large. The
  // lower limit of 1 means that a wider window does not enlarge the board.
  scenes->GameplayCamera->Size = GetCameraSize() * std::max(1.f, measuredWidth_ / shownWidth);
  GameView->Initialize();
  // Raised after the new size is set, so that listeners read the current one.
  EventBus<UIEvents::CameraSizeChanged>::Raise({});
}

// Counting.

void GameplayScene::InitializeLevelProgress() {
  const auto left = std::int32_t(tilesInPlay_.size());
  if (!level_.IsRestored) {
    level_.MatchCount = float(left) / 3;
    level_.MatchProgress = 0;
    return;
  }
  level_.MatchCount = float(level_.TileCount) / 3;
  // Tiles in the tray have left the board too, and the whole division drops those without a
  // triple. Of 90 tiles with 61 left, 29 are gone, which makes 9 matches out of 30.
  level_.MatchProgress = float((level_.TileCount - left) / 3);
  if (level_.TileCount > left) level_.IsFirstMoveDone = true;
}

void GameplayScene::CountAttempt() const {
  // The screen decides which counters are used, not level_.IsDailyChallenge. Each attempt is
  // counted twice: for the level as a whole and for the version of its data.
  UserEntity& user = *GameController::Instance()->UserEntity;
  const std::string& version = (*CurrentLevelData)->UpdateVersionString;
  if (*CombinedSceneController::CurrentScreen == GameScreenType::DailyChallenge) {
    user.CurrentDailyAttempts = ChangedAmount(user.CurrentDailyAttempts, 1);
    user.CurrentDailyVersionAttempts.Count(version);
  } else {
    user.CurrentLevelAttempts = ChangedAmount(user.CurrentLevelAttempts, 1);
    user.CurrentVersionAttempts.Count(version);
  }
}

void GameplayScene::RestoreLastMoves() {
  for (const auto& move : SavedBoard().GetMovesToRestore()) {
    // The cast turns a negative index into a huge one, so this one test skips both ends of the
    // range.
    if (std::size_t(move.Index) >= heldTiles_.size()) continue;
    const Ref<TileItem>& tile = heldTiles_[std::size_t(move.Index)];
    lastMoveStack_.push_back({tile->BoardPosition(), tile, move.Sorting});
  }
  SendBoosterUsability();
}

// Another level, or the same once more.

void GameplayScene::OnEvent(GameplayEvents::NextLevel) {
  if (!*CurrentLevelData) return LogManager::LogWarning("Couldn't load next level. Current level data is null.");
  // The number is read before the level is dropped. An empty CurrentLevelData is also what lets
  // DataLoadedDelayed start a board.
  const std::int32_t level = (*CurrentLevelData)->LevelData->Level;
  *CurrentLevelData = nullptr;
  LoadLevel(level + 1, true, false);
}

void GameplayScene::OnEvent(GameplayEvents::RestartLevel) {
  if (!*CurrentLevelData) return LogManager::LogWarning("Couldn't restart level. Current level data is null.");
  const std::int32_t level = (*CurrentLevelData)->LevelData->Level;
  *CurrentLevelData = nullptr;
  LoadLevel(level, false, true);
  TileCollectionArea->SetPlusOne(false);
  EventBus<GameplayEvents::InitializeGameplay>::Raise(
      {.Restart = true, .IsDailyChallenge = level_.IsDailyChallenge, .EFeatureID = FeatureID::DailyGift});
}

void GameplayScene::LoadLevel(std::int32_t level, bool nextLevel, bool restart) {
  EventBus<CoreEvents::InputStateChange>::Raise({.Block = true});
  GameController* game = GameController::Instance();
  if (!game) return;
  // A debug level stays in its own bundle when restarted. Going on from it loads from the daily or
  // the normal one.
  const auto bundle = restart && level_.IsDebug ? SaveManager::Bundle::Debug
                      : level_.IsDailyChallenge ? SaveManager::Bundle::DailyChallenge
                                                : SaveManager::Bundle::Normal;
  std::string problem = "Level load unsuccessful.";
  try {
    if (game->SaveManager->LoadGameplayData(
            {.Level = level, .NextLevel = nextLevel, .Restart = restart, .Bundle = bundle})) {
      // Input stays blocked on success; the steps that follow the load give it back. A failed load
      // or an exception falls through and releases it here.
      return;
    }
  } catch (const std::exception& error) {
    problem = error.what();
  }
  EventBus<CoreEvents::InputStateChange>::Raise({});
  LogManager::LogWarning(problem, ". Level input might be invalid.");
}

void GameplayScene::OnEvent(CommonEvents::DataLoaded e) {
  // A load with none of the three flags concerns the board if no scene is being waited for. Loads
  // for the meta part are left alone in any case.
  const bool isForBoard = e.NextLevel || e.Continue || e.Restart || !MorvelBase::WaitingScene();
  if (!e.Meta && isForBoard) DataLoadedDelayed(e);
}

Task<> GameplayScene::DataLoadedDelayed(CommonEvents::DataLoaded e) {
  co_await NextFrame();
  // The scene can be destroyed during the frame above, so this comes before any member is used.
  if (IsObjectDestroyed()) co_return;
  TileCollectionArea->ResetArea(false);
  TileCollectionArea->SetPlusOne(false);
  TileCollectionArea->SetTileCollectionPositions();
  if (e.NextLevel) {
    EventBus<CoreEvents::InputStateChange>::Raise({});
    EventBus<MetaEvents::OpenLevelStartPopup>::Raise({.NextLevel = true});
  } else if (!*CurrentLevelData) {
    // Reached if no level has been taken yet. A restart that has already begun its board through
    // InitializeGameplay is not begun a second time.
    Initialize({.Restart = e.Restart, .From = FeatureID::None});
  }
}

}  // namespace quillon
