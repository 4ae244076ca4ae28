/*
 * Turns a strength into the flags of an InputStateChange and raises it to block or free the input;
 * Plain sets neither flag.
 */
#include "framework/core/InputBlock.h"

#include "framework/core/EventBus.h"

namespace quillon {

static void Change(bool block, InputBlock::Strength strength) {
  EventBus<CoreEvents::InputStateChange>::Raise({.Block = block,
                                                 .Prioritized = strength == InputBlock::Prioritized,
                                                 .Tutorial = strength == InputBlock::Tutorial});
}
void BlockInput(InputBlock::Strength strength) { Change(true, strength); }
void GiveInputBack(InputBlock::Strength strength) { Change(false, strength); }

InputBlock::InputBlock(Strength strength) : strength_(strength), forgotten_([strength] { GiveInputBack(strength); }) {
  BlockInput(strength);
}

void InputBlock::Release() {
  // Disarmed first, so that the guard does not give the input back a second time and undo a block
  // taken meanwhile.
  forgotten_.Disarm();
  GiveInputBack(strength_);
}

}  // namespace quillon
