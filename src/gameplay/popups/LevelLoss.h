#pragma once
#include <cstdint>

namespace quillon {

/// What `LevelQuitPopup`, which nothing opens, says that the player loses with a level: the stars earned in it, and the
/// life it took to enter. A level that is lost in play knows nothing of it.
struct LevelLoss {
  std::int32_t Stars = 0;
  bool Life = false;

  /// The text that says so.
  const char* Key() const;
};

}  // namespace quillon
