#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/assets/BoosterController.h"
#include "data/assets/GameData.h"
#include "data/assets/TileData.h"
#include "data/backend/ApiModels.h"
#include "data/persistence/SaveManager.h"
#include "engine/core/Token.h"
#include "engine/draw/Art.h"
#include "engine/scene/Assets.h"
#include "engine/scene/References.h"
#include "engine/system/HearsPause.h"
#include "events/DebugEvents.h"
#include "events/GameplayEvents.h"
#include "events/MetaEvents.h"
#include "events/ShopEvents.h"
#include "framework/core/MorvelSingletonSubscriber.h"

namespace quillon {

class AnimationController;
class AutoActionManager;
class AutoPopupManager;
class DateAndTimeHandler;
class FeatureHandler;
class IAPController;
class InputController;
class MasterApiController;
class RewardAnimationController;
class RewardMechanicController;
class TileGenerator;
struct ActiveSeason;
struct AvatarData;
struct CurrencyData;
struct HapticSettings;
struct MetaData;

/// The owner of the game's state: the player's records, the designers' data, the managers that last as long as the
/// game, and the clock by which everything in it goes. There is one, from the splash screen to the end.
class GameController : public MorvelSingletonSubscriber<GameController>,
                       public HearsPause,
                       public IEventReceiver<MetaEvents::MetaDataInitialized>,
                       public IEventReceiver<GameplayEvents::InitializeGameplay>,
                       public IEventReceiver<CommonEvents::OpenSplashScreen>,
                       public IEventReceiver<MetaEvents::MetaSceneDestroyed>,
                       public IEventReceiver<MetaEvents::MetaPageEnabled>,
                       public IEventReceiver<ShopEvents::TileSetChanged>,
                       public IEventReceiver<DebugEvents::SkipToGameplayLevel>,
                       public IEventReceiver<MetaEvents::IconInitialized> {
 public:
  enum class State : std::int32_t { NON_INITIALIZED, GAMEPLAY_ACTIVE, GAMEPLAY_PAUSED, TUTORIAL };
  /// Whether the board may be played. Popups pause it, tutorials allow only what they are about.
  static inline ClassState<State> GameStatus;
  static void SetStatus(State status) { *GameStatus = status; }

  // What the template brings.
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
  Ref<quillon::InputController> InputController;  ///< nobody reads it
  Asset<quillon::AvatarData> AvatarData;
  SpriteRef GameplayBackground;  ///< nobody reads it: the board's stands in `Combined.json`

  using Members = Fields<MorvelSingletonSubscriber::Members, Field<&GameController::MasterApiController>,
                         Field<&GameController::SaveManager>, Field<&GameController::AnimationController>,
                         Field<&GameController::RewardAnimationController>, Field<&GameController::IAPController>,
                         Field<&GameController::TileGenerator>, Field<&GameController::GameData>,
                         Field<&GameController::BoosterController>, Field<&GameController::HapticSettings>,
                         Field<&GameController::TileData>, Field<&GameController::CurrencyData>,
                         Field<&GameController::RewardMechanicController>, Field<&GameController::InputController>,
                         Field<&GameController::AvatarData>, Field<&GameController::GameplayBackground>>;

  // Managers.
  std::shared_ptr<quillon::AutoPopupManager> AutoPopupManager;
  std::shared_ptr<quillon::AutoActionManager> AutoActionManager;
  std::shared_ptr<quillon::DateAndTimeHandler> DateAndTimeHandler;
  std::shared_ptr<quillon::ActiveSeason> ActiveSeason;
  std::vector<std::shared_ptr<FeatureHandler>> FeatureHandlers;

  // The player's records, from `LoadEntities` on. Whoever changes one saves it.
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

  GameController();

  // The game's clock, in milliseconds since 1970. It goes on by the steps of the game, and is set when the device's
  // clock says something else: after a sleep, an ad, or when somebody has set that one.
  static double CurrentTime();
  static double CurrentTimeLocal();
  /// Asks the device.
  static void SetCurrentTime();

  // The start of the game.
  /// From nothing to a game that can be played; the splash screen waits for it.
  Task<> Initialize();
  /// Reads all records. What isn't there begins anew, and so does the whole game when the player has none, or one of an
  /// old game.
  Task<> LoadEntities();
  /// Puts the features' icons into their places, once home is there.
  Task<> InitializeFeaturesOnMeta();
  /// Whether no wallet was there.
  bool IsFirstSession() const { return isFirstSession_; }
  /// The remote configuration has answered, or never will.
  bool InitRequestResponded = false;
  void ProcessVeskInitFail() { InitRequestResponded = true; }

  // Home.
  void SkipChecksOnEntityLoad(bool skip) { skipChecksOnEntityLoaded_ = skip; }
  bool AreChecksSkippedOnEntityLoad() const { return skipChecksOnEntityLoaded_; }
  void ResetConsecutiveAutoCounts();
  /// Gives input back; there is never a tutorial to check for.
  static bool CheckForTutorial();
  void CheckForTutorial(bool initialLoad);

  bool IsValidToAddSeasonPoints() const;
  /// All that the player has brought, in cents.
  std::int32_t LTV() const;
  void InitializeHaptics() const;
  bool AnyEntityNull() const;
  /// Tells developers into which group of a test the player has come. Nothing in this game calls it.
  static void LogABTestEntrance(std::string_view testName);

  void OnCreated() override;
  void OnEnabled() override;
  void OnFixedStep() override;
  void OnStep() override;
  void OnPause(bool isPaused) override;

 private:
  void OnEvent(MetaEvents::MetaDataInitialized e) override;
  void OnEvent(GameplayEvents::InitializeGameplay) override;
  void OnEvent(CommonEvents::OpenSplashScreen) override { splashOpened_ = true; }
  void OnEvent(MetaEvents::MetaSceneDestroyed) override;
  void OnEvent(MetaEvents::MetaPageEnabled) override;
  void OnEvent(ShopEvents::TileSetChanged e) override;
  void OnEvent(DebugEvents::SkipToGameplayLevel) override { CheckToDownloadLevelBundles(); }
  void OnEvent(MetaEvents::IconInitialized e) override;

  void RaiseTicks();
  void CheckTimedBoosterUpdate();
  void TransitionUi();
  void Suspend();
  void Resume();
  Task<> ResumeCountdowns();
  void AskServerTime();
  Task<> TakeServerTime(std::optional<ApiModels::DataSaveResponse> answer);
  Task<> CheckToDownloadLevelBundles();
  Task<> CheckMetaInputEnable();

  // The start.
  using DataSaveAnswer = std::optional<ApiModels::DataSaveResponse>;
  Task<> LoadPlayer();
  Task<> InitializeComponents();
  Task<> SendInitRequest();
  void ProcessRemoteConfig(const DataSaveAnswer& answer) const;
  void FetchFeatures(const std::string& country);
  void UseFeatures(const std::string& country);
  void SetAttributesAndCalculateFeatures(const std::string& country);
  void GiveStartingCurrencies();
  Task<> SetFeatureHandlers();
  static std::shared_ptr<quillon::LeaderboardEntity> CreateNewLeaderboardEntity();

  static inline ClassState<double> currentTime_;
  static inline ClassState<double> currentTimeLocal_;
  // On that clock.
  double lastCallTimeSecond_ = 0;
  double lastCallTimeMinute_ = 0;
  double lastPause_ = 0;
  double lastResume_ = 0;
  TokenSource serverTime_;  ///< cancels the wait for the next time to ask

  bool isFirstSession_ = false;
  bool isInitialized_ = false;
  bool featuresInitialized_ = false;
  std::int32_t lastBundleDownloadedLevel_ = 0;

  // Each time that home is entered.
  bool metaLoaded_ = false;
  bool entityEventSent_ = false;
  bool splashOpened_ = false;
  bool uiTransitioned_ = false;
  bool initialLoad_ = false;
  bool skipChecksOnEntityLoaded_ = false;
};

/// The game that runs. There is one from the splash screen to the end; following it before or behind that throws. What
/// may be asked then too looks at `GameController::Instance()`.
GameController& PlayedGame();

// Made in one place, so that nobody else has to know all the classes that it refers to.
extern template const ComponentType& ComponentType::Of<GameController>();

}  // namespace quillon
