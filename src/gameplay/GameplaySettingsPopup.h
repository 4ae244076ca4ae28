#pragma once
#include "framework/popups/BasePopup.h"

namespace quillon {

/// The settings during a level. It doesn't open yet.
class GameplaySettingsPopup : public BasePopup {
 public:
  std::string GetName() const override { return "gameplay_settings"; }
  /// It unfolds from the button.
  void Initialize(Ref<Object> /*button*/) {}
};

}  // namespace quillon
