#pragma once
#include "app/HapticSettings.h"
#include "data/persistence/SaveManager.h"
#include "framework/core/MorvelSingletonSubscriber.h"
#include "rewards/RewardAnimationController.h"

namespace quillon {

/// The owner of the player's records and of the game's managers. It does nothing yet.
class GameController : public MorvelSingletonSubscriber<GameController> {
 public:
  enum class State : std::int32_t { NON_INITIALIZED, GAMEPLAY_ACTIVE, GAMEPLAY_PAUSED, TUTORIAL };
  static inline ClassState<State> GameStatus;

  Ref<quillon::SaveManager> SaveManager;
  Ref<quillon::RewardAnimationController> RewardAnimationController;
  Asset<quillon::HapticSettings> HapticSettings;
  bool IsAnimating = false;
  /// Home stays hidden when the player comes back from a level.
  bool DoNotTransitionHomeUIElements = false;
  /// Seconds played since the start.
  double SessionDuration = 0;
};

}  // namespace quillon
