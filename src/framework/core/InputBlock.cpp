#include "framework/core/InputBlock.h"

#include "framework/core/EventBus.h"

namespace quillon {

InputBlock::InputBlock(Strength strength)
    : release_{.Prioritized = strength == Prioritized, .Tutorial = strength == Tutorial},
      forgotten_([release = release_] { EventBus<CoreEvents::InputStateChange>::Raise(release); }) {
  CoreEvents::InputStateChange block = release_;
  block.Block = true;
  EventBus<CoreEvents::InputStateChange>::Raise(block);
}

void InputBlock::Release() {
  forgotten_.Disarm();
  EventBus<CoreEvents::InputStateChange>::Raise(release_);
}

}  // namespace quillon
