#pragma once
#include <memory>

#include "app/HapticSettings.h"
#include "data/assets/BoosterController.h"
#include "data/assets/GameData.h"
#include "data/assets/TileData.h"
#include "data/persistence/SaveManager.h"
#include "engine/scene/Assets.h"
#include "engine/scene/References.h"
#include "framework/core/MorvelSingletonSubscriber.h"
#include "rewards/AnimationController.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {

class TileGenerator;
struct MetaData;

/// The owner of the player's records and of the game's managers. It loads the records; the rest of its work is still to
/// come.
class GameController : public MorvelSingletonSubscriber<GameController> {
 public:
  enum class State : std::int32_t { NON_INITIALIZED, GAMEPLAY_ACTIVE, GAMEPLAY_PAUSED, TUTORIAL };
  static inline ClassState<State> GameStatus;

  Ref<quillon::SaveManager> SaveManager;
  Ref<quillon::BoosterController> BoosterController;
  Ref<quillon::TileGenerator> TileGenerator;
  Ref<quillon::AnimationController> AnimationController;
  Ref<quillon::RewardAnimationController> RewardAnimationController;
  Ref<quillon::RewardMechanicController> RewardMechanicController;
  Asset<quillon::GameData> GameData;
  Asset<quillon::TileData> TileData;
  Asset<quillon::HapticSettings> HapticSettings;

  using Members = Fields<MorvelSingletonSubscriber::Members, Field<&GameController::SaveManager>,
                         Field<&GameController::BoosterController>, Field<&GameController::TileGenerator>,
                         Field<&GameController::AnimationController>, Field<&GameController::RewardAnimationController>,
                         Field<&GameController::RewardMechanicController>, Field<&GameController::GameData>,
                         Field<&GameController::TileData>, Field<&GameController::HapticSettings>>;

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

  /// Reads all records. What isn't there begins anew, and so does the whole game when the player has none, or one of an
  /// old game.
  Task<> LoadEntities();
  bool OpenMadeChangesPopup = false;  ///< the player had an old game, and is told that it is over
  /// Whether no wallet was there.
  bool IsFirstSession() const { return isFirstSession_; }

  // The start-up, as far as it is known.
  /// The remote configuration has answered, or never will.
  bool InitRequestResponded = false;
  void ProcessVeskInitFail() { InitRequestResponded = true; }

  // The game's clock, in milliseconds since 1970. It goes on while the game runs, wherever the device's clock is set.
  static double CurrentTime();
  static double CurrentTimeLocal();
  /// Asks the device.
  static void SetCurrentTime();

  /// Whether the pool of tiles is ready for the level.
  static inline ClassState<bool> PoolAndLevelInitialized;

  bool IsAnimating = false;
  /// Home stays hidden when the player comes back from a level.
  bool DoNotTransitionHomeUIElements = false;
  /// Seconds played since the start.
  double SessionDuration = 0;

  void OnFixedStep() override;

 private:
  Task<> LoadPlayer();
  static std::shared_ptr<quillon::LeaderboardEntity> CreateNewLeaderboardEntity();

  static inline ClassState<double> currentTime;
  static inline ClassState<double> currentTimeLocal;
  bool isFirstSession_ = false;
};

// Made in one place, so that nobody else has to know all the classes that it refers to.
extern template const ComponentType& ComponentType::Of<GameController>();

}  // namespace quillon
