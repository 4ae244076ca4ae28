/*
 * Signs a behaviour that hears events on to the event bus and off again; the flag keeps repeated
 * calls from doing so twice.
 */
#include "gameplay/board/TileBehaviourBase.h"

#include "gameplay/board/TileItem.h"

namespace quillon {

void TileBehaviourBase::Init() {
  if (ShouldRemoveListenersWhenDisabled() && !isRegistered_) EventBus<>::Register(*this);
  isRegistered_ = true;
}

void TileBehaviourBase::Dispose() {
  if (ShouldRemoveListenersWhenDisabled() && isRegistered_) EventBus<>::UnRegister(*this);
  isRegistered_ = false;
}

}  // namespace quillon
