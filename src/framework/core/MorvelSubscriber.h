#pragma once
#include "engine/core/Log.h"
#include "engine/scene/Component.h"
#include "framework/core/EventBus.h"

namespace quillon {

/// The base of nearly every component of the game: it hears the events that its class names, from its creation to its
/// destruction, even while it is disabled.
class MorvelSubscriber : public Component, public virtual IEventReceiverBase {
 public:
  /// True for a class that hears nothing while it is disabled, like the tiles of the board.
  virtual bool ShouldRemoveListenersWhenDisabled() const { return false; }

  void OnCreated() override {
    isSubscribed_ = true;
    EventBus<>::Register(*this);
  }
  void OnEnabled() override {
    if (!isSubscribed_) Log::Error(Describe(), " hears no events: its OnCreated must call that of its base");
    if (ShouldRemoveListenersWhenDisabled()) EventBus<>::Register(*this);
  }
  void OnDisabled() override {
    if (ShouldRemoveListenersWhenDisabled()) EventBus<>::UnRegister(*this);
  }
  void OnDestroyed() override { EventBus<>::UnRegister(*this); }

 private:
  bool isSubscribed_ = false;
};

}  // namespace quillon
