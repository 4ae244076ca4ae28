#pragma once
#include "framework/popups/BasePopup.h"

namespace quillon {

/// Covers the screen while the store works.
class LoadingPopup : public BasePopup {
 public:
  std::string GetName() const override { return "loading"; }
};

}  // namespace quillon
