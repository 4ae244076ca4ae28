#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/assets/TileData.h"
#include "data/records/GameplayStateEntity.h"
#include "engine/core/Random.h"
#include "engine/system/HearsPause.h"
#include "events/DebugEvents.h"
#include "events/SceneLevelCreatorEvents.h"
#include "events/ShopEvents.h"
#include "events/kinds/BoosterTypes.h"
#include "events/kinds/FeatureID.h"
#include "events/kinds/ResultType.h"
#include "framework/widgets/IGameplayInput.h"
#include "gameplay/board/GameSceneController.h"
#include "gameplay/level/LastMoves.h"
#include "gameplay/level/LevelInPlay.h"
#include "gameplay/level/LevelWin.h"
#include "gameplay/scene/BoardCamera.h"
#include "gameplay/scene/LevelBanner.h"
#include "gameplay/scene/Taps.h"
#include "gameplay/scene/Tray.h"

namespace quillon {

class Game;
class GameplayBottomView;
class GameplayBoosterMethods;
class GameplayCollectionArea;
class GameplayTopView;
class SkeletonView;
class TweenSequenceController;
struct LevelScenery;

/// A level, from the first sight of it to the way home: it is laid out and comes in, the player takes tiles, three
/// alike clear, and it is won, lost or left. The functions stand in this order.
///
/// What may be taken and what follows from it is told by `gameplay/rules`; the scene adds time, touch and beauty. A tap
/// counts at once, even while the tiles before it still fly.
class GameplayScene : public GameSceneController,
                      public IGameplayInput,
                      public HearsPause,
                      public IEventReceiver<GameplayEvents::InitializeGameplay>,
                      public IEventReceiver<GameplayEvents::ResetGameplay>,
                      public IEventReceiver<GameplayEvents::NextLevel>,
                      public IEventReceiver<GameplayEvents::RestartLevel>,
                      public IEventReceiver<CommonEvents::DataLoaded>,
                      public IEventReceiver<CommonEvents::InitializeTutorial>,
                      public IEventReceiver<GameplayEvents::TileInitAnimationComplete>,
                      public IEventReceiver<SceneLevelCreatorEvents::ClickActionTileItem>,
                      public IEventReceiver<GameplayEvents::GameplayBoosterUsed>,
                      public IEventReceiver<GameplayEvents::SetBoosterAnimationSorting>,
                      public IEventReceiver<GameplayEvents::ShuffleCompleted>,
                      public IEventReceiver<GameplayEvents::PlayOn>,
                      public IEventReceiver<GameplayEvents::SaveGameplay>,
                      public IEventReceiver<GameplayEvents::SetMatchParticle>,
                      public IEventReceiver<DebugEvents::WinCurrentLevel>,
                      public IEventReceiver<DebugEvents::LoseCurrentLevel> {
 public:
  static GameplayScene* Instance() { return instance_->Get(); }
  /// The tiles have appeared, and the level isn't over yet.
  static inline ClassState<bool> IsStarted;
  /// Tiles change places; who covers whom is only known again afterwards.
  static inline ClassState<bool> IsShuffling;

  Ref<quillon::GameplayTopView> GameplayTopView;
  Ref<quillon::GameplayBottomView> GameplayBottomView;
  Ref<TweenSequenceController> SequenceController;
  Ref<GameplayCollectionArea> TileCollectionArea;
  Ref<quillon::GameplayBoosterMethods> GameplayBoosterMethods;
  Ref<SkeletonView> TileMatchParticle;  ///< a template: a triple's pop for anywhere but the tray, which has its own
  /// How many seconds a layer takes to appear: the lowest at 0, the tenth and all above it at 1.
  std::vector<float> InitialTileAnimCurve{0.16f, 0.1f};
  using Members = Fields<GameSceneController::Members, Field<&GameplayScene::GameplayTopView>,
                         Field<&GameplayScene::GameplayBottomView>, Field<&GameplayScene::SequenceController>,
                         Field<&GameplayScene::TileCollectionArea>, Field<&GameplayScene::GameplayBoosterMethods>,
                         Field<&GameplayScene::TileMatchParticle>, Field<&GameplayScene::InitialTileAnimCurve>>;

  // How the level stands.
  /// From 0 to 1.
  float ProgressPercentage() const { return level_.ProgressPercentage(); }
  bool ProcessingLevelResult() const { return processingLevelResult_; }
  /// The tray is full, and nothing in it is about to go.
  bool LevelPreFail() const { return tray_.IsFullForGood(); }
  /// The last three are in the tray, or gone already.
  bool IsBoardEmptied() const { return tilesInPlay_.empty() && tray_.IsAllLeaving(); }
  std::int32_t PlayOnCount() const { return level_.PlayOnCount; }
  bool IsPlusOneActive() const;
  /// The player has begun to own it for a time, and it opens as soon as he can see that.
  bool IsExtraSlotDue() const;
  float GetCameraSize() const { return camera_.GetCameraSize(); }

  // The tiles.
  /// In the tray, from left to right.
  const TileList& HeldTiles() const { return tray_.Tiles(); }
  TileList& GetHeldTilesReference() { return tray_.Tiles(); }
  /// On the board, in this phase.
  const TileList& TilesInPlay() const { return tilesInPlay_; }

  // Under the fingers.
  void GamePlayInput(Vec2 position, Touch touch, int touchId) override;
  void GamePlayInput(Vec2 position, Touch touch) override;
  void CheckToReleaseTile(int touchId) override { taps_.CheckToReleaseTile(touchId); }
  void KillCollectionAreaAnim() override;

  // Collecting, also for boosters and lessons.
  struct Collection {
    bool CheckGameResult = true;
    bool SetLastMove = true;  ///< it can be undone
    bool Hint = false;        ///< a full tray doesn't stop it
    bool CheckTutorial = true;
  };
  /// Puts a tile into the tray, and clears the triple that it makes. The rules see all of it at once; only the tiles
  /// take their time.
  void ProcessTileCollection(TileItem& tile, const Collection& how);
  using Wait = Tray::Wait;
  /// Moves the tiles in the tray to their slots.
  void SetHeldTilePositions(Wait wait) { tray_.SetHeldTilePositions(wait); }
  /// Shows a new player how it is done: takes the first two tiles that are alike.
  void CollectStep100Tiles();

  // For the boosters, once their tiles move.
  std::optional<LastMove> TryPeekValidLastMove() { return lastMoves_.TryPeekValidLastMove(); }
  std::optional<LastMove> TryDequeueValidLastMove() { return lastMoves_.TryDequeueValidLastMove(); }
  /// The tile is on its way back to the board.
  void UnCollectedItem(TileItem& tile);
  /// Another tile is on its way to a new place; `ShuffleCompleted` ends it.
  void IncrementShuffleAnimationCount() { ++shuffleAnimationCount_; }
  /// Chance in the rules comes from here alone, so that a seed stands for one game.
  Random& RulesRandom() { return rulesRandom_; }

  // Leaving, or not.
  void SaveState();
  /// The level goes on as it was before its end.
  void TakeBackLoss();
  /// That the level is lost, once. The player may still play on until he has left it; who puts the game away may never
  /// come back.
  void SendFailEvent();
  void SendQuitEvent() const;
  /// Home, from a level that was lost or given up.
  enum class ExtraSlot { Stays, Closes };
  Task<> ProcessLevelFailAnimation(ExtraSlot extraSlot);

  void ResetScene(bool resetData, bool phaseChange, bool restart) override;

  void OnCreated() override;
  void OnStarted() override {}  // each level starts the board anew
  void OnStep() override;
  void OnPause(bool isPaused) override;
  void OnDestroyed() override;

 private:
  static inline ClassState<Ref<GameplayScene>> instance_;

  // A level begins.
  struct Start {
    bool IsNextPhase = false;  ///< of the same level
    bool Restart = false;
    FeatureID From = FeatureID::None;
    bool Intro = false;
  };
  Task<> Initialize(Start start);
  Task<> InitializeGameArea(bool isNextPhase);
  Task<> SetCamera();
  void FitCamera();
  void DealFaces();
  void InitializeTray(bool isNextPhase, const GameplayEvents::LevelInitialized& initialized);

  // It comes in.
  LevelScenery Scenery() const;
  Task<> SetIsStarted();
  void PhaseStart();
  /// Gives what the level has for the player.
  Task<> BeginPlay();

  // The player takes tiles.
  void TouchTile(TileItem* tile, Touch touch);
  void CollectNextTap();
  void CollectItem(TileItem& tile, const Collection& how);
  void SendBoosterUsability();

  // Three alike.
  bool CheckForMatch(TileItem& tile);
  void SendTilesMatched(GameplayEvents::TilesMatched e);
  void RemoveTileWithIdByPriority(std::int32_t id);
  void FinishTriple(const Tray::ThreeTiles& triple);
  Task<> ShowMatchParticle(Vec3 position, float delay);

  // How the level stands.
  ResultType GetResult() const;
  Task<> CheckGameResultWhenLanded();
  /// False if the level goes on.
  bool CheckGameResult();
  bool IsLastPhase() const;
  void AdvancePhase();
  GameplayStateEntity::StateEntity& SavedBoard() const;

  // Boosters.
  Task<> ReturnWhenLanded(GameplayEvents::GameplayBoosterUsed e);
  void UseBooster(const GameplayEvents::GameplayBoosterUsed& e);
  void ProcessPlusOne();

  // It is won, lost, or given up.
  void BookWin();
  Task<> ProcessLevelWin();
  Task<> ProcessLevelWinAnimation(DailyChallengeWin daily);
  void ProcessLevelFail(ResultType type);
  Task<> PlayOnRoutine(bool rewarded);
  void SetCurrentPlayOnPrice();
  std::string FireworkScore() const;

  Task<> DataLoadedDelayed(CommonEvents::DataLoaded e);

  void OnEvent(GameplayEvents::InitializeGameplay e) override;
  void OnEvent(GameplayEvents::ResetGameplay) override;
  void OnEvent(GameplayEvents::NextLevel) override;
  void OnEvent(GameplayEvents::RestartLevel) override;
  void OnEvent(CommonEvents::DataLoaded e) override;
  void OnEvent(CommonEvents::InitializeTutorial e) override;
  void OnEvent(GameplayEvents::TileInitAnimationComplete e) override;
  void OnEvent(SceneLevelCreatorEvents::ClickActionTileItem e) override;
  void OnEvent(GameplayEvents::GameplayBoosterUsed e) override;
  void OnEvent(GameplayEvents::SetBoosterAnimationSorting e) override;
  void OnEvent(GameplayEvents::ShuffleCompleted) override;
  void OnEvent(GameplayEvents::PlayOn e) override;
  void OnEvent(GameplayEvents::SaveGameplay) override { SaveState(); }
  void OnEvent(GameplayEvents::SetMatchParticle e) override;
  void OnEvent(DebugEvents::WinCurrentLevel) override;
  void OnEvent(DebugEvents::LoseCurrentLevel) override;

  /// Ends with the board, or with its phase. What began before then stops where it waits, and callbacks look at it.
  TokenSource board_;
  LevelInPlay level_;
  TileList tilesInPlay_;
  Tray tray_;
  LastMoves lastMoves_;
  Taps taps_;
  BoardCamera camera_;
  LevelBanner banner_;
  Random rulesRandom_{Random::Shared().Bits()};
  GameplayStateEntity::StateEntity lostBoard_;  ///< to play on with

  bool isInitialized_ = false;  ///< the board is laid out
  bool intro_ = false;
  bool plusOneActive_ = false;  ///< the tray's extra slot is open in all phases
  bool hintAnimationActive_ = false;
  bool processingLevelResult_ = false;
  bool isWinBooked_ = false;
  DailyChallengeWin dailyWin_;
  bool isLossUntold_ = false;
  std::int32_t initializationAnimations_ = 0;  ///< tiles that have yet to appear
  std::int32_t shuffleAnimationCount_ = 0;
};

extern template const ComponentType& ComponentType::Of<GameplayScene>();

}  // namespace quillon
