#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/Game.h"
#include "data/backend/ApiModels.h"
#include "engine/core/Token.h"
#include "engine/draw/Art.h"
#include "engine/system/HearsPause.h"
#include "events/DebugEvents.h"
#include "events/GameplayEvents.h"
#include "events/MetaEvents.h"
#include "events/ShopEvents.h"

namespace quillon {

class InputController;

/// Starts the game that is played, and keeps it going: its records, its clock, its pauses. There is one, from the
/// splash screen to the end.
class GameController : public Game,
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
  Ref<quillon::InputController> InputController;  ///< nobody reads it
  SpriteRef GameplayBackground;                   ///< nobody reads it: the board's stands in `Combined.json`
  using Members =
      Fields<Game::Members, Field<&GameController::InputController>, Field<&GameController::GameplayBackground>>;

  static GameController* Instance() { return static_cast<GameController*>(Game::Instance()); }
  GameController();

  /// Asks the device's clock.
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
  void ResetConsecutiveAutoCounts();
  /// Gives input back; there is never a tutorial to check for.
  static bool CheckForTutorial();
  void CheckForTutorial(bool initialLoad);

  bool IsValidToAddSeasonPoints() const;
  /// All that the player has brought, in cents.
  std::int32_t LTV() const;
  void InitializeHaptics() const;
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

  // On the game's clock.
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
};

// Made in one place, so that nobody else has to know all the classes that it refers to.
extern template const ComponentType& ComponentType::Of<GameController>();

}  // namespace quillon
