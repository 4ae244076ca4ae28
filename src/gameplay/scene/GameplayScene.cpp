/*
 * Runs a level from its start to its win or loss. Initialize lays out the board and blocks input
 * until the tiles have come in; then taps wait in a queue from which OnStep takes them, and each
 * goes through ProcessTileCollection into the tray, where three alike clear. CheckGameResult
 * decides whether to go on, start the next phase, win or fail. Routines that wait run under the
 * token of the current board, which ResetScene renews, so they must not be started before that
 * reset. `processingLevelResult_` holds back play and saving while an end is handled.
 */
#include "gameplay/scene/GameplayScene.h"

#include "app/CombinedSceneController.h"
#include "app/Feedback.h"
#include "app/SoundController.h"
#include "config/RemoteValues.h"
#include "config/models/VeskLevelConfig.h"
#include "config/models/rewards/VeskGiftConfigs.h"
#include "data/Game.h"
#include "data/assets/AnimationController.h"
#include "data/records/BoosterEntity.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/TimedBoosterEntity.h"
#include "data/records/UserEntity.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/Instantiate.h"
#include "events/SoundEvents.h"
#include "events/UIEvents.h"
#include "framework/core/InputBlock.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "framework/popups/PopupManager.h"
#include "framework/tweens/TweenSequenceController.h"
#include "framework/widgets/GameView.h"
#include "framework/widgets/MorvelClickableManager.h"
#include "gameplay/board/GameplayCollectionArea.h"
#include "gameplay/board/QuadTreeManager.h"
#include "gameplay/board/TileGenerator.h"
#include "gameplay/boosters/GameplayBoosterMethods.h"
#include "gameplay/hud/GameplayBottomView.h"
#include "gameplay/hud/GameplayTopView.h"
#include "gameplay/level/LevelFaces.h"
#include "gameplay/level/LevelReports.h"
#include "gameplay/level/LevelStart.h"
#include "gameplay/level/LevelWin.h"
#include "gameplay/level/SavedBoard.h"
#include "gameplay/level/StreakAtStake.h"
#include "gameplay/rules/TrayRules.h"
#include "gameplay/scene/LevelIntro.h"
#include "gameplay/tutorial/GameplayTutorialController.h"
#include "popups/CombinedPopupManager.h"
#include "popups/tutorial/TutorialController.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {

template const ComponentType& ComponentType::Of<GameplayScene>();

void GameplayScene::OnCreated() {
  GameSceneController::OnCreated();
  // A second scene destroys itself before it touches the shared instance. OnDestroyed makes the
  // matching check, so that its end doesn't reset the level of the first.
  if (Instance()) return Owner().Destroy();
  *instance_ = this;
  *IsStarted = false;
  tray_.Area = TileCollectionArea;
}

void GameplayScene::OnDestroyed() {
  GameSceneController::OnDestroyed();
  if (*instance_ != Ref(this)) return;
  if (TileGenerator) ResetScene(/*resetData=*/true, /*phaseChange=*/false, /*restart=*/false);
  *instance_ = nullptr;
}

// Everything tied to one board is cleared on each call. What belongs to the whole level, such as
// the play-on count, the boosters used and the first move, goes only with `resetData`, so it lasts
// from phase to phase. The token is renewed first, which cancels what still waits for the old
// board.
void GameplayScene::ResetScene(bool resetData, bool phaseChange, bool restart) {
  board_.Renew();
  tray_.Clear();
  tilesInPlay_.clear();
  lastMoves_ = {};
  *IsShuffling = intro_ = hintAnimationActive_ = false;
  shuffleAnimationCount_ = initializationAnimations_ = 0;
  isWinBooked_ = false;
  level_.CollectedTileCount = level_.CollectedTileCountAfterLastMatch = 0;
  if (GameplayBoosterMethods) GameplayBoosterMethods->Reset();
  if (resetData) {
    level_.PlayOnCount = 0;
    level_.BoosterUseCounts.clear();
    level_.IsFirstMoveDone = plusOneActive_ = false;
  }
  GameSceneController::ResetScene(resetData, phaseChange, restart);
}

// A level begins.

void GameplayScene::OnEvent(GameplayEvents::InitializeGameplay e) {
  level_.IsDailyChallenge = e.IsDailyChallenge;
  // Keeps OnStep from counting time or collecting taps until Initialize has finished with the new
  // board.
  isInitialized_ = false;
  *PopupManager::LastTriggerPoint = TriggerPoint::None;
  GameView = MorvelScene->GameView;
  FitCamera();  // by which the first level measures the board
  GameSceneController::OnStarted();
  GameplayBoosterMethods->Initialize(this, TileGenerator);
  LogManager::Log("Play: Start gameplay.");
  PlayedGame().AnimationController->SetSequenceController(SequenceController);
  auto* shell = MorvelBase::Instance();
  auto* fingers = shell ? shell->Owner().Get<MorvelClickableManager>() : nullptr;
  if (fingers) fingers->AllowPassThrough = false;  // as the level editor wants it
  Initialize({.Restart = e.Restart, .From = e.EFeatureID, .Intro = e.Intro});
}

// Used for a new level, a restart and the next phase. A next phase keeps the level data and the
// totals, and finds its tiles laid out already.
Task<> GameplayScene::Initialize(Start start) {
  ResetScene(/*resetData=*/!start.IsNextPhase, /*phaseChange=*/start.IsNextPhase, start.Restart);
  // Has to be fetched after the reset: the token from before it is cancelled.
  const Token board = board_.Get();
  BlockInput(InputBlock::Prioritized);
  // Whatever goes wrong, the player can leave the level; unless the next one has begun already.
  Guard forgotten([board] {
    if (!board.IsCancelled()) GiveInputBack(InputBlock::Prioritized);
  });
  // Taps made on the board before must not reach tiles of this one.
  taps_ = {};
  *IsStarted = false;
  intro_ = start.Intro;
  level_.EnteredFrom = GetLevelEnterFrom(start.From, start.Restart);
  PlayedGame().RewardAnimationController->StarCountToAnimate = 0;
  if (!start.IsNextPhase) {
    *CurrentLevelData = TakeLevel(level_, start.Restart);
    PlayedGame().TimedBoosterEntity->StartTimeOfUnlockedBoosters();
    plusOneActive_ = IsPlusOneUnlimited();
  }
  if (!*CurrentLevelData) co_return LogManager::LogWarning("Loaded data is null.");

  LogManager::Log("Play: Initialize game area.");
  co_await InitializeGameArea(start.IsNextPhase).Under(board);
  SendLevelDataUpdate();
  // Set before InitialAnimation starts, because each tile that has come in counts it down and the
  // last one starts the play.
  initializationAnimations_ = std::int32_t(tilesInPlay_.size());
  const GameplayEvents::LevelInitialized initialized{
      .LevelCreateData = *CurrentLevelData, .TileGenerator = TileGenerator, .AnimateUI = !isInitialized_};
  if (!start.IsNextPhase) BeginLevel(level_, initialized);
  InitializeTray(start.IsNextPhase, initialized);
  level_.InitializeLevelProgress(std::int32_t(tilesInPlay_.size()));
  // AdvancePhase has set this, and it must fall before OnStep can collect again.
  processingLevelResult_ = false;
  isInitialized_ = true;
  InitialAnimation(Scenery(), Curve{InitialTileAnimCurve}, intro_, board).Under(board);
  // From here on it is PhaseStart that gives the input back, once the tiles have come in. An
  // earlier way out, such as missing level data, leaves that to the guard.
  forgotten.Disarm();
  SendEnterEvent(level_);
  EventBus<GameplayEvents::SetCollectDuration>::Raise({.FirstGridPos = GridGenerator->GetFirstGridPosition(),
                                                       .LastCollectPos = TileCollectionArea->GetLastCollectPosition()});
  if (!level_.IsRestored) co_return;
  // ResetScene has emptied the moves, so those of a restored board are read back, and the boosters
  // are told again whether an undo is possible.
  lastMoves_ = ReadLastMoves(SavedBoard(), HeldTiles());
  SendBoosterUsability();
}

// Grids, tiles, camera and quad tree are made once a level, for its first phase. Later phases only
// switch on their own tiles and get faces.
Task<> GameplayScene::InitializeGameArea(bool isNextPhase) {
  if (!isNextPhase) {
    const Token board = board_.Get();
    InitializeGrids(GridGenerator::Points::None);
    // Here, and not inside, so that only the last of several levels that wait is laid out.
    co_await Until([] { return *Game::PoolAndLevelInitialized; });
    co_await InitializeTiles(level_.IsDailyChallenge).Under(board);
    co_await SetCamera().Under(board);
    co_await NextFrame();
    // Comes after SetCamera, which moves the board and so the places at which tiles are found.
    QuadTreeManager::InitQuadTree();
  }
  tilesInPlay_ = TileGenerator->GetTileItemsOfCurrentPhase();
  for (const Ref<TileItem>& tile : tilesInPlay_) tile->Owner().SetActive(true);
  DealFaces();
}

Task<> GameplayScene::SetCamera() {
  TileList tiles = TileGenerator->GetTileItemsOfCurrentPhase();
  tiles.insert(tiles.end(), HeldTiles().begin(), HeldTiles().end());  // which may return to the board
  camera_.SetCamera(tiles, TileGenerator->TileHolder());
  FitCamera();
  co_await NextFrame();
  // The slots depend on the ratio that SetCamera has just worked out. Only then can tiles already
  // in the tray, as in a restored level, be put on them.
  TileCollectionArea->SetPositions(camera_.Ratio(), CalculateWidthHeight().x);
  for (std::size_t i = 0; i < tray_.Tiles().size(); i++) {
    tray_.Tiles()[i]->Place().SetPosition(TileCollectionArea->GetCollectionPosition(i));
  }
}

// Runs before the first layout, after the board is measured, and whenever OnStep sees that the
// shape of the screen has changed. The event comes last, when the new size is in force.
void GameplayScene::FitCamera() {
  camera_.FitScreen();
  GameView->Initialize();
  EventBus<UIEvents::CameraSizeChanged>::Raise({});
}

void GameplayScene::DealFaces() {
  // A set that was chosen may have come since the last level.
  const std::shared_ptr<const TileData> set = PlayedGame().TileData.Shared();
  std::vector<ChosenFace> faces;
  if (level_.IsRestored) {
    // A restored board must show the faces it was left with; a new deal would no longer fit the
    // tiles in the tray.
    faces = ReadLevelFaces(SavedBoard(), *set);
  } else {
    // The difficulty result counts only if it comes with a chapter; otherwise the level is dealt
    // with 0, which changes nothing in the number of faces.
    const auto difficulty = PlayedGame().UserEntity->GetDynamicDifficultyResult();
    faces = DealLevelFaces(**CurrentLevelData, *set, SavedBoard(), difficulty.Chapter ? difficulty.Result : 0,
                           rulesRandom_);
  }
  ShowFaces(tilesInPlay_, faces, *set);
  // Tiles in the tray are no longer in `tilesInPlay_`, so they need a call of their own.
  ShowFaces(HeldTiles(), faces, *set);
}

void GameplayScene::InitializeTray(bool isNextPhase, const GameplayEvents::LevelInitialized& initialized) {
  TileCollectionArea->Initialize(CalculateWidthHeight().x, isNextPhase, level_.IsDailyChallenge, level_.IsRestored);
  TileCollectionArea->InitializePlusOne(initialized);
  if (!level_.IsRestored) {
    TileCollectionArea->SetPlusOne(false);
  } else if (SavedBoard().HasExtraSlot && !IsPlusOneActive()) {
    // Only noted here. The slot itself is opened when the last tile has come in.
    plusOneActive_ = true;  // the game was closed in between
  }
}

// It comes in.

LevelScenery GameplayScene::Scenery() const {
  std::vector<TileList> layers;
  for (std::int32_t i = 1; i <= TileGenerator->GetLayerCount(); i++) {
    const TileList* tiles = TileGenerator->GetTileItemsOfLayer(i);
    // A layer without tiles still gets an empty list, so that place i - 1 remains layer i.
    layers.push_back(tiles ? *tiles : TileList());
  }
  return {GameplayTopView, GameplayBottomView, TileCollectionArea, layers, HeldTiles()};
}

void GameplayScene::OnEvent(GameplayEvents::TileInitAnimationComplete) {
  // With three tiles the count goes 2, 1, 0, and only the third event starts the play. The check
  // for 0 comes first so that a stray event can't push the count below it.
  if (initializationAnimations_ == 0 || --initializationAnimations_ > 0 || *IsStarted) return;
  if (plusOneActive_) ProcessPlusOne();
  SetIsStarted().Under(board_.Get());
}

/// By the next frame, the tiles know what covers them.
Task<> GameplayScene::SetIsStarted() {
  co_await NextFrame();
  *IsStarted = true;
  PhaseStart();
}

void GameplayScene::PhaseStart() {
  // Matches the block that Initialize set up with the same priority.
  GiveInputBack(InputBlock::Prioritized);
  BeginPlay().Under(board_.Get());

  // Lessons and the fever display belong to the start of the level, not to each of its phases.
  if ((*CurrentLevelData)->CurrentPhase != 1) return;
  if (intro_ && !level_.IsRestored) {  // who has taken tiles knows how it is done
    GameplayTutorialController::ProcessTutorial(PlayedGame(), *CombinedPopupManager::GetInstance());
  } else {
    TileCollectionArea->AnimateFeverScoreParent(true, FeverType::Balloon);
  }
}

/// None if the level has none, or the player has had it.
static std::shared_ptr<const GiftModel> GiftOf(const LevelInPlay& level) {
  const auto gifts = Remote<VeskLevelGiftConfig>();
  const std::int32_t number = (*GameSceneController::CurrentLevelData)->LevelData->Level;
  if (!gifts || level.IsDailyChallenge ||
      std::ranges::count(PlayedGame().RewardMechanicEntity->ClaimedLevelGifts, number))
    return nullptr;
  for (const GiftModel& gift : gifts->GiftList) {
    if (gift.Level != number) continue;
    // The pointer shares ownership of the whole list, so the gift stays valid while the popup
    // holds it, even if a new configuration arrives.
    if (gift.Coins() > 0) return {gifts, &gift};
    LogManager::LogWarning("The gift for level ", number,
                           " is passed over: it has no coins, and can give nothing else.");
  }
  return nullptr;
}

Task<> GameplayScene::BeginPlay() {
  if (const auto gift = GiftOf(level_)) {
    InputBlock block;
    co_await Seconds(0.8);  // first the player sees which tiles are covered, and his boosters
    // Released before the popup opens, so that the popup can be tapped.
    block.Release();
    CombinedPopupManager::GetInstance()->ShowLevelGift(gift);
  }
  if (!level_.IsRestored) co_return;
  // The board may have been left with a full tray; nothing else would end it.
  co_await Until([] { return !PopupManager::IsAnyPopupActive(); });
  // Normally a result is checked after a tile is taken, but here the player may have no tap left
  // that could lead to it.
  if (tray_.IsFull()) ProcessLevelFail(ResultType::CapacityExceed);
}

// The player takes tiles.

void GameplayScene::OnStep() {
  // Stands before the check for a result, so the view also follows the window while the level
  // ends.
  if (isInitialized_ && !camera_.IsFitted()) FitCamera();
  if (processingLevelResult_ || !isInitialized_) return;
  CountPlayTime();
  // The unlimited extra slot can begin in the middle of a level. It is opened at most once, since
  // IsExtraSlotDue is false as soon as the slot is active, and waits for popups to close.
  if (*IsStarted && IsExtraSlotDue() && !PopupManager::IsAnyPopupActive()) {
    plusOneActive_ = true;
    ProcessPlusOne();
    SaveState();
  }
  CollectNextTap();
  banner_.BannerUpdate(*IsStarted);
  const auto status = *Game::GameStatus;
  const bool isPaused = status == Game::State::NON_INITIALIZED || status == Game::State::GAMEPLAY_PAUSED;
  // A finger that is down when the game pauses must not leave its tile pressed.
  if (isPaused && MorvelBase::IsGameplay()) taps_.ReleasePressedTiles();
}

// Each finger is followed by its id: a release counts only for the tile that this finger holds.
// With no tile left, TouchTile does nothing, but `taps_` still hears of the release.
void GameplayScene::GamePlayInput(Vec2 position, Touch touch, int touchId) {
  TileItem* tile = QuadTreeManager::FindTile(position);
  // Another one may have come to lie under the finger since it came down. Nobody has pressed that one.
  if (touch == Touch::Release && !taps_.IsHeldBy(touchId, tile)) tile = nullptr;
  TouchTile(tile, touch);
  taps_.Touch(tile, touch, touchId);
}

void GameplayScene::GamePlayInput(Vec2 position, Touch touch) { TouchTile(QuadTreeManager::FindTile(position), touch); }

void GameplayScene::TouchTile(TileItem* tile, Touch touch) {
  if (!tile) return;
  KillCollectionAreaAnim();
  // Anything but a press is taken as a release.
  touch == Touch::Press ? tile->OnClick(ClickType::LEFT) : tile->OnClickRelease(ClickType::LEFT);
}

void GameplayScene::KillCollectionAreaAnim() { TileCollectionArea->KillCollectionAreaAnim(); }

void GameplayScene::OnEvent(SceneLevelCreatorEvents::ClickActionTileItem e) {
  // Tiles already taken or still covered are ignored here, and CollectNextTap checks the cover
  // once more, since it may change while the tap waits.
  if (e.ClickType != ClickType::LEFT || !e.TileItem || e.TileItem->IsCollected || e.TileItem->IsLocked) return;
  if (LevelPreFail()) return e.TileItem->CancelCollect();
  PlaySound(Sounds::TileSelect);
  PlayHaptic(Haptic::TileSelect);
  // The tile isn't collected yet. It waits its turn in CollectNextTap, so quick taps keep their
  // order.
  taps_.Add(*e.TileItem);
  // Runs once a level, as the flag outlives a change of phase. A daily challenge sets the flag
  // too, but leaves the streak alone.
  if (!std::exchange(level_.IsFirstMoveDone, true) && !level_.IsDailyChallenge) LoseStreak();
}

/// One tap a frame. In a full tray it waits until the three that will make room are together, and during a shuffle
/// until the tile has its new place, where others may lie on it. Only those that take all that is left go at once: the
/// player has won with them, and may close the game.
void GameplayScene::CollectNextTap() {
  if (!taps_.IsAnyWaiting() || *IsShuffling) return;
  // With three tiles in play and three taps waiting, the comparisons are 3 >= 3, 2 >= 2 and 1 >=
  // 1, so the calls below take all of them in one frame.
  const bool isAllTapped = taps_.WaitingCount() >= tilesInPlay_.size();
  // A full tray with no room coming doesn't wait: the tile goes on to ProcessTileCollection, which
  // refuses it.
  if (!isAllTapped && tray_.IsFull() && tray_.IsRoomComing()) return;
  const Ref<TileItem> tile = taps_.TakeNext();
  if (tile) tile->IsLocked ? tile->CancelCollect() : ProcessTileCollection(*tile, {});
  if (isAllTapped) CollectNextTap();
}

// The order matters: room is made, the tile enters the tray, and only then is a triple looked for,
// because FindTriple expects the new face to be there already. Saving and the check of the result
// follow from what was found.
void GameplayScene::ProcessTileCollection(TileItem& tile, const Collection& how) {
  // A hint may add its tiles to a full tray, since they are to clear with their partners.
  if (!how.Hint && LevelPreFail()) return tile.ClickReleasedOutside();
  // Tiles that will go in threes take no room any more.
  const bool hasRoomMade = tray_.MakeRoom();
  CollectItem(tile, how);
  if (hasRoomMade) tray_.SetHeldTilePositions(Tray::Wait::No);

  const bool makesTriple = CheckForMatch(tile);
  // Runs after CheckForMatch, so that a tile marked for matching by then is not kept as a move to
  // undo.
  if (how.SetLastMove && !tile.PreMatching) {
    lastMoves_.Add({tile, tile.TileSortingOrder});
  }
  // A triple is not saved here. FinishTriple saves and checks the result when the three are gone.
  if (makesTriple) {
    ++level_.MatchProgress;
  } else {
    if (!how.Hint) SaveState();  // with a half of it, the tray may be full
    if (how.CheckGameResult && GetResult() != ResultType::None) CheckGameResultWhenLanded().Under(board_.Get());
  }
  SendBoosterUsability();
  // The board counts as empty as soon as its last tile is taken, so the win is booked now, while
  // ProcessLevelWin waits for the triple to clear.
  if (GetResult() == ResultType::Win && IsLastPhase()) BookWin();
}

void GameplayScene::CollectItem(TileItem& tile, const Collection& how) {
  if (!tile.Collectable) return;
  ++level_.CollectedTileCount;
  ++level_.CollectedTileCountAfterLastMatch;
  tile.CollectItem({.CollectCount = level_.CollectedTileCount,
                    .Hint = how.Hint,
                    .Match = how.Hint || std::ranges::count(tray_.ItemIds(), tile.ItemId()) > 1,
                    .CheckTutorial = how.CheckTutorial});
  std::erase(tilesInPlay_, Ref(tile));
  tray_.Insert(tile, how.Hint);
  // Takes the tile off the board but not out of the scene, for it still has to be seen flying.
  // GetResult no longer finds it; FinishTriple removes the object later.
  TileGenerator->RemoveTileObject(tile, TileGenerator::Leave::Board);
}

void GameplayScene::SendBoosterUsability() {
  EventBus<GameplayEvents::CheckBoosterUsability>::Raise(
      {.LastMoveAvailable = TryPeekValidLastMove().has_value(), .HeldTiles = std::make_shared<TileList>(HeldTiles())});
}

// Three alike.

bool GameplayScene::CheckForMatch(TileItem& tile) {
  const std::optional<Triple> found = FindTriple(tray_.ItemIds(), tile.ItemId());
  if (!found) return false;
  // If two tiles of face 5 clear with a joker, a third 5 is left without partners, and the spare
  // removes it. This must come before IsBoardEmptied, as the spare may be the last tile on the
  // board.
  if (found->Spare) RemoveTileWithIdByPriority(*found->Spare);
  level_.CollectedTileCountAfterLastMatch = 0;
  SendTilesMatched({.FirstIndex = std::int32_t(found->Places[0])});
  const Tray::ThreeTiles triple = tray_.MarkTriple(found->Places);
  const bool isLast = IsBoardEmptied();
  if (isLast) BlockInput();
  // FinishTriple is called back when the tiles have gone, not from here, so the steps after this
  // line run before it.
  tray_.ClearTriple(triple, tile, isLast, [this](const Tray::ThreeTiles& gone) { FinishTriple(gone); });
  return true;
}

void GameplayScene::SendTilesMatched(GameplayEvents::TilesMatched e) {
  e.Phase = (*CurrentLevelData)->CurrentPhase;
  e.PlayOn1CountLevel = level_.PlayOnCount;
  e.BoosterUseCounts = CopyBoosterUseCounts(level_);
  e.Progression = level_.ProgressPercentage();
  e.GameplayScene = this;
  EventBus<GameplayEvents::TilesMatched>::Raise(e);
}

/// A joker took the place of a tile that now has no partners. The easiest to reach goes.
void GameplayScene::RemoveTileWithIdByPriority(std::int32_t id) {
  // Id 0, the joker, asks for a tile of any face.
  const TileList tiles = TileGenerator->GetSortedTilesOfPhase(id);
  if (tiles.empty()) return;
  const Ref<TileItem> tile = tiles.front();
  tile->SetCollected();
  // Taken out of the quad tree at once, so that no finger finds it while it animates.
  tile->RemoveFromQuads();
  std::erase(tilesInPlay_, tile);
  TileGenerator->RemoveTileObject(*tile, TileGenerator::Leave::Board);
  tile->PriorityRemovalAnimation([self = Ref(this), board = board_.Get(), tile] {
    // The level may have been left or replaced during the animation; then the tile is no longer
    // this callback's business.
    if (self && tile && !board.IsCancelled()) self->TileGenerator->RemoveTileObject(*tile);
  });
}

void GameplayScene::FinishTriple(const Tray::ThreeTiles& triple) {
  PlayHaptic(Haptic::TileMatch);
  PlaySound(Sounds::TileMatch);
  SendBoosterUsability();
  // By now the three are out of the tray, so the saved board doesn't hold a half-cleared triple.
  // After the last triple SaveState does nothing, as no tile is in play.
  SaveState();
  for (const Ref<TileItem>& tile : triple) TileGenerator->RemoveTileObject(*tile);
  CheckGameResult();
}

void GameplayScene::OnEvent(GameplayEvents::SetMatchParticle e) {
  ShowMatchParticle(e.Position, e.Delay).Under(board_.Get());
}

Task<> GameplayScene::ShowMatchParticle(Vec3 position, float delay) {
  if (delay > 0) co_await Seconds(delay);
  Object& pop = Instantiate(TileMatchParticle->Owner(), nullptr, position);
  pop.Get<SkeletonView>()->OnCompleted([&pop] { pop.Destroy(); }, &pop);
}

// How the level stands.

bool GameplayScene::IsPlusOneActive() const { return TileCollectionArea->IsPlusOneActive(); }

// The order of the checks matters: an empty board wins even if the tray is full. Out of moves is
// told only when no shuffle runs, at least one tile lies still and none can be taken.
ResultType GameplayScene::GetResult() const {
  const TileList tiles = TileGenerator->GetTileItemsOfCurrentPhase();
  if (tiles.empty()) return ResultType::Win;
  if (LevelPreFail()) return ResultType::CapacityExceed;
  // Tiles on their way say nothing yet about who can be taken.
  const bool canTell = !*IsShuffling && std::ranges::any_of(tiles, [](const Ref<TileItem>& tile) {
    return !tile->AnimationHolder->Animating;
  });
  const bool canMove = std::ranges::any_of(
      tiles, [](const Ref<TileItem>& tile) { return !tile->IsLocked && !tile->IsCollected && tile->Collectable; });
  return canTell && !canMove ? ResultType::OutOfMoves : ResultType::None;
}

/// Whatever is on its way when the level ends is seen to arrive.
Task<> GameplayScene::CheckGameResultWhenLanded() {
  BlockInput();
  co_await Until([this] { return !tray_.IsAnyOnItsWay(); });
  // The result is asked for again, since it may have changed during the wait. If the level does
  // end, its popup or scene change finds the input still blocked.
  if (!CheckGameResult()) GiveInputBack();
}

// True means that the level is ending, or its end is already handled, so a caller must not give
// input back. That holds too where the end is put off: for a hint until its callback, for flying
// tiles until they land, and for clearing triples until FinishTriple asks again.
bool GameplayScene::CheckGameResult() {
  if (processingLevelResult_) return true;
  const ResultType result = GetResult();
  if (result == ResultType::None) return false;
  if (hintAnimationActive_) {
    GameplayBoosterMethods->SetCallback([this] { CheckGameResult(); });
  } else if (result != ResultType::Win) {
    if (tray_.IsAnyOnItsWay()) {
      CheckGameResultWhenLanded().Under(board_.Get());
    } else {
      ProcessLevelFail(result);
    }
  } else if (!IsLastPhase()) {
    AdvancePhase();
  } else if (!tray_.IsAnyClearing()) {
    ProcessLevelWin();
  }
  return true;
}

bool GameplayScene::IsLastPhase() const {
  return (*CurrentLevelData)->CurrentPhase >= (*CurrentLevelData)->GetTotalPhaseCount();
}

void GameplayScene::AdvancePhase() {
  EventBus<FirebaseEvents::LevelWin>::Raise({.BoosterUseCounts = CopyBoosterUseCounts(level_)});
  // Stays set until Initialize has the next board ready, so that OnStep and SaveState leave the
  // half-built one alone.
  processingLevelResult_ = true;
  (*CurrentLevelData)->CurrentPhase++;
  Initialize({.IsNextPhase = true});
}

GameplayStateEntity::StateEntity& GameplayScene::SavedBoard() const {
  // The qualified name reaches the free function; without it, the member would be found. Daily
  // challenges and ordinary levels are asked for separately.
  return quillon::SavedBoard(level_.IsDailyChallenge);
}

/// For a player who leaves. While the last triples clear, the board stays kept as it was before the last tap.
void GameplayScene::SaveState() {
  if (!VeskLevelConfig::GetLevelConfig()->SaveEnabled || processingLevelResult_ || !*CurrentLevelData) return;
  if (tilesInPlay_.empty()) return;
  // The first lesson puts tiles into the tray itself. A player who leaves it hears it again, from the start.
  const TutorialController* lessons = TutorialController::Instance();
  if (lessons && lessons->IsRunning(TutorialStep::FirstLevel)) return;
  GameplayStateEntity::StateEntity& saved = SavedBoard();
  TileCollectionArea->KeepFeverScores(saved);
  saved.SetLevelState(DescribeBoard(**CurrentLevelData, tilesInPlay_), DescribeTray(HeldTiles()),
                      DescribeMoves(lastMoves_), level_.PlayOnCount, IsPlusOneActive());
}

// Boosters: what is allowed, and what it costs. `GameplayBoosterMethods` moves the tiles.

void GameplayScene::OnEvent(GameplayEvents::GameplayBoosterUsed e) {
  if (!*IsStarted) return;  // another finger has tapped the way home
  // These two put tiles back from the tray, so they wait until those lie still. The others start
  // at once.
  if (e.GameplayBoosterType == GameplayBoosterType::Undo || e.GameplayBoosterType == GameplayBoosterType::Revert) {
    ReturnWhenLanded(e).Under(board_.Get());
  } else {
    UseBooster(e);
  }
}

/// A tile that is to go back may still be on its way, or wait for room in the tray.
Task<> GameplayScene::ReturnWhenLanded(GameplayEvents::GameplayBoosterUsed e) {
  auto isMoving = [](const Ref<TileItem>& tile) { return tile->AnimationHolder->Animating || tile->Collecting; };
  auto isOnItsWay = [this, isMoving, type = e.GameplayBoosterType] {
    if (processingLevelResult_) return false;  // its popup gives input back, and must not find it held
    // A tap that still waits would become the newest move, so the queue has to run dry before a
    // tile goes back.
    if (taps_.IsAnyWaiting()) return true;
    if (type == GameplayBoosterType::Revert) return tray_.IsAnyClearing() || std::ranges::any_of(HeldTiles(), isMoving);
    // Read anew on every check, because the last move can change during the wait.
    const std::optional<LastMove> move = TryPeekValidLastMove();
    return move && isMoving(move->Tile);
  };
  if (GetResult() != ResultType::None) co_return;
  InputBlock block(InputBlock::Prioritized);
  co_await Until([isOnItsWay] { return !isOnItsWay(); });
  block.Release();
  // Asked a second time, as a tile that landed meanwhile may have ended the level.
  if (GetResult() == ResultType::None) co_return UseBooster(e);
  // That tile has ended the level, and it is the end that gives input back.
  BlockInput();
}

void GameplayScene::UseBooster(const GameplayEvents::GameplayBoosterUsed& e) {
  const GameplayBoosterType type = e.GameplayBoosterType;
  const std::optional<LastMove> move = TryPeekValidLastMove();
  // Refused before anything is counted or paid. It also makes sure that an undo further down has a
  // move to read.
  if (LevelPreFail() || (type == GameplayBoosterType::Undo && !move)) return;
  if (type == GameplayBoosterType::Revert && HeldTiles().empty()) return;
  // A booster given to play on counts as a play-on, not as a booster used, and takes nothing from
  // the player's stock.
  if (e.FailPlayOn) {
    SetCurrentPlayOnPrice();
  } else {
    level_.BoosterUseCounts[type]++;
  }

  auto tiles = std::make_shared<TileList>();
  std::optional<quillon::GameplayBoosterMethods::RetrievedHintTileData> hint;
  if (type == GameplayBoosterType::Undo) *tiles = {move->Tile};
  if (type == GameplayBoosterType::Shuffle) *tiles = tilesInPlay_;
  if (type == GameplayBoosterType::Hint) {
    // Looked up before the stock is touched, so that a hint without tiles to show takes none.
    hint = GameplayBoosterMethods->GetHintTiles();
    if (!hint) return;
    *tiles = hint->Matches;
    tiles->insert(tiles->begin(), hint->SelectedTile);
  }
  // Takes one from the stock. If that fails, no tile has moved yet.
  if (!e.FailPlayOn && !PlayedGame().BoosterEntity->ChangeGameplayBooster(type, -1, {})) {
    return LogManager::Log("Cannot use gameplay booster.");
  }
  taps_.ReleasePressedTiles();
  EventBus<GameplayEvents::SetBoosterAnimationSorting>::Raise({.Type = type, .EffectedTiles = tiles});
  if (type == GameplayBoosterType::Undo) GameplayBoosterMethods->UndoAnimate();
  if (type == GameplayBoosterType::Revert) GameplayBoosterMethods->RevertAnimate();
  if (type == GameplayBoosterType::Shuffle) GameplayBoosterMethods->ShuffleAnimate();
  // This one moves no tiles of the board, so it is complete at once and can be saved here.
  if (type == GameplayBoosterType::PlusOne) {
    ProcessPlusOne();
    SaveState();
  }
  if (hint) {
    // Holds back the result in CheckGameResult until the event that ends the hint's sorting clears
    // it.
    hintAnimationActive_ = true;
    GameplayBoosterMethods->HintAnimate(*hint);
  }
  GameplayBoosterMethods->SetAnimationSize(TileGenerator->Ratio);
}

void GameplayScene::OnEvent(GameplayEvents::SetBoosterAnimationSorting e) {
  if (e.End && e.Type == GameplayBoosterType::Hint) hintAnimationActive_ = false;
}

void GameplayScene::OnEvent(GameplayEvents::ShuffleCompleted) {
  // Several animations may report; only the one that brings the count to 0 ends the shuffle, and
  // with it the pause in CollectNextTap.
  if (--shuffleAnimationCount_ > 0 || !*IsShuffling) return;
  *IsShuffling = false;
  // Nobody was told about the tiles that kept their places.
  for (const Ref<TileItem>& tile : tilesInPlay_) tile->UpdateTileStatus();
}

bool GameplayScene::IsExtraSlotDue() const { return !IsPlusOneActive() && IsPlusOneUnlimited(); }

void GameplayScene::ProcessPlusOne() {
  PlaySound(Sounds::PlusOne);
  PlayHaptic(Haptic::PreBoosterUse);
  TileCollectionArea->SetPlusOne(true);
  TileCollectionArea->ResetArea(false);
  // Comes last, so that the places are laid out with the new slot counted in.
  TileCollectionArea->SetTileCollectionPositions();
}

// The reverse of what CollectItem does to the counts and to `tilesInPlay_`. The tray and the
// generator are not changed here.
void GameplayScene::UnCollectedItem(TileItem& tile) {
  --level_.CollectedTileCount;
  --level_.CollectedTileCountAfterLastMatch;
  tilesInPlay_.push_back(tile);
}

// The level is won.

/// With the last tile taken, whatever becomes of the game while it still flies.
void GameplayScene::BookWin() {
  // Called when the last tile is taken and again by ProcessLevelWin, yet booked once. ResetScene
  // clears the flag for the next board.
  if (std::exchange(isWinBooked_, true)) return;
  dailyWin_ = {.ReturnsHome = true};
  if (level_.IsDailyChallenge) {
    dailyWin_ = ProcessDailyChallengeLevelWin(level_);
  } else {
    ProcessNormalLevelWin(level_, *TileCollectionArea);
  }
  SavedBoard().ClearState();
  // Stored at once, after the board is cleared, so that closing the game now keeps the win and
  // doesn't bring back the finished board.
  PlayedGame().SaveManager->StoreNow();
}

/// The last three have cleared.
Task<> GameplayScene::ProcessLevelWin() {
  processingLevelResult_ = true;
  // Usually booked already; this serves a win that comes without a last tile, such as the
  // developers' short cut.
  BookWin();
  co_await NextFrame();
  ProcessLevelWinAnimation(dailyWin_);
}

Task<> GameplayScene::ProcessLevelWinAnimation(DailyChallengeWin daily) {
  BlockInput();
  EventBus<SDKEvents::ShowInterstitial>::Raise({.DelayMs = 800, .TriggerType = InterstitialTriggerType::LevelPass});
  *IsStarted = false;
  co_await QuitAnimation(Scenery());

  bool isCalendarShown = false;
  if (level_.IsDailyChallenge && IsCalendarOn()) {
    GiveInputBack();
    banner_.HideBanner();
    isCalendarShown = ShowCalendar(daily.IsFirst);
  }
  // The scene stays only if the calendar is shown and the daily win doesn't lead home. An ordinary
  // win always leaves.
  if (!isCalendarShown || daily.ReturnsHome) {
    CombinedSceneController::Instance()->SwitchToMeta(level_.IsDailyChallenge ? GameScreenType::Main
                                                                              : GameScreenType::LevelWin);
  }
  TileCollectionArea->ResetArea(false);
  TileCollectionArea->SetPlusOne(false);
}

// It is lost, or given up.

void GameplayScene::ProcessLevelFail(ResultType type) {
  // The loss counts as untold until SendFailEvent reports it or the player plays on.
  processingLevelResult_ = isLossUntold_ = true;
  // Taps that still wait are given back, for no further tile is collected.
  taps_.HandBack();
  taps_.ReleasePressedTiles();
  const Ref game = Game::Instance();
  if (level_.IsDailyChallenge) {
    game->UserEntity->DailyChallengeEntity.SetLastTryDailyChallengeDay();
  } else {
    LoseStreak();
    game->RewardMechanicController->SetLevelLost(true);
  }
  BlockInput();
  if (type == ResultType::CapacityExceed) TileCollectionArea->ShowFull();
  CombinedPopupManager::GetInstance()->OpenGameResultPopup(DescribeResult(type, level_, FireworkScore()));
  // Copied before it is cleared: a player who leaves now finds no board to return to, while
  // TakeBackLoss can still restore it for one who plays on.
  lostBoard_ = SavedBoard().DeepCopy();
  SavedBoard().ClearState();
}

void GameplayScene::OnEvent(GameplayEvents::PlayOn e) { PlayOnRoutine(e.Rewarded).Under(board_.Get()); }

Task<> GameplayScene::PlayOnRoutine(bool rewarded) {
  if (rewarded) co_await Seconds(0.2f);
  // Has to come before SaveState, which does nothing while a result is being handled.
  TakeBackLoss();
  SetCurrentPlayOnPrice();
  GameplayBoosterMethods->PlayOn();
  SaveState();
}

void GameplayScene::TakeBackLoss() {
  const Game& game = PlayedGame();
  game.GameplayStateEntity->RestoreState(lostBoard_, level_.IsDailyChallenge);
  game.UserEntity->ResetLevelResult();
  if (!level_.IsDailyChallenge) game.RewardMechanicController->SetLevelLost(false);
  processingLevelResult_ = isLossUntold_ = false;
}

/// The level goes on; the next time costs more.
void GameplayScene::SetCurrentPlayOnPrice() {
  processingLevelResult_ = false;
  ++level_.PlayOnCount;
}

Task<> GameplayScene::ProcessLevelFailAnimation(ExtraSlot extraSlot) {
  BlockInput();
  taps_.HandBack();
  *IsStarted = false;
  co_await QuitAnimation(Scenery());
  // The caller decides whether the extra slot closes with the level. It does so only after the
  // board has gone out of view.
  if (extraSlot == ExtraSlot::Closes) TileCollectionArea->SetPlusOne(false);
  CombinedSceneController::Instance()->SwitchToMeta(GameScreenType::Main);
  EventBus<SoundEvents::MusicSettings>::Raise({.SkipSave = true, .WaitForScene = SceneName::MetaScene});
}

std::string GameplayScene::FireworkScore() const {
  return TileCollectionArea->GetCurrentFeverScore(FeverType::Firework);
}
void GameplayScene::SendFailEvent() {
  // One loss is reported once, whether the pause or another caller comes first.
  if (std::exchange(isLossUntold_, false)) quillon::SendFailEvent(level_, FireworkScore());
}
void GameplayScene::OnPause(bool isPaused) {
  // A paused game may never be resumed, so a loss not yet reported is sent now.
  if (isPaused) SendFailEvent();
}
void GameplayScene::SendQuitEvent() const { quillon::SendQuitEvent(level_, FireworkScore()); }

void GameplayScene::OnEvent(GameplayEvents::ResetGameplay) {
  *IsStarted = false;
  isInitialized_ = false;
  ResetScene(/*resetData=*/true, /*phaseChange=*/false, /*restart=*/false);
}

// Another level, or the same once more.

void GameplayScene::OnEvent(GameplayEvents::NextLevel) {
  if (!*CurrentLevelData) return LogManager::LogWarning("Couldn't load next level. Current level data is null.");
  // Read before the data is dropped below. Empty data tells DataLoadedDelayed that a level has
  // still to be started.
  const std::int32_t level = (*CurrentLevelData)->LevelData->Level;
  *CurrentLevelData = nullptr;
  LoadLevel(level + 1, level_, /*nextLevel=*/true, /*restart=*/false);
}

void GameplayScene::OnEvent(GameplayEvents::RestartLevel) {
  if (!*CurrentLevelData) return LogManager::LogWarning("Couldn't restart level. Current level data is null.");
  const std::int32_t level = (*CurrentLevelData)->LevelData->Level;
  *CurrentLevelData = nullptr;
  LoadLevel(level, level_, /*nextLevel=*/false, /*restart=*/true);
  TileCollectionArea->SetPlusOne(false);
  // Starts the level right away. When the loaded data is announced later, DataLoadedDelayed finds
  // the level set and doesn't begin it a second time.
  EventBus<GameplayEvents::InitializeGameplay>::Raise(
      {.Restart = true, .IsDailyChallenge = level_.IsDailyChallenge, .EFeatureID = FeatureID::None});
}

void GameplayScene::OnEvent(CommonEvents::DataLoaded e) {
  const bool isForBoard = e.NextLevel || e.Continue || e.Restart || !MorvelBase::WaitingScene();
  // Data meant for the meta scene, or loaded while another scene is awaited, doesn't touch the
  // board unless it is for a next, continued or restarted level.
  if (!e.Meta && isForBoard) DataLoadedDelayed(e);
}

Task<> GameplayScene::DataLoadedDelayed(CommonEvents::DataLoaded e) {
  co_await NextFrame();
  // The scene may have been destroyed during the frame of waiting, and its members must not be
  // used then.
  if (IsObjectDestroyed()) co_return;
  TileCollectionArea->ResetArea(false);
  TileCollectionArea->SetPlusOne(false);
  TileCollectionArea->SetTileCollectionPositions();
  if (e.NextLevel) {
    GiveInputBack();
    // The next level isn't started here; a popup is asked for first.
    EventBus<MetaEvents::OpenLevelStartPopup>::Raise({.NextLevel = true});
  } else if (!*CurrentLevelData) {
    Initialize({.Restart = e.Restart});
  }
}

// Lessons, and the developers' short cuts.

void GameplayScene::OnEvent(CommonEvents::InitializeTutorial e) {
  GameplayTutorialController::InitializeTutorial(e.StepData, *this);
}

void GameplayScene::CollectStep100Tiles() {
  // A copy, so the iterator `second` stays valid while the first tile leaves the generator's
  // lists.
  const TileList tiles = TileGenerator->GetSortedTilesOfPhase(0);
  if (tiles.empty()) return;
  const Ref<TileItem> first = tiles.front();
  const std::int32_t face = first->ItemId();
  const auto second =
      std::find_if(tiles.begin() + 1, tiles.end(), [&](const Ref<TileItem>& tile) { return tile->ItemId() == face; });
  // As a hint the tiles pass a full tray and aren't saved, and they leave no move to undo. Two
  // alike then lie in the tray, and the third is left to the player.
  const Collection how{.CheckGameResult = false, .SetLastMove = false, .Hint = true, .CheckTutorial = false};
  ProcessTileCollection(*first, how);
  if (second != tiles.end()) ProcessTileCollection(**second, how);
}

void GameplayScene::OnEvent(DebugEvents::WinCurrentLevel) {
  if (!*CurrentLevelData) return;
  ProcessLevelWin();
  SendTilesMatched({.Sr = true});
}

void GameplayScene::OnEvent(DebugEvents::LoseCurrentLevel) {
  if (*CurrentLevelData) ProcessLevelFail(ResultType::CapacityExceed);
}

}  // namespace quillon
