#pragma once

namespace quillon {

/// The queue of things that home does by itself, like showing what is new. It takes none yet.
class AutoActionManager {
 public:
  void ResetConsecutiveActionCounter() {}
};

}  // namespace quillon
