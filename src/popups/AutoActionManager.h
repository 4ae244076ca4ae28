#pragma once

#include <functional>
#include <memory>

namespace quillon {

struct MorvelAction;

/// The queue of things that home does by itself, like showing what is new. It takes none yet.
class AutoActionManager {
 public:
  void ResetConsecutiveActionCounter() {}
  void InsertActionToQueue(std::shared_ptr<MorvelAction> /*action*/, std::function<void()> /*callback*/,
                           bool /*checkPrevious*/) {}
  bool IsNextActionInvoked() { return false; }
};

}  // namespace quillon
