#pragma once

namespace quillon {

class Component;

/// What components ask before they answer a finger.
class UtilsInput {
 public:
  /// Whether a component may react to the player now: it is on, and nothing holds input back.
  static bool IsInputActive(const Component& component);
};

}  // namespace quillon
