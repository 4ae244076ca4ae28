#pragma once
#include <memory>
#include <vector>

#include "data/assets/BoosterController.h"
#include "data/assets/GameData.h"
#include "data/assets/TileData.h"
#include "data/persistence/SaveManager.h"
#include "engine/scene/Assets.h"
#include "engine/scene/References.h"
#include "framework/core/MorvelSingletonSubscriber.h"

namespace quillon {

class AnimationController;
class AutoActionManager;
class AutoPopupManager;
class DateAndTimeHandler;
class FeatureHandler;
class IAPController;
class MasterApiController;
class RewardAnimationController;
class RewardMechanicController;
class TileGenerator;
struct ActiveSeason;
struct AvatarData;
struct CurrencyData;
struct HapticSettings;
struct MetaData;

/// The game that is played: the player's records, the designers' data, the managers that last as long as the game, and
/// the clock by which everything in it goes. `GameController` starts it and keeps it going.
class Game : public MorvelSingletonSubscriber<Game> {
 public:
  enum class State : std::int32_t { NON_INITIALIZED, GAMEPLAY_ACTIVE, GAMEPLAY_PAUSED, TUTORIAL };
  /// Whether the board may be played. Popups pause it, tutorials allow only what they are about.
  static inline ClassState<State> GameStatus;
  static void SetStatus(State status) { *GameStatus = status; }

  // The game's clock, in milliseconds since 1970. It goes on by the steps of the game, and is set when the device's
  // clock says something else: after a sleep, an ad, or when somebody has set that one.
  static double CurrentTime();
  static double CurrentTimeLocal();

  // The player's records, from `GameController::LoadEntities` on. Whoever changes one saves it.
  std::shared_ptr<quillon::UserEntity> UserEntity;
  std::shared_ptr<quillon::MetaEntity> MetaEntity;
  std::shared_ptr<CurrencyEntity> MainCurrencyEntity;
  std::shared_ptr<quillon::BoosterEntity> BoosterEntity;
  std::shared_ptr<quillon::TimedBoosterEntity> TimedBoosterEntity;
  std::shared_ptr<quillon::ShopEntity> ShopEntity;
  std::shared_ptr<quillon::TutorialEntity> TutorialEntity;
  std::shared_ptr<quillon::RewardMechanicEntity> RewardMechanicEntity;
  std::shared_ptr<quillon::SeasonPassEntity> SeasonPassEntity;
  std::shared_ptr<quillon::LeaderboardEntity> LeaderboardEntity;
  std::shared_ptr<quillon::GameplayStateEntity> GameplayStateEntity;
  /// Whether one isn't there yet.
  bool AnyEntityNull() const;

  // What the layout `GameController` brings.
  Ref<quillon::MasterApiController> MasterApiController;
  Ref<quillon::SaveManager> SaveManager;
  Ref<quillon::AnimationController> AnimationController;
  Ref<quillon::RewardAnimationController> RewardAnimationController;
  Ref<quillon::IAPController> IAPController;
  Ref<quillon::TileGenerator> TileGenerator;
  Asset<quillon::GameData> GameData;
  Ref<quillon::BoosterController> BoosterController;
  Asset<quillon::HapticSettings> HapticSettings;
  Asset<quillon::TileData> TileData;  ///< the faces that the player has chosen
  Asset<quillon::CurrencyData> CurrencyData;
  Ref<quillon::RewardMechanicController> RewardMechanicController;
  Asset<quillon::AvatarData> AvatarData;

  using Members =
      Fields<MorvelSingletonSubscriber::Members, Field<&Game::MasterApiController>, Field<&Game::SaveManager>,
             Field<&Game::AnimationController>, Field<&Game::RewardAnimationController>, Field<&Game::IAPController>,
             Field<&Game::TileGenerator>, Field<&Game::GameData>, Field<&Game::BoosterController>,
             Field<&Game::HapticSettings>, Field<&Game::TileData>, Field<&Game::CurrencyData>,
             Field<&Game::RewardMechanicController>, Field<&Game::AvatarData>>;

  // Managers.
  std::shared_ptr<quillon::AutoPopupManager> AutoPopupManager;
  std::shared_ptr<quillon::AutoActionManager> AutoActionManager;
  std::shared_ptr<quillon::DateAndTimeHandler> DateAndTimeHandler;
  std::shared_ptr<quillon::ActiveSeason> ActiveSeason;
  std::vector<std::shared_ptr<FeatureHandler>> FeatureHandlers;

  /// The episodes, while home is there.
  std::shared_ptr<quillon::MetaData> MetaData;
  /// The faces that the game came with.
  Asset<quillon::TileData> OriginalTileData;

  // What this run has seen so far.
  std::int32_t SessionWinCount = 0;  ///< levels won, without daily challenges
  std::int32_t X3Counter = 0;        ///< of `LevelWinPopupV2`, which nothing in this game opens
  double SessionDuration = 0;        ///< seconds played since the start
  /// When the last run saved for the last time, in milliseconds since 1970.
  std::int64_t LastKnownGameTimeAtStartupUtc = 0;
  bool TokenFetchSuccessInSession = false;
  bool LeaderboardFetchedFromRemote = false;
  /// Tiles and level are ready to be played.
  static inline ClassState<bool> PoolAndLevelInitialized;

  // What is going on.
  bool IsAnimating = false;               ///< home and level change places
  bool UnlimitedCountdownPaused = false;  ///< the player watches an ad; boosters don't run down meanwhile
  bool OpenMadeChangesPopup = false;      ///< the player had an old game, and is told that it is over
  bool UnlockedNewBackground = false;
  /// Home stays hidden when the player comes back from a level.
  bool DoNotTransitionHomeUIElements = false;
  bool LoadingBackFromLevelCreator = false;
  /// The icons of all features are in their places.
  bool FeaturesInitializedOnMeta = false;
  // For `MetaEvents::MetaDataInitialized`, where nobody reads it.
  void SkipChecksOnEntityLoad(bool skip) { skipChecksOnEntityLoaded_ = skip; }
  bool AreChecksSkippedOnEntityLoad() const { return skipChecksOnEntityLoaded_; }

 protected:
  static inline ClassState<double> currentTime_;
  static inline ClassState<double> currentTimeLocal_;
  bool skipChecksOnEntityLoaded_ = false;
};

/// The game that runs. There is one from the splash screen to the end; following it before or behind that throws. What
/// may be asked then too looks at `Game::Instance()`.
Game& PlayedGame();

}  // namespace quillon
