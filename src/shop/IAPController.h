#pragma once
#include "engine/core/Task.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// Leads purchases from the tap to what was bought. It sells nothing yet.
class IAPController : public MorvelSubscriber {
 public:
  Task<> Initialize() { co_return; }
  /// Unfinished: what the shop's package of that product costs, as analytics wants it; empty for an unknown one.
  std::string AnalyticsPriceString(const std::string& /*productId*/) const { return ""; }
};

}  // namespace quillon
