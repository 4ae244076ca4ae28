#pragma once
#include <functional>

#include "framework/popups/BasePopup.h"

namespace quillon {

/// The calendar of daily challenges. It doesn't open yet.
class DailyChallengePopup : public BasePopup {
 public:
  std::string GetName() const override { return "daily_challenge"; }
  void Initialize(bool /*isWin*/, const std::function<void()>& /*action*/, bool /*fromButtonClick*/) {}
};

}  // namespace quillon
