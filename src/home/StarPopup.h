#pragma once
#include "framework/popups/BasePopup.h"

namespace quillon {

/// Tells how to earn stars. It doesn't open yet.
class StarPopup : public BasePopup {
 public:
  std::string GetName() const override { return "star"; }
  void Initialize(bool /*insufficient*/) {}
};

}  // namespace quillon
