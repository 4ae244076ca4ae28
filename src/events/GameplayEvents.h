#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <string>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"
#include "events/EventPayload.h"

namespace quillon {

class GameplayAnimatedAddedTime;
class GameplayScene;
class Object;
class TileGenerator;
class TileItem;
enum class FeatureID : std::int32_t;
enum class GameplayBoosterType : std::int32_t;
enum class PreBoosterType : std::int32_t;
enum class ResultType : std::int32_t;
struct LevelChestModel;
struct LevelCreateData;

/// What happens in a level.
struct GameplayEvents {
  using ResultType = quillon::ResultType;

  // Opening a level.
  struct InitializeGameplay {
    bool Restart = false;
    bool IsDailyChallenge = false;
    FeatureID EFeatureID{};  ///< from where the player came
    bool Intro = false;
  };
  struct ResetGameplay {};
  struct RestartLevel {};
  struct NextLevel {};  ///< only `LevelWinPopup` raises it, which nothing opens
  /// Nobody reads `AnimateUI`, `VacuumActive` and `IsDailyChallenge`.
  struct SetUpTopAndBottomUI {
    bool AnimateUI = false;
    std::shared_ptr<quillon::LevelCreateData> LevelCreateData;
    bool VacuumActive = false;
    bool IsDailyChallenge = false;
    bool Debug = false;
  };
  /// The board is laid out.
  struct LevelInitialized {
    std::shared_ptr<quillon::LevelCreateData> LevelCreateData;
    Ref<quillon::TileGenerator> TileGenerator;
    bool AnimateUI = false;
    bool VacuumActive = false;  ///< nobody reads it
  };
  /// Nobody hears it.
  struct TileSizeSet {
    float Size = 0;  ///< of a tile in the world
  };
  struct SetCollectDuration {
    Vec2 FirstGridPos;
    Vec2 LastCollectPos;
  };
  /// A tile has appeared.
  struct TileInitAnimationComplete {
    std::int32_t Phase = 0;
    bool Last = false;  ///< of its phase
  };

  // Playing.
  /// Nobody reads `CollectedFromExtraArea`, `Match` and `CollectedTile`.
  struct TileCollected {
    bool CollectedFromExtraArea = false;
    std::string Key;
    std::int32_t CollectCount = 0;
    bool Undo = false;
    bool Hint = false;
    bool ZipperSecond = false;
    bool Match = false;
    bool CheckTutorial = false;
    Ref<TileItem> CollectedTile;
  };
  /// Nobody reads more of it than `FirstIndex`.
  struct TilesMatched {
    std::int32_t Phase = 0;
    EventList<PreBoosterType> ActivePreBoosters;
    std::int32_t PlayOn1CountLevel = 0;
    std::int32_t PlayOn2CountLevel = 0;
    std::int32_t PlayOnSpecialCountLevel = 0;
    std::int32_t PlayOn1CountStage = 0;
    std::int32_t PlayOn2CountStage = 0;
    std::int32_t PlayOnSpecialCountStage = 0;
    std::shared_ptr<std::map<GameplayBoosterType, std::int32_t>> BoosterUseCounts;
    float Progression = 0;  ///< before these three
    bool Sr = false;
    Ref<quillon::GameplayScene> GameplayScene;
    std::int32_t FirstIndex = 0;  ///< the place of the first of the three in the tray
  };
  struct PlayMatchParticleNew {
    std::int32_t Index = 0;
    bool IsFinalMatch = false;
    Vec3 Position;
  };
  /// Nobody raises it: `PlayMatchParticleNew` shows each triple.
  struct SetMatchParticle {
    Vec3 Position;
    float Delay = 0;
  };
  struct SaveGameplay {};

  // Boosters.
  struct GameplayBoosterUsed {
    quillon::GameplayBoosterType GameplayBoosterType{};
    bool FailPlayOn = false;  ///< nobody asks for it
  };
  struct CheckBoosterUsability {
    bool LastMoveAvailable = false;
    EventList<Ref<TileItem>> HeldTiles;
    EventList<Ref<TileItem>> ExtraTiles;  ///< nobody reads it
  };
  /// A booster begins or ends to move tiles, which are drawn in front meanwhile.
  struct SetBoosterAnimationSorting {
    GameplayBoosterType Type{};
    bool End = false;
    bool IncludeCollectionArea = false;      ///< nobody asks for it
    EventList<Ref<TileItem>> EffectedTiles;  ///< none: all
    // Nobody reads these two.
    bool IncludeMainArea = false;
    bool Vacuum = false;
  };
  struct ShuffleStarted {};    ///< nobody hears it
  struct ShuffleCompleted {};  ///< once for each tile

  // Fevers. Nobody raises these, since no fever has come to the board yet.
  struct IncrementFeverScore {
    std::int32_t Score = 0;
  };
  struct AnimateFeverBalloon {
    Ref<Object> Balloon;
  };
  struct PopBubbles {};
  struct SetFeverTileCount {};

  // Levels against the clock. None is today, so only the last of these is raised, and nobody hears it.
  struct GameplayClockAnimation {
    Ref<Object> ClockObject;
  };
  struct FullTileRushAnimation {};
  struct TimedLevelStart {};
  struct StopCountdownClock {};
  struct AnimateTileRushAddedTime {
    Ref<GameplayAnimatedAddedTime> AddedTimeObject;
    std::int32_t AddedDuration = 0;  ///< in seconds
    EventCallback<> Callback;
  };
  struct SetGameplayCountdownParticle {};
  struct SetGameplayCountdownColor {
    quillon::Color Color;
  };
  struct ChangeCountdownClockStatusOnSetting {
    bool IsVisible = false;
  };

  // The end of a level.
  struct PlayOn {
    bool Rewarded = false;
  };
  /// Nobody hears it.
  struct LevelTimeAdded {
    std::int32_t Rank = 0;
  };
  struct SetLevelQuitPopup {};
  // Nobody hears these two.
  struct LevelQuitDismissed {};
  struct ObstacleUnlockDismissed {};
  // These four are for `LevelWinPopup`, which nothing opens.
  struct SetTopUIForwardOnly {};
  struct BringGameplayBackgroundForward {
    bool BringBackground = false;
  };
  struct LevelWinSceneSet {};
  struct LevelWinStarAnimationFinished {};
  /// A chest was won that may hold a background.
  struct CheckBackgroundReward {
    std::shared_ptr<LevelChestModel> ChestReward;
  };
};

}  // namespace quillon
