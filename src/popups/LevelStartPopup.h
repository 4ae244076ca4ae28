#pragma once
#include "framework/popups/BasePopup.h"

namespace quillon {

/// Leads into a level, with the boosters that the player takes along. It doesn't open yet.
class LevelStartPopup : public BasePopup {
 public:
  std::string GetName() const override { return "level_start"; }
  void Initialize(bool /*restart*/, bool /*nextLevel*/) {}
};

}  // namespace quillon
