#pragma once
#include "framework/popups/BasePopup.h"

namespace quillon {

/// Asks for a nickname and a picture. It doesn't open yet.
class NamePopup : public BasePopup {
 public:
  std::string GetName() const override { return "change_name"; }
  void Initialize() {}
};

}  // namespace quillon
