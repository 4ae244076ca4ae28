#pragma once
#include "framework/widgets/AutoHideDeselectHandler.h"

namespace quillon {

/// A bubble within a popup that closes when the player taps anywhere else. Unlike its base it always comes back at the
/// scale 1.
class PopupDeselectHandler : public AutoHideDeselectHandler {
 public:
  void OnEnabled() override {
    Place().SetLocalScale(1);
    AutoHideDeselectHandler::OnEnabled();
  }
};

}  // namespace quillon
