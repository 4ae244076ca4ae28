#pragma once
#include <cstdint>

#include "framework/popups/BasePopup.h"

namespace quillon {

/// What a row of wins gives. It doesn't open yet.
class StreakPopup : public BasePopup {
 public:
  std::string GetName() const override { return "streak"; }
  void Initialize(std::int64_t /*currentStartTimeMs*/, bool /*autoScroll*/, bool /*animateRewards*/) {}
};

}  // namespace quillon
