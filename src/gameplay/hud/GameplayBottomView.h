#pragma once
#include "engine/core/Task.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// The boosters below the tray. There are none yet.
class GameplayBottomView : public MorvelSubscriber {
 public:
  /// They come when the tiles have nearly appeared, which takes so many seconds.
  Task<> Animate(float /*duration*/, float /*betweenDelay*/, float /*totalTileAnimDuration*/, bool /*isQuit*/) {
    co_return;
  }
};

}  // namespace quillon
