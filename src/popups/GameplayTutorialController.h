#pragma once
#include <string_view>

namespace quillon {

/// Shows a new player how to play. There are no lessons yet.
class GameplayTutorialController {
 public:
  /// Whether the lesson that runs is about this tile.
  static bool IsTileInTutorial(std::string_view /*key*/) { return false; }
};

}  // namespace quillon
