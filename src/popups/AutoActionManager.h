#pragma once
#include <cstdint>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "framework/scenes/MorvelAction.h"

namespace quillon {

/// The queue of what home does by itself without a popup, like the tooltip of an icon that is new. It runs once a
/// visit, when the popups are through. An action stays in it until it reports that it has really shown something.
class AutoActionManager {
 public:
  /// So many run in one visit; after them only those that ignore it.
  static constexpr std::int32_t CONSECUTIVE_LIMIT = 1;

  /// With `checkPrevious`, one of that name isn't taken if it has shown something in this run.
  void InsertActionToQueue(const std::shared_ptr<MorvelAction>& action, bool checkPrevious);
  /// Runs the first that may run, unless a popup is open. Tells whether it did.
  bool IsNextActionInvoked();
  void ActionInvoked(const std::string& actionName);
  /// Empties the queue; the player may be shown his share again.
  void ResetConsecutiveActionCounter();

 private:
  std::vector<std::shared_ptr<MorvelAction>> actions_;
  std::set<std::string> invokedActions_;
  std::int32_t consecutiveAutoActionCounter_ = 0;
};

}  // namespace quillon
