#pragma once
#include <array>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "data/assets/TileData.h"
#include "data/records/GameplayStateEntity.h"
#include "engine/core/Random.h"
#include "engine/tween/Ease.h"
#include "events/DebugEvents.h"
#include "events/SceneLevelCreatorEvents.h"
#include "events/ShopEvents.h"
#include "events/kinds/BoosterTypes.h"
#include "events/kinds/FeatureID.h"
#include "events/kinds/ResultType.h"
#include "framework/widgets/IGameplayInput.h"
#include "gameplay/board/GameSceneController.h"
#include "gameplay/board/TileItem.h"
#include "gameplay/scene/LevelInPlay.h"

namespace quillon {

class GameController;
class GameplayBottomView;
class GameplayBoosterMethods;
class GameplayCollectionArea;
class GameplayTopView;
class SkeletonView;
class TweenSequenceController;
struct DailyChallengeWin;

/// The level in play: lays it out, takes the player's taps, fills the tray, clears what is alike, and tells how it
/// ended.
///
/// What may be taken and what follows from it is told by `gameplay/rules`; the scene adds time, touch and beauty. A tap
/// counts at once, even while the tiles before it still fly.
class GameplayScene : public GameSceneController,
                      public IGameplayInput,
                      public IEventReceiver<GameplayEvents::InitializeGameplay>,
                      public IEventReceiver<GameplayEvents::ResetGameplay>,
                      public IEventReceiver<GameplayEvents::NextLevel>,
                      public IEventReceiver<GameplayEvents::RestartLevel>,
                      public IEventReceiver<CommonEvents::DataLoaded>,
                      public IEventReceiver<CommonEvents::InitializeTutorial>,
                      public IEventReceiver<GameplayEvents::TileInitAnimationComplete>,
                      public IEventReceiver<ShopEvents::TileSetChanged>,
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
  bool LevelPreFail() const;
  std::int32_t PlayOnCount() const { return level_.PlayOnCount; }
  bool IsPlayOnUsedInSession() const { return level_.PlayOnCount > 0; }
  /// The last three are in the tray, or gone already.
  bool IsBoardEmptied() const;
  bool PlusOneExist() const;
  bool IsPlusOneActive() const;

  /// What the camera shows of the world for this level, however narrow the window is.
  float GetCameraSize() const { return LargestSize * ratio_; }

  // The tiles.
  /// In the tray, from left to right.
  const TileList& HeldTiles() const { return heldTiles_; }
  TileList& GetHeldTilesReference() { return heldTiles_; }
  /// On the board, in this phase.
  const TileList& TilesInPlay() const { return tilesInPlay_; }
  /// Where the tray's slots are.
  std::vector<Vec3> GetCollectionPositions() const;

  void GamePlayInput(Vec2 position, Touch touch, int touchId) override;
  void GamePlayInput(Vec2 position, Touch touch) override { TouchTileAt(position, touch); }
  void CheckToReleaseTile(int touchId) override;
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
  enum class Wait { ForTriples, No };
  /// Moves the tiles in the tray to their slots.
  Task<> SetHeldTilePositions(Wait wait);
  /// Shows a new player how it is done: takes the first two tiles that are alike.
  void CollectStep100Tiles();

  // For the boosters, once their tiles move.
  struct LastMove {
    Vec3 Position;  ///< where the tile lay
    Ref<TileItem> Tile;
    std::int32_t SortingOrder = 0;
  };
  /// The next move that can be undone stays on the stack, or leaves it. None if there is none.
  std::optional<LastMove> TryPeekValidLastMove();
  std::optional<LastMove> TryDequeueValidLastMove();
  /// The tile is on its way back to the board.
  void UnCollectedItem(TileItem& tile);
  /// So many tiles were taken out of the tray.
  void RevertedTiles(std::int32_t count) { level_.CollectedTileCountAfterLastMatch -= count; }
  /// Another tile is on its way to a new place; `ShuffleCompleted` ends it.
  void IncrementShuffleAnimationCount() { ++shuffleAnimationCount_; }
  /// Chance in the rules comes from here alone, so that a seed stands for one game.
  Random& RulesRandom() { return rulesRandom_; }

  // Leaving.
  void SaveState();
  void SendFailEvent() const;
  void SendQuitEvent() const;
  /// Home, from a level that was lost or given up.
  enum class ExtraSlot { Stays, Closes };
  Task<> ProcessLevelFailAnimation(ExtraSlot extraSlot);

  void ResetScene(bool resetData, bool phaseChange, bool restart) override;

  void OnCreated() override;
  void OnStarted() override {}  // each level starts the board anew
  void OnStep() override;
  void OnDestroyed() override;

 private:
  static inline ClassState<Ref<GameplayScene>> instance_;

  /// Presses or releases the tile on top there, and answers it; none if there is none.
  TileItem* TouchTileAt(Vec2 position, Touch touch);

  // A level begins.
  struct Start {
    bool ResetData = true;  ///< else the next phase of the same level begins
    bool Restart = false;
    FeatureID From{};
    bool Intro = false;
  };
  Task<> Initialize(Start start);
  bool TakeLevel(const Start& start);
  Task<> InitializeGameArea(Start start);
  void ShowFaces();
  Task<> SetCamera();
  void FitCamera();
  void InitializeTray(bool phaseChange, const GameplayEvents::LevelInitialized& initialized);
  void InitializeLevelProgress();
  void CountAttempt() const;
  void RestoreLastMoves();
  void LoadLevel(std::int32_t level, bool nextLevel, bool restart);
  Task<> DataLoadedDelayed(CommonEvents::DataLoaded e);

  // It comes and goes.
  Task<> AnimationSequence(bool isQuit);
  Task<> QuitAnimation() { return AnimationSequence(true); }
  std::vector<float> CalculateTileAnimDuration() const;
  Task<> TileAnimationRoutine(std::vector<float> durations);
  Task<> SetIsStarted();
  void PhaseStart();
  Task<> FailIfTrayIsFull();

  // Each frame.
  void CollectNextTap();
  void BannerUpdate();
  void HideBanner();

  // The tray.
  std::vector<std::int32_t> HeldItemIds() const;
  bool IsTrayFull() const;
  void CollectAndSortTiles(TileItem& tile, const Collection& how);
  bool CheckForMatch(TileItem& tile);
  void RemoveTileWithIdByPriority(std::int32_t id);
  using ThreeTiles = std::array<Ref<TileItem>, 3>;
  Task<> ClearTriple(ThreeTiles triple, bool isLast);
  void FinishTriple(const ThreeTiles& triple);
  Task<> ShowMatchParticle(Vec3 position, float delay);
  void SendBoosterUsability();

  // How it stands, and how it ends.
  ResultType GetResult() const;
  Task<> CheckGameResultAfter(Ref<TileItem> landing);
  /// False if the level goes on.
  bool CheckGameResult();
  void AdvancePhase();
  Task<> ProcessLevelWin();
  Task<> ProcessLevelWinAnimation(DailyChallengeWin daily);
  void ProcessLevelFail(ResultType type);
  Task<> PlayOnRoutine(bool rewarded);
  void SetCurrentPlayOnPrice();
  TileList FindAvailableUncollectedTilesForBoosters() const;
  void ReleasePressedTiles();
  void ProcessPlusOne();

  std::string FireworkScore() const;
  GameplayStateEntity::StateEntity& SavedBoard() const;

  void OnEvent(GameplayEvents::InitializeGameplay e) override;
  void OnEvent(GameplayEvents::ResetGameplay) override;
  void OnEvent(GameplayEvents::NextLevel) override;
  void OnEvent(GameplayEvents::RestartLevel) override;
  void OnEvent(CommonEvents::DataLoaded e) override;
  void OnEvent(CommonEvents::InitializeTutorial e) override;
  void OnEvent(GameplayEvents::TileInitAnimationComplete e) override;
  void OnEvent(ShopEvents::TileSetChanged e) override { tileData_ = e.TileData; }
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
  bool isInitialized_ = false;  ///< the board is laid out
  bool intro_ = false;
  std::int32_t initializationAnimations_ = 0;  ///< tiles that have yet to appear
  std::shared_ptr<TileData> tileData_;
  static constexpr float LargestSize = 8;  ///< of the camera, for the largest board
  bool fitsCamera_ = true;
  float ratio_ = 1;          ///< how much of the largest board the level takes
  float measuredWidth_ = 0;  ///< of the room for the board, when that was measured
  float shownAspect_ = 0;    ///< the shape of the screen that the camera fits
  bool bannerActive_ = false;

  TileList heldTiles_, tilesInPlay_;
  std::deque<Ref<TileItem>> tileCollectionQueue_;  ///< taps that were accepted
  std::array<Ref<TileItem>, 5> clickedTiles_;      ///< by finger
  std::vector<LastMove> lastMoveStack_;
  Random rulesRandom_{Random::Shared().Bits()};

  LevelInPlay level_;
  std::int32_t removeAnimationCount_ = 0;  ///< triples on their way out
  std::int32_t shuffleAnimationCount_ = 0;
  bool processingLevelResult_ = false;
  bool hintAnimationActive_ = false;

  bool plusOneActive_ = false;
  GameplayStateEntity::StateEntity copyStateEntity_;  ///< the board that was lost, to play on with
};

extern template const ComponentType& ComponentType::Of<GameplayScene>();

}  // namespace quillon
