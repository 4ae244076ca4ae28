#pragma once
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// The level in play. There is none yet.
class GameplayScene : public MorvelSubscriber {
 public:
  static GameplayScene* Instance() { return nullptr; }
  /// How much of the level is done, from 0 to 1.
  float ProgressPercentage() const { return 0; }
};

}  // namespace quillon
