/*
 * Passes an event of unknown type to its own bus.
 */
#include "framework/core/IEvent.h"

namespace quillon {

void EventBus<void>::Raise(const IEvent& e) { e.raise_(e); }

}  // namespace quillon
