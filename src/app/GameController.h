#pragma once
#include "data/persistence/SaveManager.h"
#include "framework/core/MorvelSingletonSubscriber.h"

namespace quillon {

/// The owner of the player's records and of the game's managers. It does nothing yet.
class GameController : public MorvelSingletonSubscriber<GameController> {
 public:
  Ref<quillon::SaveManager> SaveManager;
  /// Seconds played since the start.
  double SessionDuration = 0;
};

}  // namespace quillon
