#pragma once
#include "framework/core/MorvelSubscriber.h"
#include "gameplay/GameplayEvents.h"

namespace quillon {

/// The button that opens the tray's extra slot. It does nothing yet.
class PlusOneBooster : public MorvelSubscriber {
 public:
  void OnEvent(GameplayEvents::LevelInitialized) {}
  void AnimateBooster(float /*duration*/, bool /*isQuit*/) {}
  void SetPurchaseBadge(bool /*active*/) {}
};

}  // namespace quillon
