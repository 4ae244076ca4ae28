#pragma once
#include "engine/core/Task.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// Leads purchases from the tap to what was bought. It sells nothing yet.
class IAPController : public MorvelSubscriber {
 public:
  Task<> Initialize() { co_return; }
};

}  // namespace quillon
